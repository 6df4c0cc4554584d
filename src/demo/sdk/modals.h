#pragma once

#include <string_view>

#include "framework/engine_names.h"
#include "sdk/handler_list.h"

namespace engine {
class Image;
class Sprite;
class Text;
}  // namespace engine

namespace Cloudmere::Demo {

// The base of the demo's dialogs. There is one of each kind, hidden at first.
template <class Kind>
class ModalBase : public Component {
 public:
  static inline PerRun<Ref<Kind>> Instance;

  void Hide() { container->SetActive(false); }

  Ref<SceneObject> container;

 protected:
  void OnWake() override {
    *Instance = static_cast<Kind*>(this);
    Hide();
  }
};

// Doesn't tell the caller which button was pressed: `onClose` is never called.
class Modal : public ModalBase<Modal> {
 public:
  void Show(std::string_view titleText, std::string_view messageText, std::string_view confirmText,
            const Action& onClose = {});
  void Show(std::string_view titleText, std::string_view messageText, std::string_view confirmText,
            std::string_view cancelText, const Action& onClose);
  void OnConfirmButtonClick() { Hide(); }
  void OnCancelButtonClick() { Hide(); }

  Ref<engine::Text> title, message, confirmLabel, cancelLabel;
  Ref<SceneObject> cancelButton;

  static void Describe(Type<Modal>& type);
};

class LoadingModal : public ModalBase<LoadingModal> {
 public:
  void Show() { container->SetActive(true); }

  // OnWake adds this file's Spinner. A content file can't: there, "Spinner" means the notice board's class.
  Ref<SceneObject> mark;

  static void Describe(Type<LoadingModal>& type);

 private:
  void OnWake() override;
};

class ImageModal : public ModalBase<ImageModal> {
 public:
  void Show(std::shared_ptr<engine::Sprite> sprite);

  Ref<engine::Image> image;

  static void Describe(Type<ImageModal>& type);
};

// Turns its object in steps, like the hand of a clock.
class Spinner : public Component {
 public:
  float interval = 0.1f;  // seconds; it stands still at 0

 private:
  void OnStart() override { eulerAngles = Object()->LocalEuler(); }
  void OnFrame() override;

  Vec3 eulerAngles{};
  float waited_ = 0;
};

}  // namespace Cloudmere::Demo

/*
 * Fills the demo's dialogs with content and shows them by switching their container on. ModalBase
 * stores each dialog as the Instance of its kind and hides it on waking, so it must have woken
 * before others can reach it there.
 */
#include "demo/sdk/modals.h"

#include "engine/assets/describe.h"
#include "engine/interface/image.h"
#include "engine/interface/text.h"

namespace Cloudmere::Demo {
namespace {
constexpr float kStepDegrees = 30;
}

void Modal::Show(std::string_view titleText, std::string_view messageText, std::string_view confirmText,
                 const Action& onClose) {
  title->SetText(titleText);
  message->SetText(messageText);
  confirmLabel->SetText(confirmText);
  // An earlier call may have left the cancel button visible.
  cancelButton->SetActive(false);
  container->SetActive(true);
}

void Modal::Show(std::string_view titleText, std::string_view messageText, std::string_view confirmText,
                 std::string_view cancelText, const Action& onClose) {
  // Must come first, as it hides the cancel button that is shown again below.
  Show(titleText, messageText, confirmText);
  cancelLabel->SetText(cancelText);
  cancelButton->SetActive(true);
}

void Modal::Describe(Type<Modal>& type) {
  type.Fields<&Modal::title, &Modal::message, &Modal::confirmLabel, &Modal::cancelLabel, &Modal::cancelButton,
              &Modal::container>();
  type.Calls<&Modal::OnConfirmButtonClick, &Modal::OnCancelButtonClick>();
}

void LoadingModal::OnWake() {
  // This override replaces the base's, which sets Instance and hides the dialog, so it has to be
  // called here.
  ModalBase::OnWake();
  mark->Add<Spinner>();
}

void LoadingModal::Describe(Type<LoadingModal>& type) {
  type.Fields<&LoadingModal::container, &LoadingModal::mark>();
}

void ImageModal::Show(std::shared_ptr<engine::Sprite> sprite) {
  container->SetActive(true);
  image->SetSprite(std::move(sprite));
  // Comes after SetSprite, so that the size is taken from the new image.
  image->SetNativeSize();
}

void ImageModal::Describe(Type<ImageModal>& type) {
  type.Fields<&ImageModal::container, &ImageModal::image>();
  type.Calls<&ImageModal::Hide>();
}

void Spinner::OnFrame() {
  // Without this, the loop below would never end at an interval of 0.
  if (interval <= 0) return;
  // Makes up for long frames: after 0.25 seconds at an interval of 0.1, it turns twice and keeps
  // 0.05.
  for (waited_ += Time::FrameSeconds(); waited_ >= interval; waited_ -= interval) {
    eulerAngles.z -= kStepDegrees;
    // Keeps the angle from growing without end: -390 becomes -30.
    if (eulerAngles.z < -360) eulerAngles.z += 360;
    Object()->SetLocalEuler(eulerAngles);
  }
}

}  // namespace Cloudmere::Demo

DESCRIBED(Cloudmere::Demo::Modal);
DESCRIBED(Cloudmere::Demo::LoadingModal);
DESCRIBED(Cloudmere::Demo::ImageModal);

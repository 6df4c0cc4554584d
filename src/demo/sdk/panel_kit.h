/*
 * Declares the components from which the demo's panels are put together, and the helper that
 * creates them. Both kinds of row share a title through their base class, and a panel creates them
 * from its own templates. The pointers handed back belong to the scene's objects, so a caller that
 * keeps one for later should hold it in a Ref.
 */
#pragma once

#include <string>

#include "engine/assets/template.h"
#include "engine/interface/pointer.h"
#include "framework/engine_names.h"
#include "sdk/handler_list.h"

namespace engine {
class Text;
}

// The building blocks of the SDK demo's panels. Their templates are in Assets/Plugins/Cloudmere/Demo.
namespace Cloudmere::Demo {

class ControlButton : public Component, public engine::PointerHandler {
 public:
  void Setup(std::string_view label, Action click, Action press, Action cancel);  // any may be empty
  void OnClick();
  void OnPress();
  void OnCancel();

  Ref<engine::Text> labelText;

  bool Handles(engine::PointerEventKind kind) const override;
  void OnPointer(const engine::PointerEvent& event) override;
  static void Describe(Type<ControlButton>& type);

 private:
  // An empty action is skipped when its event comes, so a button may react to a click alone.
  Action onClick, onPress, onCancel;
};

class Row : public Component {
 public:
  void SetTitle(const std::string& title);  // also names its object

  Ref<engine::Text> titleText;

  static void Describe(Type<Row>& type);
};

class InfoRow : public Row {
 public:
  const std::string& Content() const;
  void SetContent(std::string_view content);  // the row grows with it

  Ref<engine::Text> contentText;

  static void Describe(Type<InfoRow>& type);
};

class ControlRow : public Row {
 public:
  // Press and cancel default to empty, which suits a button that just needs a click.
  ControlRow* AddButton(const std::string& label, Action onClick, Action onPress = {}, Action onCancel = {});

  std::shared_ptr<Template> buttonTemplate;
  Ref<SceneObject> buttonContainer;

  static void Describe(Type<ControlRow>& type);
};

class Panel : public Component {
 public:
  const std::string& Title() const;
  void SetTitle(std::string_view title);

  InfoRow* AddInfoRow(const std::string& title, std::string_view content);
  ControlRow* AddControlRow(const std::string& title);
  SceneObject* AddSpacer(float height);

  Ref<engine::Text> titleText;
  Ref<SceneObject> layout;
  std::shared_ptr<Template> infoRowTemplate, controlRowTemplate, spacerTemplate;

  static void Describe(Type<Panel>& type);
};

// Copies the template and returns the copy's component T.
template <class T>
T* Make(const std::shared_ptr<Template>& original, SceneObject* parent) {
  // The object copied from the template must have a component T. The temporary Ref ends with this
  // statement, and the caller receives a plain pointer that doesn't keep the object alive.
  return Ref<SceneObject>(Copy(original, parent))->Need<T>();
}

}  // namespace Cloudmere::Demo

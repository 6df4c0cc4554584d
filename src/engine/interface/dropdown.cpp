/*
 * Open() covers the canvas with a copy of the list whose buttons call Choose(), which removes the
 * cover and passes on a changed value.
 */
#include "engine/interface/dropdown.h"

#include "engine/assets/describe.h"
#include "engine/interface/bindings.h"
#include "engine/interface/canvas.h"

namespace engine {

void Dropdown::SetValue(int index) {
  // Without options both limits are -1, so the value becomes kNone.
  value_ = std::clamp(index, kNone, static_cast<int>(options.size()) - 1);
  label->SetText(SelectedText());
}

std::string Dropdown::SelectedText() const {
  return value_ >= 0 && value_ < std::ssize(options) ? options[value_] : "";
}

void Dropdown::Open() {
  const Canvas* canvas = Canvas::Of(Object());
  if (cover_ || !canvas) return;
  const auto chooseOnTap = [self = Ref<Dropdown>(this)](SceneObject* control, int index) {
    control->GetOrAdd<Button>()->AddListener([self, index] {
      if (self) self->Choose(index);
    });
  };
  cover_ = SceneObject::Create("options", canvas->Object());
  cover_->SetLayer(Object()->Layer());
  cover_->Add<Rectangle>()->FillParent();
  // Choosing the current value makes Choose() return before it sets anything or runs bindings.
  chooseOnTap(cover_, value_);  // a tap outside only closes the list

  const Ref<SceneObject> opened = Copy(list, Object());
  opened->SetParent(cover_);
  SceneObject* model = opened->NeedChild(0);
  for (int i = 0; i < std::ssize(options); i++) {
    const Ref<SceneObject> option = Copy(model, opened);
    option->name = options[i];
    option->NeedInChildren<Text>()->SetText(options[i]);
    chooseOnTap(option, i);
  }
  // The model can only go once every option has been copied from it, and goes before the list is
  // activated, so that it doesn't show up as an extra option.
  DestroyNow(model);
  opened->SetActive(true);
}

void Dropdown::Choose(int index) {
  Destroy(cover_);
  if (index == value_) return;
  SetValue(index);
  RunBindings(Object(), onValueChanged);
}

void Dropdown::Describe(Type<Dropdown>& type) {
  type.Fields<&Dropdown::options, &Dropdown::label, &Dropdown::list, &Dropdown::value_,
              &Dropdown::onValueChanged>();
}
DESCRIBED(Dropdown);

}  // namespace engine

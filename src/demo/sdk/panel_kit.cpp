/*
 * Builds panels at run time by copying templates into a parent object and filling in the copies. A
 * panel appends rows and spacers to its layout, a control row appends buttons to its container,
 * and a button stores the actions it is given and runs them on clicks and pointer events.
 * Templates and parents therefore have to be set before the first row or button is added.
 */
#include "demo/sdk/panel_kit.h"

#include "engine/assets/describe.h"
#include "engine/interface/text.h"

namespace Cloudmere::Demo {
namespace {

using engine::PointerEventKind;
using engine::Rectangle;

constexpr float kRowPadding = 32;

void SetHeight(Rectangle* rectangle, float height) { rectangle->SetSize({rectangle->Size().x, height}); }

}  // namespace

// Replaces all three actions together, so a second call drops the earlier ones, even where the new
// action is empty.
void ControlButton::Setup(std::string_view label, Action click, Action press, Action cancel) {
  labelText->SetText(label);
  onClick = std::move(click);
  onPress = std::move(press);
  onCancel = std::move(cancel);
}

void ControlButton::OnClick() {
  if (onClick) onClick();
}

void ControlButton::OnPress() {
  if (onPress) onPress();
}

void ControlButton::OnCancel() {
  if (onCancel) onCancel();
}

// Accepts just the two kinds that OnPointer can tell apart. Its else branch takes whatever isn't
// Down for a Cancel, so a kind added here needs a branch there too.
bool ControlButton::Handles(PointerEventKind kind) const {
  return kind == PointerEventKind::Down || kind == PointerEventKind::Cancel;
}

void ControlButton::OnPointer(const engine::PointerEvent& event) {
  if (event.kind == PointerEventKind::Down) {
    OnPress();
  } else {
    OnCancel();
  }
}

void ControlButton::Describe(Type<ControlButton>& type) {
  type.Fields<&ControlButton::labelText>();
  type.Calls<&ControlButton::OnClick>();
}

void Row::SetTitle(const std::string& title) {
  titleText->SetText(title);
  Object()->name = title;
}

void Row::Describe(Type<Row>& type) { type.Fields<&Row::titleText>(); }

const std::string& InfoRow::Content() const { return contentText->GetText(); }

void InfoRow::SetContent(std::string_view content) {
  contentText->SetText(content);
  // Read the layout after setting the text, or the height would be that of the old content. The
  // row never shrinks: at 60 high, text of 100 makes it 132 (100 + 32), and later text of 20
  // leaves it at 132.
  Rectangle* own = Need<Rectangle>();
  SetHeight(own, std::max(own->Size().y, contentText->Layout().Height() + kRowPadding));
}

void InfoRow::Describe(Type<InfoRow>& type) {
  type.Extends<Row>();
  type.Fields<&InfoRow::contentText>();
}

// Returns the row itself, not the new button, so that calls can be chained to put several buttons
// in one row.
ControlRow* ControlRow::AddButton(const std::string& label, Action onClick, Action onPress, Action onCancel) {
  ControlButton* button = Make<ControlButton>(buttonTemplate, buttonContainer);
  button->Object()->name = label;
  button->Setup(label, std::move(onClick), std::move(onPress), std::move(onCancel));
  return this;
}

void ControlRow::Describe(Type<ControlRow>& type) {
  type.Extends<Row>();
  type.Fields<&ControlRow::buttonTemplate, &ControlRow::buttonContainer>();
}

const std::string& Panel::Title() const { return titleText->GetText(); }
void Panel::SetTitle(std::string_view title) { titleText->SetText(title); }

InfoRow* Panel::AddInfoRow(const std::string& title, std::string_view content) {
  InfoRow* row = Make<InfoRow>(infoRowTemplate, layout);
  row->SetTitle(title);
  row->SetContent(content);
  return row;
}

ControlRow* Panel::AddControlRow(const std::string& title) {
  ControlRow* row = Make<ControlRow>(controlRowTemplate, layout);
  row->SetTitle(title);
  return row;
}

// Changes the copy's height and keeps the template's width.
SceneObject* Panel::AddSpacer(float height) {
  Rectangle* spacer = Make<Rectangle>(spacerTemplate, layout);
  SetHeight(spacer, height);
  return spacer->Object();
}

void Panel::Describe(Type<Panel>& type) {
  type.Fields<&Panel::titleText, &Panel::layout, &Panel::infoRowTemplate, &Panel::controlRowTemplate,
              &Panel::spacerTemplate>();
}

}  // namespace Cloudmere::Demo

DESCRIBED(Cloudmere::Demo::ControlButton);
DESCRIBED(Cloudmere::Demo::Row);
DESCRIBED(Cloudmere::Demo::InfoRow);
DESCRIBED(Cloudmere::Demo::ControlRow);
DESCRIBED(Cloudmere::Demo::Panel);

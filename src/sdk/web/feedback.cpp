/*
 * Opens the feedback form, loads the page to write on and shows it for the chosen type. Loading
 * and choosing may finish in either order, so both LoadContent and SelectFeedbackType lead to
 * ShowContent, which needs the page. The page's submit callback leads back to Close.
 */
#include "sdk/web/feedback.h"

#include "engine/assets/assets.h"
#include "engine/assets/describe.h"
#include "engine/assets/template.h"
#include "engine/interface/image.h"
#include "sdk/routine_runner.h"
#include "sdk/web/feedback_content.h"

void FeedbackButton::Click() {
  if (const SceneObject* form = Copy(engine::BuiltIn("FeedBack"))) form->Need<Feedback>()->Init();
}

std::shared_ptr<engine::Sprite> FeedbackType::GetNameSprite() const { return NameImage->GetSprite(); }

Task<> Feedback::Init() {
  _typeSelected = nullptr;
  return RoutineRunner::StartAsync(LoadContent(this));
}

// Holds a Ref instead of using `this`, because the form may be destroyed while the page loads.
Routine Feedback::LoadContent(Ref<Feedback> form) {
  const auto page = engine::AssetAs<Template>(co_await engine::LoadAsset(form->FeedbackContent));
  if (!form) co_return;
  form->Loading->SetActive(false);
  if (!page) co_return;  // the loader has logged why
  // The leading :: names the class, as the string member FeedbackContent hides it here.
  form->_content = Copy(page, form->FeedbackContainer.Get())->Need<::FeedbackContent>();
  form->_content->SetSubmitCallback([form] { form->Close(); });
  form->ShowContent();
}

void Feedback::SelectFeedbackType(int index) {
  // Throws std::out_of_range for an index outside the list.
  _typeSelected = FeedbackTypes.at(index);
  if (_content) {
    ShowContent();
  } else {
    Loading->SetActive(true);
  }
}

// Expects _content to be set. If the page loads before a type is chosen, it stays hidden until
// SelectFeedbackType calls this again.
void Feedback::ShowContent() {
  if (_typeSelected) _content->SetFeedbackType(_typeSelected->GetName(), _typeSelected->GetNameSprite());
  _content->Object()->SetActive(_typeSelected != nullptr);
}

void Feedback::Close() {
  Destroy(Object());
  FeedbackPage->SetActive(false);
}

void FeedbackButton::Describe(Type<FeedbackButton>& type) { type.Calls<&FeedbackButton::Click>(); }
DESCRIBED(FeedbackButton);

void FeedbackType::Describe(Type<FeedbackType>& type) {
  type.Fields<&FeedbackType::Name, &FeedbackType::NameImage>();
}
DESCRIBED(FeedbackType);

void Feedback::Describe(Type<Feedback>& type) {
  type.Fields<&Feedback::FeedbackContainer, &Feedback::FeedbackTypes, &Feedback::FeedbackPage,
              &Feedback::FeedbackTypePage, &Feedback::Loading, &Feedback::FeedbackContent>();
  type.Calls<&Feedback::SelectFeedbackType, &Feedback::Close>();
}
DESCRIBED(Feedback);

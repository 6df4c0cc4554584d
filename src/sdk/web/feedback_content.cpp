/*
 * Lets the player type a message and sends it to the game service. SelectInput records which field
 * is being edited, and the keyboard callback from OnEnable puts the finished text there.
 * SubmitFeedback starts Submit, which posts the Payload, judges the reply with IsAccepted and
 * shows the outcome as a toast. Accepted feedback then leads to Close, which runs the callback
 * that the form has set.
 */
#include "sdk/web/feedback_content.h"

#include "engine/interface/image.h"
#include "engine/interface/text.h"
#include "engine/interface/text_field.h"
#include "sdk/dev_log.h"
#include "sdk/http.h"
#include "sdk/orb.h"
#include "sdk/web/api_response.h"
#include "sdk/web/masking.h"
#include "sdk/web/toast.h"

using namespace Cloudmere;

namespace {

constexpr float kThanksSeconds = 1.5f;

// These names are sent in the payload, so changing one changes what the service receives. Hosts
// without a case of their own share the default.
const char* PlatformName(RuntimeHost host) {
  switch (host) {
    case RuntimeHost::Wx:
      return "微信";
    case RuntimeHost::Stark:
      return "抖音";
    case RuntimeHost::Kwai:
      return "快手";
    default:
      return "其他";
  }
}

// Whether the service has accepted the feedback. Also logs the reply.
bool IsAccepted(const HttpResponse<ApiResponse>& response) {
  const std::string reply = JsonExtension::Serialize(response.data);
  if (const std::optional<std::string> failure = response.Failure()) {
    DevLog::Warn("Failed to feedback info: ", *failure);
  } else if (!response.data || response.data->errCode != 0) {
    // A reply that arrived still counts as refused if it is empty or has an error code other than
    // 0.
    DevLog::Warn("Failed to feedback info: ", reply);
  } else {
    DevLog::Log("feedback sent successfully: ", reply);
    return true;
  }
  return false;
}

}  // namespace

std::string FeedbackContent::FeedbackUri() {
  const std::string& host = Services::Current().gameServiceHost;
  return host.empty() ? "" : Concat("https://", host, "/game/misc/api/feedback");
}

void FeedbackContent::SetFeedbackType(std::string type, std::shared_ptr<engine::Sprite> sprite) {
  // Must come before the move below, which may leave `type` empty.
  typeName->SetText(type);
  _feedbackType = std::move(type);
  FeedbackTypeImage->SetSprite(std::move(sprite));
}

void FeedbackContent::Close() {
  if (_submitCallback) _submitCallback();
}

// Writing

Ref<engine::TextField> FeedbackContent::CurrentInput() const {
  return _inputType == kDetailInput ? DetailInputField : NumberInputField;
}

Ref<SceneObject> FeedbackContent::CurrentPlaceHolder() const {
  return _inputType == kDetailInput ? DetailInputPlaceHolder : NumberInputPlaceHolder;
}

void FeedbackContent::OnEnable() {
  // Captures a Ref, because the callback may be called after the page is destroyed. The field is
  // looked up when the text arrives, so it is the one selected last.
  Orb::OnKeyboardComplete([page = Ref<FeedbackContent>(this)](const std::string& text) {
    if (!page) return;
    page->CurrentInput()->SetText(text);
    page->CurrentInput()->Deactivate();
  });
}

void FeedbackContent::SelectInput(int inputType) {
  // Must be set first, as CurrentPlaceHolder depends on it. The placeholder returns through
  // ValueChanged if the field is still empty.
  _inputType = inputType;
  CurrentPlaceHolder()->SetActive(false);
  Orb::ShowKeyboard();
}

void FeedbackContent::UnSelectInput() {
  ValueChanged();
  Orb::HideKeyboard();
}

void FeedbackContent::ValueChanged() { CurrentPlaceHolder()->SetActive(CurrentInput()->GetText().empty()); }

// Sending

std::string FeedbackContent::Payload() const {
  // Contact and open id are left out when empty, while an empty app id is replaced by a fixed
  // name.
  TextMap request{{"appId", Orb::AppId().empty() ? "Cloudmere" : Orb::AppId()},
                  {"content", DetailInputField->GetText()},
                  {"platform", PlatformName(Orb::Host())},
                  {"type", _feedbackType}};
  if (!NumberInputField->GetText().empty()) request["contact"] = NumberInputField->GetText();
  if (!Orb::OpenId().empty()) request["openId"] = Orb::OpenId();
  return JsonExtension::Serialize(request);
}

// Runs on the RoutineRunner, because this object may be hidden or closed before the reply arrives.
// A second tap sends nothing.
Task<> FeedbackContent::SubmitFeedback() {
  // The task starts out as done, so the first tap gets through. Until Submit ends, including its
  // pause after a success, further taps get the running task back.
  if (submission_.IsDone()) submission_ = RoutineRunner::StartAsync(Submit(this));
  return submission_;
}

void FeedbackContent::ShowSending(bool isSending) {
  submit->SetActive(!isSending);
  sending->SetActive(isSending);
}

Routine FeedbackContent::Submit(Ref<FeedbackContent> page) {
  if (page->DetailInputField->GetText().empty()) co_return page->Toast->Show("请您输入反馈内容");
  // Built before the wait, since the page and its fields may be gone afterwards.
  const std::string payload = page->Payload();
  // Must come before the request and the log line below, because both the payload and a reply may
  // contain the contact.
  MaskFromNowOn(page->NumberInputField->GetText());
  page->ShowSending(true);
  bool isAccepted = false;
  // An exception counts as not accepted. If it left the routine, ShowSending(false) would not run
  // and the submit button would stay hidden.
  try {
    const auto response =
        co_await Http::PostAsync<ApiResponse>(FeedbackUri(), Http::HeadersJson(), payload, /*gzip=*/true);
    DevLog::Log("Feedback payload : ", payload);
    isAccepted = IsAccepted(response);
  } catch (const std::exception& failure) {
    DevLog::Warn("Error while sending subscription info: ", failure.what());
  }
  // The page may have been destroyed during the request. The pause below is another wait, so the
  // check is repeated after it.
  if (!page) co_return;
  page->ShowSending(false);
  page->Toast->Show(isAccepted ? "反馈成功" : "反馈失败，请稍后再试");
  if (!isAccepted) co_return;
  co_await Seconds(kThanksSeconds);
  if (page) page->Close();
}

void FeedbackContent::Describe(Type<FeedbackContent>& type) {
  type.Fields<&FeedbackContent::DetailInputField, &FeedbackContent::NumberInputField,
              &FeedbackContent::DetailInputPlaceHolder, &FeedbackContent::NumberInputPlaceHolder,
              &FeedbackContent::FeedbackTypeImage, &FeedbackContent::typeName, &FeedbackContent::Toast,
              &FeedbackContent::submit, &FeedbackContent::sending>();
  type.Calls<&FeedbackContent::SelectFeedbackType, &FeedbackContent::Close, &FeedbackContent::SelectInput,
             &FeedbackContent::UnSelectInput, &FeedbackContent::ValueChanged,
             &FeedbackContent::SubmitFeedback>();
}
DESCRIBED(FeedbackContent);

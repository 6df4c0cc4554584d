#pragma once

#include <string>

#include "framework/engine_names.h"
#include "sdk/handler_list.h"

class Toast;
namespace engine {
class Image;
class Sprite;
class Text;
class TextField;
}  // namespace engine

// The page of the feedback form on which the player writes and sends a message.
class FeedbackContent : public Component {
 public:
  static constexpr int kDetailInput = 1;  // the `inputType` of the detail field; others mean the number field

  static std::string FeedbackUri();  // empty without a game service

  void SetFeedbackType(std::string type, std::shared_ptr<engine::Sprite> sprite);
  void SetSubmitCallback(Cloudmere::Action action) { _submitCallback = std::move(action); }
  void SelectFeedbackType() { Object()->SetActive(false); }  // back to the choice of a type
  void Close();  // only runs the submit callback, which closes the whole form

  void SelectInput(int inputType);
  void UnSelectInput();
  void ValueChanged();

  Task<> SubmitFeedback();  // after a failure, the page and its text stay

  Ref<engine::TextField> DetailInputField, NumberInputField;
  Ref<SceneObject> DetailInputPlaceHolder, NumberInputPlaceHolder;
  Ref<engine::Image> FeedbackTypeImage;
  Ref<engine::Text> typeName;
  Ref<::Toast> Toast;
  Ref<SceneObject> submit, sending;  // the button, and the spinner in its place until a reply arrives

  static void Describe(Type<FeedbackContent>& type);

 private:
  static Routine Submit(Ref<FeedbackContent> page);
  void ShowSending(bool isSending);

  void OnEnable() override;
  Ref<engine::TextField> CurrentInput() const;
  Ref<SceneObject> CurrentPlaceHolder() const;
  std::string Payload() const;

  int _inputType = kDetailInput;
  Cloudmere::Action _submitCallback;
  std::string _feedbackType;
  Task<> submission_ = Task<>::Done();
};

#pragma once

#include <string>
#include <vector>

#include "framework/engine_names.h"

class FeedbackContent;
namespace engine {
class Image;
class Sprite;
}  // namespace engine

// Opens the feedback form. Feedback isn't offered at present, so the button and the form hide themselves
// whenever they are enabled.
class FeedbackButton : public Component {
 public:
  void Click();

  static void Describe(Type<FeedbackButton>& type);

 private:
  void OnEnable() override { Object()->SetActive(false); }
};

// A topic that the player can write about.
class FeedbackType : public Component {
 public:
  const std::string& GetName() const { return Name; }
  std::shared_ptr<engine::Sprite> GetNameSprite() const;

  std::string Name;
  Ref<engine::Image> NameImage;

  static void Describe(Type<FeedbackType>& type);
};

// The feedback form, builtin/FeedBack.prefab: first the choice of a type, then the page to write on. Its
// functions also work while it is hidden.
class Feedback : public Component {
 public:
  Task<> Init();
  void SelectFeedbackType(int index);
  void Close();

  Ref<SceneObject> FeedbackContainer;
  std::vector<Ref<FeedbackType>> FeedbackTypes;
  Ref<SceneObject> FeedbackPage, FeedbackTypePage, Loading;
  std::string FeedbackContent;  // the address of the page to write on

  static void Describe(Type<Feedback>& type);

 private:
  static Routine LoadContent(Ref<Feedback> form);

  void OnEnable() override { Object()->SetActive(false); }
  void ShowContent();

  Ref<::FeedbackContent> _content;
  Ref<FeedbackType> _typeSelected;
};

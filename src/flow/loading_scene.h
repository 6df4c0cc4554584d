#pragma once

#include "framework/vela/event_util.h"
#include "framework/vela/singleton.h"
#include "framework/vela/ui_progress.h"

namespace engine {
class Rectangle;
}

// The start of the game: initialises the services, loads the main scene's files while the bar fills, and
// hands over to that scene's entry object.
class LoadingScene : public SingletonBehaviour<LoadingScene> {
 public:
  Ref<SceneObject> loadingUI;  // the scene's own canvas, destroyed at the handover; may be null

  static void Describe(Type<LoadingScene>& type);
  void OnWake() override;
  void OnStart() override;

 private:
  void loadedComplete();
  void TryComplete(const EventArgs& eventArgs);
  Routine EnterWorldScene();

  std::optional<UIProgressOneLevel> bar_;
};

// Scrolls a background whose pattern repeats every 512 units.
class BackgroundUIMove : public Component {
 public:
  Ref<engine::Rectangle> _rectTransform;  // if null, this moves its own object
  Vec3 offset{};
  float xSpeed = 20;
  float ySpeed = 40;

  static void Describe(Type<BackgroundUIMove>& type);
  void OnStart() override;
  void OnFrame() override;
};

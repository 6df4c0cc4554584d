#pragma once

#include <string>
#include <vector>

#include "framework/engine_names.h"

namespace engine {
class Rectangle;
class Texture;
}  // namespace engine

// The notice board: the pictures that the game service publishes, one below the other.
// builtin/GameNotice.prefab.
class GameNoticeCanvas : public Component {
 public:
  struct GameNotice {
    std::vector<std::string> images;  // addresses

    static void Describe(Type<GameNotice>& type);
  };

  static inline PerRun<std::optional<GameNotice>> notice;  // empty until a load has succeeded

  static Task<> Load();
  static Task<std::string> GetAppId();
  static Task<std::string> GetAppVersion();

  void Close() { Destroy(Object()); }

  float minHeight = 400;
  float maxHeight = 1200;
  Ref<engine::Rectangle> scrollView, viewPort, content;
  Ref<SceneObject> spinner, noNotice;

  static void Describe(Type<GameNoticeCanvas>& type);

 private:
  void OnStart() override { StartRoutine(Setup()); }

  Routine Setup();
  void AddPicture(std::shared_ptr<engine::Texture> texture);
  void UpdateHeight();
};

// Turns its object clockwise.
class Spinner : public Component {
 public:
  float speed = 360;  // degrees per second

  static void Describe(Type<Spinner>& type);

 private:
  void OnStart() override { eulerAngles = Object()->LocalEuler(); }
  void OnFrame() override;

  Vec3 eulerAngles{};
};

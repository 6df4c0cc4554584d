// Components of the developers' test scenes.
#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/painting/paintable.h"
#include "framework/engine_names.h"

namespace engine {
class PaintBrush;
}  // namespace engine

// Plays a rewarded advert when its object's button is pressed.
class AdTest : public Component {
 public:
  void OnWake() override;

 private:
  Routine PlayAdvert();
};

// Measures how long the files with each label take to load, and shows the results.
class AddressableTest : public Component {
 public:
  std::vector<std::string> labels;
  std::vector<std::string> loadingProgressText;

  void OnWake() override;
  void OnStart() override { StartRoutine(TimeAll()); }
  void OnDebugGui() override;

 private:
  Routine TimeAll();
  Routine TimeLoad(std::string key, std::string caption, bool asSprite = false);

  float labelHeight = 50;
  std::vector<std::shared_ptr<engine::Asset>> loaded_;
};

// Scatters tiles and logs their positions, while a brush paints the floor.
class Test_SaveAndLoadObjects : public Component {
 public:
  void CreateTiles();
  void SaveTiles();
  void LoadTiles() { DestoryAllTiles(); }
  void DestoryAllTiles();

  std::vector<std::shared_ptr<Template>> tileTemplateList;
  Ref<SceneObject> createButton, saveButton, loadButton;
  std::vector<Ref<SceneObject>> tileList;
  Ref<SceneObject> dirtyFloorTrans, brushTrans;
  Ref<engine::PaintBrush> paintSphere;
  engine::Paintable::Counts floorCounts;

  static void Describe(Type<Test_SaveAndLoadObjects>& type);
  void OnStart() override;
  void OnFrame() override;

 private:
  Routine CountPixels(Ref<engine::Paintable> floor);

  Vec3 lastBrushPos{};
};

// Logs the order in which hooks and routines run in the first frames.
class TestRoutine : public Component {
 public:
  double minusTime() const;

  void OnStart() override;
  void OnFrame() override;
  void OnLateFrame() override { NoteHook("OnLateFrame", lateIsDone_); }
  void OnPhysicsStep() override { NoteHook("OnPhysicsStep", stepIsDone_); }

 private:
  Routine CountAfterWaiting(std::string name);
  Routine CountBeforeWaiting(std::string name);
  void NoteHook(std::string_view hook, bool& isDone);
  void Note(std::string_view step) const;

  double startSec = 0;
  int timeNum = 0;
  bool frameIsDone_ = false, lateIsDone_ = false, stepIsDone_ = false;
};

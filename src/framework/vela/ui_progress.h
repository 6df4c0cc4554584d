// Progress bars that move smoothly to a target and send an EventUtil event when they are full. Speeds are in
// bars per second.
#pragma once

#include <memory>
#include <vector>

#include "framework/engine_names.h"

namespace engine {
class CanvasGroup;
class Image;
class Text;
}  // namespace engine

namespace Vela::Common {

// Runs in a routine of its image, which must be visible when the bar is created or restarted. The event
// "Complete" doesn't say which bar is full. Its listeners may destroy or restart the bar.
class UIProgressOneLevel {
 public:
  struct EProgressEventType {
    static constexpr char Complete[] = "Complete";
  };

  UIProgressOneLevel(engine::Image* image, engine::Text* text, float speed, float current, float total);
  UIProgressOneLevel(const UIProgressOneLevel&) = delete;
  ~UIProgressOneLevel();

  void InitProgress(float current, float total);  // jumps to this value
  void SetProgress(float current, float total);
  UIProgressOneLevel& SetRichTextObj(engine::Text* text);
  void SetSpeedBaseLevel(float speed) { speedBaseLevel = speed; }  // used from the next SetProgress on

  bool isComplete = false;

 private:
  static Routine Glide(UIProgressOneLevel* bar);
  void Redraw();

  Ref<engine::Image> progressBar;
  Ref<engine::Text> progressText;
  Ref<engine::Text> progressRichText;
  float speedBaseLevel = 1;
  float curExpProgress = 0;
  float targetExpProgress = 0;
  float subExpProgress = 0;  // signed speed
  RoutineHandle m_update;
  std::shared_ptr<bool> life_ = std::make_shared<bool>();  // expires if a listener destroys the bar
};

// An experience bar: level i goes from threshold i to threshold i + 1. Its owner calls Step every frame.
class UIProgressMultiLevel {
 public:
  struct EProgressEventType {
    static constexpr char LevelUp[] = "LevelUp";  // sent with the new level index
  };
  struct RichText {
    engine::Text* text;
  };

  // When the last level is full, `maxGroup` appears and the text disappears: a plain text is hidden by the
  // CanvasGroup on its parent, and a rich text is emptied.
  UIProgressMultiLevel(engine::Image* image, engine::Text* text, float speed, engine::CanvasGroup* maxGroup,
                       std::vector<int> thresholds, int levelIndex);
  UIProgressMultiLevel(engine::Image* image, RichText text, float speed, engine::CanvasGroup* maxGroup,
                       std::vector<int> thresholds, int levelIndex);

  void ResetData();
  void SetCurrentExpValue(float value);  // while the bar moves, this has no effect until the next level-up
  void Step();

 private:
  bool IsIdle() const { return curExpProgress == targetExpProgress || subExpProgress == 0; }
  bool HasLevel() const;
  void SetExpProgress();
  void SetCurExpProgress(float current, float total);
  void Advance();
  void LevelUp();

  Ref<engine::Image> barBaseLevel;
  Ref<engine::Text> textBaseLevel;
  float speedBaseLevel = 1;
  Ref<engine::CanvasGroup> levelMax;
  std::vector<int> LevelExpList;
  int curLevelIndex = 0;
  Ref<engine::Text> RichText_BaseLevel;
  float curExpProgress = 0;
  float targetExpProgress = 0;
  float subExpProgress = 0;
  float curExpValue = 0;
};

}  // namespace Vela::Common

using Vela::Common::UIProgressMultiLevel;
using Vela::Common::UIProgressOneLevel;

#pragma once

#include "framework/engine_names.h"
#include "views/bar_color.h"

namespace engine {
class Button;
class Image;
class Rectangle;
class Sprite;
class Text;
}  // namespace engine

// Floats over the current house and names the day's work.
class World_RoomUI : public Component {
 public:
  void RoomUISetup(std::string_view houseStep, SceneObject* house, bool isFirst);
  void FollowTarget();

  Ref<engine::Image> step_icon;
  Ref<engine::Text> step_text;
  float room_icom_height = 100;  // above the target, in canvas units
  Ref<SceneObject> img_new;
  Ref<SceneObject> target;
  Ref<engine::Rectangle> rectTransform;
  Vec2 canvas_size{};

  static void Describe(Type<World_RoomUI>& type);
  void OnLateFrame() override { FollowTarget(); }
};

// The emblems of a city and of the one after it.
class World_CityUI : public Component {
 public:
  void UpdateCityIcon(int city_level, int city_next_level);  // takes the numbers of two cities

  std::vector<std::shared_ptr<engine::Sprite>> city_icons;  // the first is for city 1
  Ref<engine::Image> current_city_icon, next_city_icon;

  static void Describe(Type<World_CityUI>& type);
};

// Shows how many of the city's days are done.
class World_ProgressBarUI : public Component {
 public:
  void Init();  // also marks the progress as shown (GlobalData::previous_level)
  void InitLevelData();
  Routine PlayUIIncreaseAnim();
  float MainBarProgress() const { return mainBarProgress; }
  void SetMainBarProgress(float progress);
  void SetMainBarColor(EBarColor color);

  float uiAnimateTime = 0.5f;
  Ref<engine::Text> textPaintProgress;
  Ref<engine::Image> barPaintProgress;
  Ref<World_CityUI> city_ui;
  Ref<engine::Text> textPeopleNumber;  // may be null
  int current_city = 0, next_city = 0;
  int previous_city = -1;  // -1 unless a city has just been finished
  int current_level = 0;
  float previousLevelProgress = 0, currentLevelProgress = 0;

  static void Describe(Type<World_ProgressBarUI>& type);

 private:
  float mainBarProgress = 0;
};

// The card on which a client asks for a colour.
class World_MiniGameUI : public Component {
 public:
  void OnEnterMiniGame();
  void HideUI();

  Ref<engine::Button> btnMiniGame;
  Ref<engine::Image> imgHead, photo;
  Ref<engine::Text> txtText_1, txtText_2, txtDiamonds;

  static void Describe(Type<World_MiniGameUI>& type);
  void OnStart() override;
};

// A finger that points at a control. Nothing uses it at present.
class World_Guide : public Component {
 public:
  void SetGuidePosition(Vec3 position, SceneObject* parent = nullptr);

  Ref<SceneObject> fingerGuideObj;

  static void Describe(Type<World_Guide>& type);
};

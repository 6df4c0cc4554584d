/*
 * Draws the parts of the world map's view: the marker over a house, the bar with the city's
 * progress, the card of the colour task and the guiding finger. The bar takes its values from the
 * level table and compares GlobalData's previous and current level to choose between a still
 * picture and an animation. The card loads its pictures in the background and starts its task
 * through the view. The marker is placed by projecting the house onto the canvas, and this has to
 * be repeated whenever the camera moves.
 */
#include "world_map/world_view_parts.h"

#include "engine/assets/describe.h"
#include "engine/graphics/camera.h"
#include "engine/graphics/texture.h"
#include "engine/host/screen.h"
#include "engine/interface/button.h"
#include "engine/interface/canvas.h"
#include "engine/interface/image.h"
#include "engine/interface/rectangle.h"
#include "engine/interface/text.h"
#include "framework/tessel/res.h"
#include "state/addressable_manager.h"
#include "state/feed_back_manager.h"
#include "state/global_data.h"
#include "state/save/mini_game_task.h"
#include "state/tables/new_config.h"
#include "world_map/view_world_ui.h"

using engine::Sprite;

namespace {

// The marker fades out before it gets behind the bars at the top. In canvas units.
constexpr float kMarkerGoneAt = 200, kMarkerFadeWay = 80;

const TableRows<新关卡表_Entity>& Levels() { return NewConfig::data_Level().Level; }

float DaysOf(int city) {
  return static_cast<float>(std::ranges::count(Levels(), city, &新关卡表_Entity::city));
}

void LoadPicture(const Ref<engine::Image>& image, std::string_view folder, std::string_view name) {
  const std::string key = Concat(GlobalData::MiniGameAssetPath, folder, name, ".png");
  AddressableManager::Instance()->AddHouseDependentRes(key);
  Res::loadAddressableRes({key}, [image, key] {
    // The card may have been destroyed while the picture was loading, and the picture may not have
    // loaded. In either case nothing is changed.
    if (image && Res::CheckRes(key)) image->SetSprite(Res::getRes<Sprite>(key));
  });
}

}  // namespace

// The marker

void World_RoomUI::Describe(Type<World_RoomUI>& type) {
  type.Fields<&World_RoomUI::step_icon, &World_RoomUI::step_text, &World_RoomUI::room_icom_height,
              &World_RoomUI::img_new>();
}
DESCRIBED(World_RoomUI);

void World_RoomUI::RoomUISetup(std::string_view houseStep, SceneObject* house, bool isFirst) {
  target = house;
  // FollowTarget uses this and `target`, so both are set before it is called.
  rectTransform = Need<engine::Rectangle>();
  step_icon->SetSprite(Res::Need<Sprite>(Concat(GlobalData::MapStepIconPath, houseStep, ".png")));
  step_text->SetText(NewConfig::data_Step().Step.At(houseStep).step_desc);
  img_new->SetActive(isFirst);
  FollowTarget();
}

void World_RoomUI::FollowTarget() {
  const engine::Camera* camera = engine::Camera::Main();
  // Without a house or camera the marker stays where it was.
  if (!target || !camera) return Warn("Room UI Missing Target");
  // Measured each time, because the window can be resized.
  canvas_size = NeedInParents<engine::Canvas>()->Need<engine::Rectangle>()->Size();
  const Vec2 screen = engine::Screen::Size();
  const Vec2 fromMiddle = Vec2(camera->WorldToScreen(target->Position())) - glm::floor(screen / 2.f);
  // Turns pixels from the middle of the screen into canvas units. On a 500 x 1000 screen with a
  // 1000 x 2000 canvas, a point 250 pixels above the middle gets y = 500, plus the marker's height
  // over the house.
  const Vec2 place = canvas_size * fromMiddle / screen + Vec2(0, room_icom_height);
  rectTransform->SetAnchoredPosition(place);
  const float belowTop = canvas_size.y / 2 - place.y;
  // Fully visible from 280 units below the top edge, half visible at 240 and gone at 200.
  Need<engine::CanvasGroup>()->SetAlpha(std::clamp((belowTop - kMarkerGoneAt) / kMarkerFadeWay, 0.f, 1.f));
}

// The city's bar

void World_CityUI::Describe(Type<World_CityUI>& type) {
  type.Fields<&World_CityUI::city_icons, &World_CityUI::current_city_icon, &World_CityUI::next_city_icon>();
}
DESCRIBED(World_CityUI);

void World_CityUI::UpdateCityIcon(int city_level, int city_next_level) {
  const auto show = [this](const Ref<engine::Image>& image, int city) {
    // City numbers start at 1. For a city without an icon the image keeps the one it has.
    if (city >= 1 && city <= std::ssize(city_icons)) image->SetSprite(city_icons[city - 1]);
  };
  show(current_city_icon, city_level);
  show(next_city_icon, city_next_level);
}

void World_ProgressBarUI::Describe(Type<World_ProgressBarUI>& type) {
  type.Fields<&World_ProgressBarUI::uiAnimateTime, &World_ProgressBarUI::textPaintProgress,
              &World_ProgressBarUI::barPaintProgress, &World_ProgressBarUI::city_ui,
              &World_ProgressBarUI::textPeopleNumber>();
}
DESCRIBED(World_ProgressBarUI);

void World_ProgressBarUI::InitLevelData() {
  current_city = GlobalData::current_city;
  current_level = GlobalData::current_level;
  float done = 0;
  int lastLevel = current_level;
  for (const 新关卡表_Entity& row : Levels()) {
    if (row.city != current_city) continue;
    // Counts the finished days of this city. The current day isn't finished, so on the city's
    // first day the count is 0.
    if (row.id < current_level) ++done;
    lastLevel = row.id;
  }
  // The level after the city's last one tells which city follows. GetLevelNo turns that number
  // into one that the table can look up.
  next_city = Levels().At(GlobalData::GetLevelNo(lastLevel + 1)).city;

  float days = DaysOf(current_city);
  // The last level finished a city. The bar first shows that city as full, so both values are
  // taken from it: after 5 days they are 5 / 5 = 1 and 4 / 5 = 0.8.
  if (done == 0 && current_level != GlobalData::previous_level) {
    previous_city = Levels().At(GlobalData::previous_level).city;
    done = days = DaysOf(previous_city);
  }
  currentLevelProgress = done / days;
  // One day less than now, where the animation starts. On day 3 of 5 the bar goes from 0.2 to 0.4.
  previousLevelProgress = (done - 1) / days;
}

void World_ProgressBarUI::Init() {
  // Ends an animation from an earlier call, which would otherwise keep writing to the same bar.
  StopAllRoutines();
  InitLevelData();
  if (!GlobalData::isFromGameScene || current_level == GlobalData::previous_level) {
    SetMainBarProgress(currentLevelProgress);
    // An exact comparison works here, because a full bar comes from dividing a number by itself.
    if (currentLevelProgress == 1) {  // a full bar belongs to the city just finished
      city_ui->UpdateCityIcon(previous_city, current_city);
    } else {
      city_ui->UpdateCityIcon(current_city, next_city);
    }
  } else {
    StartRoutine(PlayUIIncreaseAnim());
  }
  // Has to come after InitLevelData, which needs the old value. Another call for the same level
  // then shows the bar without the animation.
  GlobalData::previous_level = current_level;
}

Routine World_ProgressBarUI::PlayUIIncreaseAnim() {
  // -1 means that no change of city was noticed, so the bar belongs to the current city.
  if (previous_city == -1) {
    city_ui->UpdateCityIcon(current_city, next_city);
  } else {
    city_ui->UpdateCityIcon(previous_city, current_city);
  }
  for (float t = 0; t < uiAnimateTime;) {
    t = std::min(t + Time::FrameSeconds(), uiAnimateTime);
    SetMainBarProgress(Lerp(previousLevelProgress, currentLevelProgress, t / uiAnimateTime));
    co_await NextFrame();
  }
  // Only a finished city goes on from here: its full bar is replaced by an empty one for the new
  // city.
  if (currentLevelProgress < 1) co_return;
  SetMainBarProgress(0);
  city_ui->UpdateCityIcon(current_city, next_city);
}

void World_ProgressBarUI::SetMainBarProgress(float progress) {
  mainBarProgress = progress;
  // While SetMainBarColor has hidden this bar, only the text is updated.
  if (barPaintProgress->Object()->IsActiveSelf()) barPaintProgress->SetFill(progress);
  // Rounded to whole percent, so 2 of 3 days show as 67%.
  textPaintProgress->SetText(Concat(ToInt(std::round(100 * progress)), "%"));
}

void World_ProgressBarUI::SetMainBarColor(EBarColor color) {
  // Other values of the enum leave the bar as it is.
  if (color == EBarColor::普通色 || color == EBarColor::彩色)
    barPaintProgress->Object()->SetActive(color == EBarColor::普通色);
}

// The colour task's card

void World_MiniGameUI::Describe(Type<World_MiniGameUI>& type) {
  type.Fields<&World_MiniGameUI::btnMiniGame, &World_MiniGameUI::imgHead, &World_MiniGameUI::photo,
              &World_MiniGameUI::txtText_1, &World_MiniGameUI::txtText_2, &World_MiniGameUI::txtDiamonds>();
  type.Calls<&World_MiniGameUI::HideUI>();
}
DESCRIBED(World_MiniGameUI);

void World_MiniGameUI::OnStart() {
  const 混色配置表_Entity& task =
      NewConfig::data_MiniGame().colormix.At(MiniGameTask::taskUnlockList().at(0));
  LoadPicture(imgHead, "icon_npc/", task.person);
  LoadPicture(photo, "pic_color/", task.pic);
  txtText_1->SetText(task.text1);
  txtText_2->SetText(task.text2);
  txtDiamonds->SetText(Concat("+", task.diamond1 + task.diamond2));
  btnMiniGame->AddListener([this] { OnEnterMiniGame(); });
}

void World_MiniGameUI::OnEnterMiniGame() {
  // The task is set before leaving, because EnterRoom starts the change to the level.
  MiniGameTask::SetTaskId();
  NeedInParents<View_WorldUI>()->EnterRoom();
}

void World_MiniGameUI::HideUI() {
  // Closes only the card. The task itself isn't touched.
  FeedBackManager::Instance()->ClickBtn();
  Object()->SetActive(false);
}

// The guiding finger

void World_Guide::Describe(Type<World_Guide>& type) { type.Fields<&World_Guide::fingerGuideObj>(); }
DESCRIBED(World_Guide);

void World_Guide::SetGuidePosition(Vec3 position, SceneObject* parent) {
  if (parent) fingerGuideObj->SetParent(parent);
  // Set after the change of parent, so the finger ends up at `position` whichever parent it has.
  fingerGuideObj->SetPosition(position);
}

/*
 * Owns the skill items of the running level and leads each skill from its find to its use and into
 * the save. Init fills the table of first finds before ShowPanel creates the items, since their
 * state depends on it. CreateSkillBUff counts a found skill as `coming` and queues its flight;
 * Receive moves it into the stock when it lands. OnFrame keeps track of which skills would help,
 * and Use applies a paid one to the player. RefreshLocalData settles the open flights and saves
 * the stock.
 */
#include "level/skills/skill_buff_manager.h"

#include "bridges/msg_staff_to_greenhold.h"
#include "engine/assets/describe.h"
#include "engine/audio/audio_source.h"
#include "engine/debug/debug_gui.h"
#include "engine/host/screen.h"
#include "framework/tessel/event_system.h"
#include "framework/tessel/ui.h"
#include "level/main_game_scene.h"
#include "level/play_manager.h"
#include "level/plot/src_garden_logic.h"
#include "level/roles/player_properties_writer.h"
#include "level/roles/src_player_control.h"
#include "level/skills/ui_skill_side_btn.h"
#include "level/temp_game_data.h"
#include "level/views/view_game_ui.h"
#include "state/feed_back_manager.h"
#include "state/save/game_data.h"
#include "state/save/item_data_system.h"
#include "state/step_facts.h"
#include "state/tables/new_config.h"
#include "views/view_gold_and_diamond_ui.h"

using enum ESkillBuffType;

namespace {

constexpr char kPopupPath[] = "Assets/Game/UI/View_PopupUI.prefab";
constexpr ESkillBuffType kKinds[] = {快速补给, 快速回收, 属性提升};
constexpr float kSecondsBetweenFlights = 0.5f;
constexpr int kSupplyPack = 3002, kOtherPack = 3001;

// Each of the first days brings one box that teaches one skill.
struct Lesson {
  ESkillBuffType kind;
  int count;
};
constexpr Lesson kLessons[] = {{快速回收, 2}, {属性提升, 1}, {快速补给, 2}};
constexpr int kGiftForUnopenedBox = 2;

const Lesson* TodaysLesson() {
  const int day = GameData::CurrLevel();
  // Day 1 is entry 0 and day 3 the last one. Day 0, and day 4 and later, give null.
  return day >= 1 && day <= std::ssize(kLessons) ? &kLessons[day - 1] : nullptr;
}

EnumGameStepType CurrentStep() { return MainGameScene::instance->stepType; }

bool IsOffered(ESkillBuffType kind) { return kind == 属性提升 || kind == StepFacts::Of(CurrentStep()).skill; }

void UpdatePlayer() {
  PlayerPropertiesWriter::UpdatePlayerSpeed();
  PlayerPropertiesWriter::UpdatePlayerCapacity();
  PlayerPropertiesWriter::UpdatePlayerAppearance();
}

}  // namespace

void SkillBuffManager::Describe(Type<SkillBuffManager>& type) {
  // Coins can pay for a use, so a change in them may make a skill ready or take that away.
  type.Receives("On_Refresh_Coin", &SkillBuffManager::RefreshSkillBuff);
}
DESCRIBED(SkillBuffManager);

void SkillBuffManager::OnEnable() { EventSystem::AddEvent(this); }
void SkillBuffManager::OnDisable() { EventSystem::RemoveEvent(this); }

// The level's start and end

void SkillBuffManager::Init() {
  _skillBuffItemDic.clear();
  CurrentUseItem = None;
  _skillUsedCount = 0;
  _skillBuffPopDic = GameData::SkillBuffPopWindowDic();
  if (_skillBuffPopDic.empty()) {
    // Nothing is saved yet, so all kinds count as new on a day with a lesson, and as known on any
    // other day.
    for (ESkillBuffType kind : kKinds) _skillBuffPopDic[kind] = TodaysLesson() != nullptr;
  }
  // Strictly less: with an unlock level of 1, the panel shows from level 2. On level 1,
  // CreateSkillBUff opens it for the first skill.
  ShowPanel(NewConfig::data_SkillBuffConfig().skill_unlock_level < GameData::CurrLevel());
}

void SkillBuffManager::ShowPanel(bool show) {
  const Ref<SceneObject> panel = PlayManager::instance->gameUI->Panel_SkillBuffUI;
  panel->SetActive(show);
  if (panel->IsActive()) CreateSkill();
}

void SkillBuffManager::CreateSkill() {
  for (ESkillBuffType kind : kKinds) {
    if (IsOffered(kind) && !Item(kind))
      _skillBuffItemDic.push_back(SkillBuffItem::Create(kind, /*stepCanUse=*/true));
  }
}

SkillBuffItem* SkillBuffManager::Item(ESkillBuffType kind) const {
  const auto found = std::ranges::find(_skillBuffItemDic, kind, &SkillBuffItem::SkillType);
  return found == _skillBuffItemDic.end() ? nullptr : found->get();
}

void SkillBuffManager::RefreshLocalData() {
  // Lands everything still in the air, before the stock is compared with the save.
  for (const auto& item : _skillBuffItemDic) {
    while (item->coming > 0) Receive(item->SkillType());
  }
  GiveUnopenedTutorialGift();
  for (const auto& item : _skillBuffItemDic) {
    const int gained = item->TakeGained();
    if (gained > 0) ItemDataSystem::AddStackableItem(item->ID(), gained);
    if (gained < 0) ItemDataSystem::RemoveStackableItem(item->ID(), -gained);
  }
  GameData::SaveSkillBuffPopWindowDic(_skillBuffPopDic);
  // GetSkillBoxCount measures the days without a box from this level, whether or not the box was
  // opened.
  if (_skillBoxCount > 0) GameData::SaveNearGenerateSkillBoxLevel();
  Msg_StaffToGreenhold::UsedSkillBuffTaskAddAmount(_skillUsedCount);
}

void SkillBuffManager::GiveUnopenedTutorialGift() {
  const Lesson* lesson = TodaysLesson();
  if (!lesson || !IsFirstPopSkillType(lesson->kind)) return;
  if (SkillBuffItem* item = Item(lesson->kind)) {
    // Joins the stock before RefreshLocalData calls TakeGained, so it is saved with the rest.
    item->ForceAddCount(kGiftForUnopenedBox);
  } else if (_skillBuffItemDic.empty()) {
    // Without items there is no stock to change, so the gift goes straight into the save.
    ItemDataSystem::AddStackableItem(static_cast<int>(lesson->kind), kGiftForUnopenedBox);
  } else {
    return;
  }
  RefreshPropSkillState(lesson->kind);
}

// Using

void SkillBuffManager::OnFrame() {
  if (_skillBuffItemDic.empty()) return;
  if (PlayManager::instance->IsWorkOver()) {  // the buttons are still visible for a moment
    for (const ESkillBuffType kind : kKinds) SetSkillBuffCanUse(kind, false);
    return;
  }
  const 技能道具配置& config = NewConfig::data_SkillBuffConfig();
  const TempGameData& level = WriteTempGameData::TempGameData();
  const float load = level.basePlayerCurrentCapacityRatio;
  // With a skill_2_percent of 0.5, a load of 0.3 counts only if `hasNoDropItem` is set, and a load
  // of 0 doesn't count either way.
  SetSkillBuffCanUse(快速回收, load > config.skill_2_percent || (level.hasNoDropItem && load > 0));
  SetSkillBuffCanUse(快速补给, StepFacts::Of(CurrentStep()).bringsWater
                                   ? load < config.skill_1_water_down_percent
                                   : level.stepGoodsRemainCount > 0);
}

void SkillBuffManager::SetSkillBuffCanUse(ESkillBuffType type, bool flag) {
  SkillBuffItem* item = Item(type);
  // OnFrame calls this in every frame. Refreshing without a change would turn LockUse into Wait at
  // once, and no lock would last.
  if (!item || item->CanUse == flag) return;
  item->CanUse = flag;
  item->Refresh();
}

void SkillBuffManager::RefreshSkillBuff() {
  for (const auto& item : _skillBuffItemDic) item->Refresh();
}

bool SkillBuffManager::IsUsing(ESkillBuffType kind) const {
  const SkillBuffItem* item = Item(kind);
  return item && item->IsUsing();
}

// `act` runs only after the payment; if the use is refused or unpaid, it is dropped.
void SkillBuffManager::Using(ESkillBuffType skillType, std::function<void()> act, bool isPopup) {
  const SkillBuffItem* item = Item(skillType);
  if (!item || PlayManager::instance->IsWorkOver()) return;
  // The pop-up's offer is paid with an advert, so it needs neither stock nor coins. It also works for a skill
  // that was never found in a box, and prolongs one that is in use.
  if (item->State() == ESkillItemLiveState::Wait || isPopup)
    StartRoutine(Use(skillType, std::move(act), isPopup));
}

// The parameters are values because the caller has returned long before an advert ends. After the
// wait, only `kind` is used, as the item may be gone.
Routine SkillBuffManager::Use(ESkillBuffType kind, std::function<void()> act, bool isPopup) {
  const bool paid = co_await Item(kind)->Using(isPopup);
  if (!paid) co_return;
  Log("道具被使用: ", EnumName(kind), "成功：", paid);
  if (act) act();
  RefreshSkillBuff();
  // Set only while UpdatePlayer runs. When a use ends, UsingTimeEnd makes the same update with
  // None.
  CurrentUseItem = kind;
  UpdatePlayer();
  CurrentUseItem = None;

  if (kind == 快速回收) View_GoldAndDiamondUI::Instance()->GoldFly(0);
  if (SceneObject* popup = UI::addViewCanRepeat(kPopupPath, UI::Layer::top))
    popup->Need<View_PopupUI>()->ShowSkillBuffPopup(kind);
  AddGameFeedBack(kind);
  ++_skillUsedCount;
  if (Src_GardenLogic* garden = PlayManager::instance->gardenLogic) garden->DoQuickSH();
}

void SkillBuffManager::Release(ESkillBuffType kind) {
  SkillBuffItem* item = Item(kind);
  if (!item) return;
  Log("道具被结束: ", EnumName(kind));
  item->Release();
}

void SkillBuffManager::UsingTimeEnd(ESkillBuffType kind) {
  UpdatePlayer();
  // The item has left the Using state by now, so this stops the loop.
  if (kind == 属性提升) SetMuteRecycle();
}

void SkillBuffManager::AddGameFeedBack(ESkillBuffType type) {
  const 游戏音效表& sounds = NewConfig::data_GamePlayAudios();
  FeedBackManager::Instance()->OneShot_PlaySoundAndVibrate(sounds.道具按钮点击);
  if (type != 属性提升) return;
  if (!_recycleSoundLoop) {
    _recycleSoundLoop = Add<engine::AudioSource>();
    _recycleSoundLoop->clip = sounds.道具_属性提升循环;
    _recycleSoundLoop->loop = true;
  }
  SetMuteRecycle();
}

void SkillBuffManager::SetMuteRecycle() {
  if (!_recycleSoundLoop) return;
  // Stopping first covers both cases: a prolonged use starts the loop afresh, and an ended one
  // stays silent.
  _recycleSoundLoop->Stop();
  if (IsUsing(属性提升) && GameData::isSoundOn && !PlayManager::instance->IsWorkOver())
    _recycleSoundLoop->Play();
}

// Finding

bool SkillBuffManager::IsFirstPopSkillType(ESkillBuffType type) const { return _skillBuffPopDic.Get(type); }

int SkillBuffManager::GetSkillBoxCount() {
  const 技能道具配置& config = NewConfig::data_SkillBuffConfig();
  int count = TodaysLesson() ? 1 : 0;
  if (!TodaysLesson()) {
    for (int roll = 0; roll < config.skill_box_max_count; ++roll)
      count += Random::Range(0, 100) < config.skill_box_percent;
    const int daysWithout = GameData::CurrLevel() - GameData::NearGenerateSkillBoxLevel();
    // If the last box came on level 5 and the limit is 3, level 8 counts 3 days and gets none,
    // while level 9 counts 4 and gets one. A maximum of 0 boxes turns this off, too.
    if (count == 0 && config.skill_box_max_count > 0 && daysWithout > config.skill_box_protect_level_count) {
      Warn("技能道具箱子触发保底!");
      count = 1;
    }
  }
  Log("当前技能道具箱子数量: ", count);
  _skillBoxCount = count;
  return count;
}

std::vector<SSkillBuffData> SkillBuffManager::GetGiftSkillIdList() {
  if (GameData::CurrLevel() < NewConfig::data_SkillBuffConfig().skill_unlock_level) return {};
  // Only gives a skill that has a button today. Any other would be announced and then never arrive.
  if (const Lesson* lesson = TodaysLesson(); lesson && IsOffered(lesson->kind)) {
    return {{IsFirstPopSkillType(lesson->kind), static_cast<int>(lesson->kind), lesson->count}};
  }
  std::vector<SSkillBuffData> gifts;
  for (const int id :
       ItemDataSystem::OpenGiftBag(IsOffered(快速补给) ? kSupplyPack : kOtherPack, /*isGet=*/false)) {
    // A skill without a button today has nowhere to fly to, so this gives 属性提升 instead.
    const auto drawn = static_cast<ESkillBuffType>(id);
    const ESkillBuffType kind = IsOffered(drawn) ? drawn : 属性提升;
    const int kindId = static_cast<int>(kind);
    // A kind drawn twice becomes one entry with a count of 2, so the player sees one view for it
    // instead of two.
    if (const auto same = std::ranges::find(gifts, kindId, &SSkillBuffData::ID); same != gifts.end()) {
      ++same->count;
      continue;
    }
    gifts.push_back({IsFirstPopSkillType(kind), kindId, 1});
    RefreshPropSkillState(kind);
  }
  return gifts;
}

void SkillBuffManager::CreateSkillBUff(Vec3 originPosition, const std::vector<int>& gifts) {
  std::string list;
  for (const int id : gifts) {
    CreateSkillBUff({originPosition, static_cast<ESkillBuffType>(id)});
    list += Concat(id, " ");
  }
  Log("创建技能道具： ", list);
}

void SkillBuffManager::CreateSkillBUff(SCreateSkillBuffData data) {
  // Needed on the unlock level, where Init leaves the panel hidden. If no item exists even then,
  // the skill is dropped.
  if (_skillBuffItemDic.empty() && PlayManager::instance->gameUI) ShowPanel(true);
  if (_skillBuffItemDic.empty()) return;
  if (data.skillType == None) data.skillType = PickKind();
  // Counted before the flight, so that RefreshLocalData can hand it over if the level ends first.
  // It comes after PickKind, because the count belongs to a kind.
  if (SkillBuffItem* item = Item(data.skillType)) ++item->coming;
  if (PlayManager::instance->IsWorkOver()) return Receive(data.skillType);  // no time to fly to the button
  _generatorQueue.push_back(data);
  // One routine serves all calls, which keeps the flights apart even if several skills come at
  // once.
  if (!_generatorQueueRoutine.IsRunning()) _generatorQueueRoutine = StartRoutine(FlyQueued());
}

void SkillBuffManager::Receive(ESkillBuffType kind) {
  SkillBuffItem* item = Item(kind);
  if (!item || item->coming == 0) return;  // RefreshLocalData has already added the skill
  --item->coming;
  item->ForceAddCount(1);
  RefreshPropSkillState(kind);
  item->Refresh();
}

ESkillBuffType SkillBuffManager::PickKind() const {
  int total = 0;
  for (const auto& item : _skillBuffItemDic) total += item->Weight();
  int draw = Random::Range(0, total);
  for (const auto& item : _skillBuffItemDic) {
    // With weights 10 and 20, a draw of 15 leaves 5 after the first item and -15 after the second,
    // which is taken.
    draw -= item->Weight();
    if (draw <= 0) return item->SkillType();
  }
  return None;
}

Routine SkillBuffManager::FlyQueued() {
  while (!_generatorQueue.empty()) {
    // Three skills queued together set off after 0.5, 1 and 1.5 seconds. Skills added during a
    // wait are flown by the same loop.
    co_await Seconds(kSecondsBetweenFlights);
    const SCreateSkillBuffData next = _generatorQueue.front();
    _generatorQueue.pop_front();
    if (SkillBuffItem* item = Item(next.skillType)) item->Fly(next.originPosition);
  }
}

void SkillBuffManager::OnDebugGui() {
  if (GameConfig::instance->buildType != EBuildType::Test) return;
  const Vec2 screen = engine::Screen::Size();
  const auto button = [&](float y, std::string_view text) {
    return engine::DebugGui::Button({0.74f * screen.x, y * screen.y, 0.26f * screen.x, 0.03f * screen.y},
                                    text);
  };
  // The text grows with the screen: size 20 at a height of 1334, 40 at 2668.
  engine::DebugGui::SetFontSize(ToInt(screen.y / 1334 * 20));
  if (button(0.16f, OpenGM ? "关闭GM界面" : "打开GM界面")) OpenGM = !OpenGM;
  const Src_PlayerControl* player = PlayManager::instance->player;
  if (!OpenGM || !player) return;
  if (button(0.2f, "随机一个技能道具")) CreateSkillBUff({player->Object()->Position()});
  if (button(0.24f, "随机一个技能礼包")) {
    // The vector's parentheses matter: a count of 2 and an ID of 7 give {7, 7}, while braces would
    // give {2, 7}.
    for (const SSkillBuffData& gift : GetGiftSkillIdList())
      CreateSkillBUff(player->Object()->Position(), std::vector(gift.count, gift.ID));
  }
}

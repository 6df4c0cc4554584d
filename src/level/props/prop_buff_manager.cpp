/*
 * Offers props one at a time and runs the boosts they give. UpdateData collects the props that
 * suit the level and step in weightDic, BeginCycle sorts them, and Cycle then keeps asking
 * ChooseProp for the next one and spawns it. When the player enters a prop's trigger, ShowPropsUI
 * makes the offer, and PropsAction applies an accepted prop. From then on propsBoolDic marks it as
 * active until TimeEnd clears the mark, for most kinds at the end of a Countdown.
 */
#include "level/props/prop_buff_manager.h"

#include "engine/animation/animator.h"
#include "engine/assets/describe.h"
#include "engine/assets/template.h"
#include "engine/interface/image.h"
#include "engine/interface/text.h"
#include "engine/particles/effect_player.h"
#include "engine/physics/collider.h"
#include "framework/tessel/event_system.h"
#include "framework/tessel/format.h"
#include "framework/tessel/res.h"
#include "framework/vela/tools.h"
#include "level/game_manager.h"
#include "level/play_manager.h"
#include "level/props/side_button_item.h"
#include "level/props/src_prop_spawner.h"
#include "level/props/tool_cart_prop.h"
#include "level/props/view_props_ui.h"
#include "level/roles/player_properties_writer.h"
#include "level/roles/src_player_control.h"
#include "level/temp_game_data.h"
#include "level/views/view_game_ui.h"
#include "state/addressable_manager.h"
#include "state/feed_back_manager.h"
#include "state/global_data.h"
#include "state/save/game_data.h"
#include "state/tables/conf_data.h"
#include "state/tables/new_config.h"
#include "views/currency_tools.h"
#include "views/gold_effect.h"
#include "views/view_gold_and_diamond_ui.h"

using enum EItemsType;
using namespace PropKinds;

namespace {

constexpr char kAdvancedTimer[] = "高级道具";  // the timer that all advanced tools share
constexpr float kTooLatePercent = 70;          // progress above which no tool for laying things is offered
constexpr float kIdleTurnSeconds = 1;
constexpr float kSlideSeconds = 0.8f;  // for a side button or a timer to slide in or out
constexpr Color kRunningOut{1, 0.36f, 0.3f};

EItemsType KindOf(int id) { return static_cast<EItemsType>(id); }

bool Lists(std::string_view list, std::string_view name) {
  // The added commas make only whole entries match: "1" isn't found in "10,2", because ",10,2,"
  // contains no ",1,".
  return Concat(",", list, ",").find(Concat(",", name, ",")) != std::string::npos;
}

// Works out the prop from the name of the trigger object, or gives None if it is no prop. After
// the prefix the name must equal the enum name exactly, so a trigger with any suffix isn't
// recognised. The tool cart and 富豪 have names of their own and are left out of the loop.
EItemsType KindOfTrigger(std::string_view name) {
  constexpr std::string_view kTriggerPrefix = PropBuffManager::kTriggerPrefix;
  if (name == ToolCartProp::kCartTrigger) return 工具车;
  if (name == "富豪道具获得触发区域") return 富豪;
  if (!name.starts_with(kTriggerPrefix)) return None;
  for (const EItemsType kind : engine::EnumValues<EItemsType>()) {
    if (kind != 工具车 && kind != 富豪 && name.substr(kTriggerPrefix.size()) == EnumName(kind)) return kind;
  }
  return None;
}

// Has to run after a change to propsBoolDic, as in PropsAction and TimeEnd, so that the numbers
// follow the props now active.
void UpdatePlayerNumbers() {
  PlayerPropertiesWriter::UpdatePlayerSpeed();
  PlayerPropertiesWriter::UpdatePlayerCapacity();
}

}  // namespace

void PropBuffManager::Describe(Type<PropBuffManager>& type) {
  type.Receives("Game_Pause_Start", &PropBuffManager::OnPauseStart);
}
DESCRIBED(PropBuffManager);

void PropBuffManager::OnWake() {
  SingletonBehaviour::OnWake();
  cart = Add<ToolCartProp>();
  EventSystem::AddEvent(this);
}

void PropBuffManager::OnDestroy() {
  SingletonBehaviour::OnDestroy();
  EventSystem::RemoveEvent(this);
}

void PropBuffManager::Clear() {
  cart->ClearToolCart();
  cycle_.Stop();
  // A countdown left running would later call TimeEnd and write into the emptied propsBoolDic.
  for (const auto& [kind, countdown] : countdowns_) countdown.Stop();
  weightDic.clear();
  random_PropID = _rank = 0;
  propsBoolDic.clear();
  CurrentTriggerItem = None;
}

bool PropBuffManager::GetPropBool(EItemsType kind) const { return propsBoolDic.Get(kind); }

bool PropBuffManager::IsPropUsing() const {
  return std::ranges::any_of(propsBoolDic, [](const auto& entry) { return entry.second; });
}

// Placing one prop after the other

void PropBuffManager::UpdateData() {
  weightDic.clear();
  const std::string step = EnumName(PlayManager::instance->currentStepType);
  for (const 随机道具表_Entity& row : NewConfig::data_Prop().Items) {
    // A row suits the step if its list names the step or contains 通用.
    const bool isOffered =
        row.unlock <= GameData::CurrLevel() && (Lists(row.step, "通用") || Lists(row.step, step));
    // If an id occurs twice, the first suitable row counts.
    if (!isOffered || weightDic.Contains(row.id)) continue;
    weightDic[row.id] = row.weight;
    Log("随机道具：", row.name);
  }
  random_PropID = _rank = 0;
  cart->showCartUI = false;
  ABItemInit = true;
  // Level 1 starts the cycle at once. Other levels wait for OnCartPutAway, which ABItemInit lets
  // through once after each UpdateData.
  if (GameData::CurrLevelNo() == 1) BeginCycle();
}

void PropBuffManager::OnCartPutAway() {
  if (!ABItemInit) return;
  ABItemInit = false;
  BeginCycle();
}

void PropBuffManager::BeginCycle() {
  // Comes before the sort, so after a fresh UpdateData the buttons follow the table and not
  // `order`.
  FillSideButtons();
  const auto order = [](const auto& entry) { return RowOf(KindOf(entry.first)).order; };
  for (auto next = weightDic.begin(); next != weightDic.end(); ++next) {  // a stable sort by `order`
    // Moves the entry behind the last one whose order isn't greater. Orders 3, 1, 2 become 1, 3, 2
    // and then 1, 2, 3.
    std::rotate(std::ranges::upper_bound(weightDic.begin(), next, order(*next), {}, order), next, next + 1);
  }
  StartCor();
}

void PropBuffManager::FillSideButtons() {
  int index = 0;
  for (const auto& [id, weight] : weightDic) {
    // The gold bag gets no button, and `index` doesn't advance for it, so the buttons in use have
    // no gap. Props beyond the last button go without one.
    if (id == IdOf(金钱袋子) || index == std::ssize(gameUI->SideButtonItems)) continue;
    const Ref<SideButtonItem> button = gameUI->SideButtonItems[index];
    button->Init_MultipleItem(index, id);
    ++index;
    // A prop that unlocks on this very level may still have to wait for its trigger percentage in
    // ChooseProp.
    if (RowOf(KindOf(id)).unlock == GameData::CurrLevelNo()) button->UIShowOrHide(false);
  }
}

void PropBuffManager::StartCor() {
  // Without this, a second call would leave two cycles placing props side by side.
  cycle_.Stop();
  cycle_ = StartRoutine(Cycle());
}

// Returns the id of the next prop in turn, or 0 if this turn stays empty. Locked props are passed
// over within the same call, while one that is active or comes too late uses up the turn. If the
// search reaches the end of the list, it returns 0, and the next call starts from the front.
int PropBuffManager::ChooseProp() {
  const float percent = WriteTempGameData::TempGameData().StepCompletePercent;
  const int level = GameData::CurrLevelNo();
  if (_rank >= std::ssize(weightDic)) _rank = 0;
  while (_rank < std::ssize(weightDic)) {
    const EItemsType kind = KindOf(weightDic.begin()[_rank].first);
    ++_rank;
    const 随机道具表_Entity& row = RowOf(kind);
    // On the level that unlocks it, a prop also waits for its progress: with unlock 3 and trigger
    // 40 it is held back below 40 percent on level 3, but not on level 4.
    if (row.unlock > level || (row.unlock == level && percent < row.trigger)) continue;
    Log("_rank: ", _rank, " 生成道具: ", row.id);
    const bool comesTooLate = (kind == 高级铺地板 || kind == 高级放家具) && percent >= kTooLatePercent;
    return comesTooLate || GetPropBool(kind) ? 0 : row.id;
  }
  return 0;
}

Routine PropBuffManager::Cycle() {
  // Reads the refusal flag and clears it in one go, so that one refusal counts once.
  const auto takeRefusal = [] {
    return std::exchange(WriteTempGameData::TempGameData().CancelPropsUI, false);
  };
  while (true) {
    const int id = ChooseProp();
    random_PropID = id;
    if (id == 0) {
      co_await Seconds(kIdleTurnSeconds);
      co_await NextFrame();
    } else {
      SpawnProp(id, /*isLevelUnlock=*/false);
      if (id != IdOf(金钱袋子)) gameUI->ShowSideItem(id, true);
      float wait = NewConfig::CommonValue("item_cd_b");
      // The wait comes before the test, so even a setting of 0 gives up one frame. Otherwise the
      // outer loop could spin without end.
      do {
        co_await NextFrame();
        // A refusal replaces the remaining wait. If item_cd_b is 60 and item_cd is 20, a refusal
        // after 10 seconds leaves 20 to go instead of 50.
        wait = takeRefusal() ? NewConfig::CommonValue("item_cd") : wait - Time::FrameSeconds();
      } while (wait > 0);
    }
    // Drops a refusal made during an idle turn, which would otherwise change the wait of the next
    // prop.
    takeRefusal();
  }
}

void PropBuffManager::SpawnProp(int propId, bool isLevelUnlock) {
  EItemsType kind = KindOf(propId);
  if (kind == None) return;
  if (kind == 金钱袋子) {
    // A gold bag may turn into a diamond bag, at a chance of 0.2 in about one case out of five.
    // random_PropID still holds the gold bag's id then. The test for more than 0 matters if the
    // draw is exactly 0.
    const float chance = ConfData::GetToolValueByIdLimitOne(EToolsType::钻石袋子);
    if (chance > 0 && chance >= Random::Value()) kind = 钻石袋子;
  }
  const std::string name = RowOf(kind).name;
  const std::string area = Concat(GlobalData::TriggerAreaPath, kTriggerPrefix, name, ".prefab");
  const std::string model = Concat(GlobalData::CommonPath, "道具_", name, ".prefab");
  AddressableManager::Instance()->AddHouseDependentRes(AddressableManager::Keys{area, model});
  Res::loadAddressableRes({area, model}, [=, self = Ref(this)] {
    const auto prop = Res::getRes<Template>(model), trigger = Res::getRes<Template>(area);
    // Nothing is spawned if the manager has gone or either prefab is unavailable.
    if (!self || !prop || !trigger) return;
    Src_PropSpawner spawner;
    spawner.Init(prop, trigger, self->propsParent, kind);
    self->StartRoutine(spawner.SpawnProp(isLevelUnlock));
  });
}

void PropBuffManager::HidePropObj(std::string_view name) {
  for (SceneObject* prop : propsParent->Children()) {
    // Matches part of the name, because the spawned objects may carry more than the kind: 电池 also
    // finds 道具_电池. The objects are only hidden and stay children of propsParent.
    if (prop->name.find(name) != std::string::npos) prop->SetActive(false);
  }
}

void PropBuffManager::DelayCreateProp() {
  Delay(this, NewConfig::CommonValue("item_cd"), [] { Log("道具生成CD刷新"); });
}

void PropBuffManager::StartIE_CancelPropsUse(EItemsType kind) {
  // One handle serves all kinds, so a new call replaces a removal that is still pending.
  cancel_.Stop();
  cancel_ =
      Delay(this, NewConfig::CommonValue("item_stay_time"), [this, kind] { HidePropObj(EnumName(kind)); });
}

// Taking a prop

void PropBuffManager::SelfOnTriggerEnter(Collider* other, Src_BaseRoleControl* role) {
  if (!role->IsLevelPlayer()) return;
  if (const EItemsType kind = KindOfTrigger(other->Object()->name); kind != None) ShowPropsUI(kind);
}

void PropBuffManager::ShowPropsUI(EItemsType kind) {
  // Returns before touch is locked. Once locked, it comes back through HidePropsUI, so each offer
  // has to end there.
  if (view_PropsUI->Object()->IsActiveSelf()) return;  // one offer at a time
  GameManager::SetPlayerCanTouch(false);
  view_PropsUI->Object()->SetActive(true);
  view_PropsUI->Init(kind);
}

void PropBuffManager::HidePropsUI(EItemsType kind) {
  view_PropsUI->Object()->SetActive(false);
  if (kind == 电池) cart->HideCartButton();
  if (kind == 工具车) cart->showCartUI = false;
  GameManager::SetPlayerCanTouch(true);
}

void PropBuffManager::PropsAction(EItemsType kind, bool fromSide) {
  HidePropObj(EnumName(kind));
  FeedBackManager::Instance()->ClickBtn();
  ForgetDebt(kind);
  // Set before the player's numbers and appearance are updated, so that both updates come after
  // the prop counts as active.
  propsBoolDic[kind] = true;
  CurrentTriggerItem = kind;
  UpdatePlayerNumbers();
  if (kind == 金钱袋子) OpenGoldBag();
  if (kind == 钻石袋子) OpenDiamondBag();
  if (kind == 工具车) cart->UsingToolCart();
  if (kind == 电池) cart->UseBatteryProp();
  PlayerPropertiesWriter::UpdatePlayerAppearance();
  CurrentTriggerItem = None;

  // The cart and the battery have no countdown here. They stay active until TimeEnd, ClearPropBool
  // or Clear ends them.
  if (kind == 工具车 || kind == 电池) return cart->HideCartButton();
  // Taking a prop again restarts its time. The old countdown of a 30-second prop taken again after
  // 20 seconds would otherwise end the new one after about 10.
  countdowns_[kind].Stop();
  countdowns_[kind] = StartRoutine(Countdown(kind, fromSide));
}

void PropBuffManager::OpenGoldBag() {
  FeedBackManager::Instance()->OneShot_PlaySound(NewConfig::data_GamePlayAudios().钞票增加);
  const uint64_t amount = GoldInBag();
  const auto arrive = [hud = gameUI, amount] {
    // Comes before the check of the HUD, so the gold is credited even if the HUD has gone.
    GameData::GoldIncrease(amount);
    if (!hud) return;
    hud->gold->SetText(Format::numToKMB(GameData::CurrGold()));
    hud->SetCurrentGoldCount(GameData::CurrGold());
  };
  View_GoldAndDiamondUI::Instance()->todaysPay->SetActive(false);
  // Read before the effect is created, so that the label counts up from the old balance: 500 with
  // a bag of 200 runs from 500 to 700.
  const auto before = static_cast<float>(GameData::CurrGold());
  GoldEffect::Create(gameUI->Object(), kZero, gameUI->goldLabel, arrive)
      ->setTxtGoldCom(gameUI->gold, before, before + static_cast<float>(amount));
}

void PropBuffManager::OpenDiamondBag() {
  tempDiamond = FloorToInt(NumberOf(钻石袋子));
  // The lambda keeps its own count, since another bag could overwrite tempDiamond before it runs.
  const auto arrive = [hud = gameUI, count = tempDiamond] {
    CurrencyTools::EarnAtWork(ECurrencyType::Diamond, count);
    if (hud) hud->SetCurrentDiamondCount(GameData::CurrDiamond());
  };
  const auto before = static_cast<float>(GameData::CurrDiamond());
  GoldEffect::CreateDiamonds(gameUI->Object(), kZero, gameUI->diamondLabel, arrive)
      ->setTxtGoldCom(gameUI->diamond, before, before + static_cast<float>(tempDiamond));
}

// Timed props

Routine PropBuffManager::Countdown(EItemsType kind, bool fromSide) {
  // A prop with no time in its row skips the wait and goes straight to its end. Otherwise the
  // slides add to the time: a prop with 30 seconds and a timer stays active for about 31.6, with
  // 0.8 before and 0.8 after.
  if (const float duration = RowOf(kind).time; duration > 0) {
    co_await Seconds(kSlideSeconds);
    gameUI->ShowSideItem(IdOf(kind), false);
    co_await NextFrame();
    co_await ShowTimer(kind, duration);
  }
  RenewSideButton(kind);
  TimeEnd(kind, fromSide);
}

Routine PropBuffManager::ShowTimer(EItemsType kind, float remaining) {
  const std::string name = IsAdvancedTool(kind) ? kAdvancedTimer : EnumName(kind);
  const Ref<SceneObject> timer = gameUI->PropTimeShow->FindChild(name);
  // Without a timer on screen the prop must still last its full time.
  if (!timer) {
    co_await Seconds(remaining);
    co_return;
  }
  const Ref<engine::Animator> slide = timer->NeedInChildren<engine::Animator>(true);
  const Ref<engine::Text> text = timer->NeedInChildren<engine::Text>(true);
  // Each timer needs a partner under FeelRoot, named like the timer with 红字 added.
  const Ref<engine::EffectPlayer> warning =
      gameUI->FeelRoot->NeedChild(name + "红字")->Need<engine::EffectPlayer>();
  const float warnFrom = NewConfig::CommonValue("item_countdown_red");

  ShowIcon(*timer->NeedInChildren("icon")->Need<engine::Image>(), kind);
  // The timer is reused, so the red of an earlier run has to go.
  text->SetColour({});
  timer->SetActive(true);
  slide->Play("侧边按钮出现");
  bool warned = false;
  while (remaining > 0) {
    remaining -= Time::FrameSeconds();
    text->SetText(Tools::ConvertTime(RoundToInt(remaining)));
    // `warned` makes the effect start once and not in each remaining frame. If the whole time is
    // no longer than warnFrom, it starts in the first frame.
    if (!warned && remaining <= warnFrom) {
      warned = true;
      text->SetColour(kRunningOut);
      warning->Play();
    }
    co_await NextFrame();
  }
  warning->Stop();
  slide->Play("侧边按钮消失");
  // Switching the timer off at once would cut off its slide out.
  co_await Seconds(kSlideSeconds);
  co_await NextFrame();
  timer->SetActive(false);
}

void PropBuffManager::RenewSideButton(EItemsType kind) {
  const int index = gameUI->GetSideIndex(IdOf(kind));
  // Not each prop has a side button; the gold bag, for one, never gets one from FillSideButtons.
  if (index == -1) return;
  const Ref<SideButtonItem> button = gameUI->SideButtonItems.at(index);
  if (GameData::CurrLevelNo() > 1) button->FreeOnce = true;
  button->UIShowOrHide(false);
  button->Init_SingleItem(IdOf(kind), index);
}

void PropBuffManager::TimeEnd(EItemsType kind, bool fromSide) {
  // Must come first, or the numbers would be worked out with the boost still on.
  propsBoolDic[kind] = false;
  UpdatePlayerNumbers();
  if (kind == 工具车) cart->UsingRole(false);
  PlayerPropertiesWriter::UpdatePlayerAppearance();
}

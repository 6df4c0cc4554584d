/*
 * Runs the two pages of the tools window: the list, and the page that upgrades one tool. Levels
 * and diamonds live in the saved game and prices in the config tables, and the Refresh methods
 * redraw the pages from these. RefreshToolsView finds the first tool still at level 0, which is
 * the one that OnClickUnlock buys, while a tap on an open cell stores the tool that the upgrade
 * page works on. Both purchases go through Buy, and the callers then refresh what they show.
 */
#include "world_map/view_tools_ui.h"

#include "engine/assets/describe.h"
#include "engine/graphics/texture.h"
#include "engine/interface/image.h"
#include "engine/interface/text.h"
#include "engine/particles/effect_player.h"
#include "engine/routines/tween.h"
#include "framework/const_strings.h"
#include "framework/tessel/format.h"
#include "framework/tessel/res.h"
#include "framework/vela/object_pool.h"
#include "framework/vela/tools.h"
#include "state/feed_back_manager.h"
#include "state/global_data.h"
#include "state/save/game_data.h"
#include "state/tables/conf_data.h"
#include "state/tables/new_config.h"
#include "views/currency_tools.h"
#include "views/view_gold_and_diamond_ui.h"
#include "world_map/view_world_ui.h"
#include "world_map/world_scene_manager.h"

using engine::Text;

namespace {

constexpr char kEffectPool[] = "Particle_Tools_Levelup";
constexpr float kEffectSeconds = 1;

using Tool = 工具表_Entity;

Ref<View_WorldUI> WorldUI() { return WorldSceneManager::Instance()->worldUI; }
const Tool& ToolById(int id) { return NewConfig::data_Tools().Tools.At(id); }
EToolsType KindOf(const Tool& tool) { return static_cast<EToolsType>(tool.id); }
int LevelOf(const Tool& tool) { return GameData::GetToolLevelById(KindOf(tool)); }

std::vector<const Tool*> ToolsInOrder() {
  std::vector<const Tool*> tools;
  for (const Tool& tool : NewConfig::data_Tools().Tools) tools.push_back(&tool);
  // Priority decides and the id breaks ties: priority 1 with id 7 comes before priority 2 with id
  // 3. The pointers lead into the config table and own nothing.
  std::ranges::sort(tools, {}, [](const Tool* tool) { return std::pair(tool->priority, tool->id); });
  return tools;
}

std::shared_ptr<engine::Sprite> IconOf(const Tool& tool) {
  const bool hasOneLook = tool.icon == "Diamond_Pouch" || tool.icon == "Piggy_Bank";
  // Two tools keep look 0 at every level. For the others the look follows the rank, so rank 2
  // gives a file name ending in "_3.png".
  const int look = hasOneLook ? 0 : ConfData::GetRankByIdAndLevel(KindOf(tool)) + 1;
  return Res::Need<engine::Sprite>(
      FormatText("{0}{1}_{2}.png", GlobalData::RoleToolsIconPath, tool.icon, look));
}

// Empty at the highest level.
std::optional<int> NextLevelPrice(const Tool& tool) {
  const TableRows<工具升级花费表_Entity>& costs = NewConfig::data_Tools_Cost().Tools_Cost;
  // The row for the next level sets the price. With 10 rows, level 3 uses row 4, and level 10 has
  // no row left. A row cost of 5 and a cost_lvup of 20 make 100.
  if (LevelOf(tool) >= costs.size()) return {};
  return costs.At(LevelOf(tool) + 1).cost * tool.cost_lvup;
}

// Shows the price on one of the two buttons. Without a price it hides both.
void ShowPrice(Ref<SceneObject> light, Ref<SceneObject> grey, std::optional<int> price, bool canBuy = true) {
  // A caller can pass false to get the grey button even though the diamonds would do.
  canBuy = canBuy && price && GameData::DiamondEnough(*price);
  light->SetActive(canBuy);
  grey->SetActive(price && !canBuy);
  if (!price) return;
  (canBuy ? light : grey)->NeedInChildren("price")->Need<Text>()->SetText(Concat(*price));
}

}  // namespace

void View_ToolsUI::Describe(Type<View_ToolsUI>& type) {
  using View = View_ToolsUI;
  type.Fields<&View::txt_purse, &View::toolsUnlockWindow, &View::btn_unlock_light, &View::btn_unlock_gray,
              &View::toolsRootNode, &View::whiteMask, &View::toolsLevelUpWindow, &View::txt_tool_name,
              &View::txt_tool_level, &View::img_tool_icon, &View::txt_tool_desc, &View::txt_tool_desc_simple,
              &View::txt_tool_current_value, &View::txt_tool_up_next_value, &View::btn_level_up_light,
              &View::btn_level_up_gray, &View::btn_level_up_max, &View::objAttributes, &View::fx_levelup2>();
  type.Calls<&View::OnCloseToolsWindow, &View::OnCloseToolsUpWindow>();
}
DESCRIBED(View_ToolsUI);

const Tool* View_ToolsUI::FirstLockedTool() {
  for (const Tool* tool : ToolsInOrder()) {
    // Unlocking is simply the step from level 0 to 1, so no separate flag is kept.
    if (LevelOf(*tool) <= 0) return tool;
  }
  return nullptr;
}

void View_ToolsUI::OnStart() {
  // Needed before OnShowToolsWindow, whose refresh writes to this text.
  txt_diamond = View_GoldAndDiamondUI::Instance()->diamond;
  Tools::AddButtonEvent(btn_unlock_light, [this] { OnClickUnlock(); });
  Tools::AddButtonEvent(btn_level_up_light, [this] { OnClickLevelUp(); });
  toolsLevelUpWindow->SetActive(false);
  OnShowToolsWindow();
  // The refresh just above has set the index. Above 0 the first cell is already unlocked, so the
  // guide can point there.
  if (m_unlock_toolIndex <= 0) {
    WorldUI()->ShowGuide(btn_unlock_light->Position());
  } else {
    GuideToFirstCell();
  }
}

void View_ToolsUI::GuideToFirstCell() { WorldUI()->ShowGuide(toolsRootNode->NeedChild(0)->Position()); }

void View_ToolsUI::ShowDiamonds() {
  for (const Ref<Text>& text : {txt_diamond, txt_purse})
    text->SetText(Format::numToKMB(GameData::CurrDiamond()));
}

bool View_ToolsUI::Buy(int toolId, int price) {
  // A refused payment leaves the level and the texts as they are.
  if (!GameData::DiamondConsume(price)) return false;
  GameData::AddToolLevelById(static_cast<EToolsType>(toolId), 1);
  CurrencyTools::Init();
  ShowDiamonds();
  FeedBackManager::Instance()->OneShot_PlaySoundAndVibrate(
      NewConfig::data_GamePlayAudios().皮肤兑换_获得皮肤);
  return true;
}

// The list

void View_ToolsUI::OnShowToolsWindow() {
  toolsUnlockWindow->SetActive(true);
  RefreshToolsView();
}

void View_ToolsUI::OnCloseToolsWindow() {
  toolsUnlockWindow->SetActive(false);
  // View_WorldUI::OnShowToolsUI ignores clicks as long as this flag is set, so the window could
  // not be opened again without this.
  WorldUI()->isShowToolsUI = false;
  FeedBackManager::Instance()->ClickBtn();
  ObjectPool<>::ClearOneObjectPool(kEffectPool);
}

void View_ToolsUI::RefreshToolsView() {
  ShowDiamonds();
  const std::vector<const Tool*> tools = ToolsInOrder();
  const Tool* next = FirstLockedTool();
  // Set before the cells are drawn, because ShowCell compares each locked tool with it to mark the
  // next one.
  m_unlock_toolId = next ? next->id : -1;
  while (toolsRootNode->ChildCount() < std::ssize(tools)) Copy(toolsRootNode->NeedChild(0), toolsRootNode);
  for (int i = 0; i < toolsRootNode->ChildCount(); ++i) {
    SceneObject* cell = toolsRootNode->NeedChild(i);
    // The loop above has added copies of the first cell where there were too few. Surplus cells
    // are hidden here.
    cell->SetActive(i < std::ssize(tools));
    if (i >= std::ssize(tools)) continue;
    ShowCell(cell, *tools[i]);
    if (tools[i] == next) m_unlock_toolIndex = i;
  }
  // When no tool is locked, the missing price hides both buttons.
  ShowPrice(btn_unlock_light, btn_unlock_gray, next ? std::optional(next->cost) : std::nullopt);
  if (ConfData::GetToolValueByIdLimitOne(EToolsType::小猪扑满) > 0) whiteMask->SetActive(false);
}

void View_ToolsUI::ShowCell(SceneObject* cell, const Tool& tool) {
  // The children are found by position, so their order in the cell matters.
  SceneObject *level = cell->NeedChild(0), *icon = cell->NeedChild(1), *lock = cell->NeedChild(2);
  const bool isOpen = LevelOf(tool) > 0;
  level->SetActive(isOpen);
  icon->SetActive(isOpen);
  lock->SetActive(!isOpen);
  // Each refresh draws the same cells again. A cell that is still locked stays without a handler.
  Tools::RemoveAllButtonEvent(cell);
  if (!isOpen) {
    lock->NeedChild("name")->Need<Text>()->SetText(tool.name);
    lock->NeedChild("next")->SetActive(tool.id == m_unlock_toolId);
    return;
  }
  level->Need<Text>()->SetText(Concat("Level ", LevelOf(tool)));
  icon->Need<engine::Image>()->SetSprite(IconOf(tool));
  // Keeps the id and not the tool, since the upgrade page looks the tool up again by id.
  Tools::AddButtonEvent(cell, [this, id = tool.id] {
    m_levelup_toolId = id;
    OnShowToolsUpWindow();
  });
}

void View_ToolsUI::OnClickUnlock() {
  if (m_unlock_toolId == -1 || !canClick) return;
  const Tool& tool = ToolById(m_unlock_toolId);
  // Grey from the click on. After a purchase, the refresh that follows the effect sets the buttons
  // anew, and after a failed one the button stays grey.
  ShowPrice(btn_unlock_light, btn_unlock_gray, tool.cost, false);
  if (!Buy(tool.id, tool.cost)) return Log("解锁所需钻石不足");

  Log("解锁成功 : ", tool.id);
  // Until the delayed refresh, m_unlock_toolId still names the tool just bought. Another purchase
  // in that time would raise it to level 2 for the unlock price instead of unlocking the next
  // tool.
  canClick = false;
  toolsRootNode->NeedChild(m_unlock_toolIndex)->NeedInChildren<engine::EffectPlayer>(true)->Play();
  Delay(this, kEffectSeconds, [this] {
    GuideToFirstCell();
    RefreshToolsView();
    canClick = true;
  });
  if (!GameData::needToolsRedDot()) return;
  // ShowToolsRedDot sets the flag again at once if the diamonds left are enough for the next tool.
  GameData::ModifySavedValue(ConstStrings::needToolsRedDot, false);
  WorldUI()->ShowToolsRedDot();
}

// One tool

void View_ToolsUI::OnShowToolsUpWindow() {
  GameData::SetCanGuideWorldTools();
  toolsLevelUpWindow->SetActive(true);
  RefreshToolsUpView();
  FeedBackManager::Instance()->ClickBtn();
  WorldUI()->ShowGuide(btn_level_up_light->Position());
}

void View_ToolsUI::OnCloseToolsUpWindow() {
  FeedBackManager::Instance()->ClickBtn();
  toolsLevelUpWindow->SetActive(false);
  GuideToFirstCell();
}

void View_ToolsUI::RefreshToolsUpView() {
  ShowDiamonds();
  const Tool& tool = ToolById(m_levelup_toolId);
  const int level = LevelOf(tool);
  txt_tool_name->SetText(tool.name);
  txt_tool_level->SetText(Concat("Level ", level));
  img_tool_icon->SetSprite(IconOf(tool));

  const std::string now = Concat(ConfData::GetToolValueById(KindOf(tool), level), "%");
  txt_tool_current_value->SetText(now);
  txt_tool_up_next_value->SetText(Concat(ConfData::GetToolValueById(KindOf(tool), level + 1), "%"));
  // The percent sign belongs to the pattern because the inserted value brings its own. Only the
  // first match is replaced, so "{0}% more" at 15 reads "15% more" with the number coloured, and a
  // text without the pattern stays unchanged.
  constexpr std::string_view kValue = "{0}%";
  std::string description = tool.des1;
  if (const size_t at = description.find(kValue); at != std::string::npos)
    description.replace(at, kValue.size(), Concat("<color=#09C800>", now, "</color>"));
  txt_tool_desc->SetText(description);
  txt_tool_desc_simple->SetText(tool.des2);

  const std::optional<int> price = NextLevelPrice(tool);
  ShowPrice(btn_level_up_light, btn_level_up_gray, price);
  objAttributes->SetActive(price.has_value());
  // At the highest level this takes the place of the two price buttons, which ShowPrice has
  // hidden.
  btn_level_up_max->SetActive(!price);
}

void View_ToolsUI::OnClickLevelUp() {
  // Worked out anew from the saved level, so a click after the last upgrade does nothing.
  const std::optional<int> price = NextLevelPrice(ToolById(m_levelup_toolId));
  if (!price) return;
  if (!Buy(m_levelup_toolId, *price)) return Log("升级所需钻石不足");
  Log("升级成功");
  RefreshToolsUpView();
  // The list changes too: the cell shows the new level and icon, and the unlock button depends on
  // the diamonds left.
  RefreshToolsView();
  PlayLevelUpEffect();
}

void View_ToolsUI::PlayLevelUpEffect() {
  // Upgrades in quick succession can overlap, so each takes an idle effect from the pool or, if
  // there is none, a new copy of fx_levelup2.
  SceneObject* effect = ObjectPool<>::GetObject(kEffectPool);
  if (!effect) effect = Copy(fx_levelup2, fx_levelup2->Parent());
  effect->SetActive(true);
  // The effect returns to the pool only when its second is over, so one that is still playing is
  // not handed out again.
  engine::Tween::Timer(effect, kEffectSeconds).OnComplete([effect] {
    effect->SetActive(false);
    ObjectPool<>::PushObject(kEffectPool, effect);
  });
}

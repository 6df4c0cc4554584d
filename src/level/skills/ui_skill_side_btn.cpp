/*
 * Draws the skill buttons at the side of the HUD and the label over the player's head.
 * UI_SkillSidePool lends out a button, Init ties it to one skill, and ChangeStatus then draws its
 * state and price. While time runs, RefreshTime sets how much of the ring is filled. A tap goes on
 * to SkillBuffManager, but only in the Wait state. The button never changes its own state: it
 * keeps the last one until the next ChangeStatus.
 */
#include "level/skills/ui_skill_side_btn.h"

#include "bridges/msg_staff_to_greenhold.h"
#include "engine/animation/animator.h"
#include "engine/assets/describe.h"
#include "engine/graphics/texture.h"
#include "engine/interface/button.h"
#include "engine/interface/image.h"
#include "engine/interface/layout.h"
#include "engine/interface/text.h"
#include "framework/tessel/alive_duration.h"
#include "framework/tessel/res.h"
#include "framework/vela/tools.h"
#include "level/play_manager.h"
#include "level/roles/src_player_control.h"
#include "level/skills/skill_buff_manager.h"
#include "state/global_data.h"
#include "state/tables/new_config.h"

using enum ESkillItemLiveState;

namespace {
constexpr float kPopupSeconds = 3;
constexpr float kStillRingAlpha = 0.2f;  // a bright ring would look like a running timer
}  // namespace

void UI_SkillSideBtn::Describe(Type<UI_SkillSideBtn>& type) {
  type.Fields<&UI_SkillSideBtn::ui_Has, &UI_SkillSideBtn::ui_None, &UI_SkillSideBtn::skillIcon,
              &UI_SkillSideBtn::skillCdMask, &UI_SkillSideBtn::dotMask, &UI_SkillSideBtn::ani,
              &UI_SkillSideBtn::obj_skillCount, &UI_SkillSideBtn::obj_coins, &UI_SkillSideBtn::obj_video,
              &UI_SkillSideBtn::txt_skillCount, &UI_SkillSideBtn::txt_coinsCount>();
}
DESCRIBED(UI_SkillSideBtn);

void UI_SkillSideBtn::Init(ESkillBuffType skillType, int ID, uint64_t costCoins) {
  _skillType = skillType;
  _costCoins = costCoins;
  skillCdMask->SetFill(1);
  const std::string& name = NewConfig::data_Items().Items.At(ID).name;
  skillIcon->SetSprite(Res::getRes<engine::Sprite>(Concat(GlobalData::SkillBuffIconPath, name, ".png")));
  txt_coinsCount->SetText(Concat(costCoins));
  // A button can be pushed back and lent again, so Init may run twice on it. Without this, one tap
  // would then call Using twice.
  Tools::RemoveAllButtonEvent(ui_Has);
  Tools::AddButtonEvent(ui_Has, [this] { Using(); });
}

void UI_SkillSideBtn::Using() {
  if (_state == Wait) SkillBuffManager::Instance()->Using(_skillType);
}

void UI_SkillSideBtn::ChangeStatus(ESkillItemLiveState state, int count) {
  // Comes before the early return because the count can change while the state stays the same.
  ShowCost(count);
  // Also keeps the trigger animation below from restarting when the same state is reported again.
  if (state == _state) return;
  _state = state;
  if (state == Nothing) {
    HideAll();
  } else if (state != None) {
    // Wait and NoUse look bright, but only Wait accepts taps. None skips both branches and leaves
    // visibility as it was.
    Show(state != Wait && state != NoUse);
  }
  ui_Has->Need<engine::Button>()->SetInteractable(state == Wait);
  skillCdMask->SetColour(skillCdMask->Colour().WithAlpha(state == NotUse ? kStillRingAlpha : 1));
  Tools::PlayTriggerAni(ani, state == Wait ? "unlock" : "idle");
}

// With a count of 2, only the number shows. With 0, the advert icon or the coin price shows, or
// nothing if IsHavingCoins is false.
void UI_SkillSideBtn::ShowCost(int count) {
  const bool isForSale = count < 1 && Msg_StaffToGreenhold::IsHavingCoins();
  const bool byAdvert = SkillBuffItem::NeedsAdvert(_skillType, _costCoins);
  obj_skillCount->SetActive(count >= 1);
  obj_video->SetActive(isForSale && byAdvert);
  obj_coins->SetActive(isForSale && !byAdvert);
  txt_skillCount->SetText(Concat(count));
}

void UI_SkillSideBtn::Show(bool dimmed) {
  ui_Has->SetActive(true);
  ui_None->SetActive(false);
  dotMask->SetActive(dimmed);
  skillCdMask->Object()->SetActive(dimmed);
  if (dimmed) skillCdMask->SetFill(1);
}

void UI_SkillSideBtn::HideAll() {
  ui_Has->SetActive(false);
  ui_None->SetActive(false);
}

// With 15 of 60 seconds left, a quarter of the ring stays filled.
void UI_SkillSideBtn::RefreshTime(float remain, float total) { skillCdMask->SetFill(remain / total); }

void UI_SkillSidePool::Describe(Type<UI_SkillSidePool>& type) {
  type.Fields<&UI_SkillSidePool::sideButtonList>();
}
DESCRIBED(UI_SkillSidePool);

void UI_SkillSidePool::OnWake() {
  SingletonBehaviour::OnWake();
  HideAll();
}

// The button leaves the list, so HideAll no longer reaches it. Its object is still inactive, and
// activating it is up to the caller.
UI_SkillSideBtn* UI_SkillSidePool::PopSideButton() {
  if (sideButtonList.empty()) throw std::runtime_error("the skill panel's sideButtonList has too few");
  UI_SkillSideBtn* first = sideButtonList.front();
  sideButtonList.erase(sideButtonList.begin());
  return first;
}

void UI_SkillSidePool::PushSideButton(UI_SkillSideBtn* button) {
  button->Object()->SetActive(false);
  sideButtonList.push_back(button);
}

void UI_SkillSidePool::HideAll() {
  for (const Ref<UI_SkillSideBtn>& button : sideButtonList) button->Object()->SetActive(false);
}

void View_PopupUI::Describe(Type<View_PopupUI>& type) {
  type.Fields<&View_PopupUI::Tran_roleHeadSkillUpPopup>();
}
DESCRIBED(View_PopupUI);

View_PopupUI* View_PopupUI::ShowSkillBuffPopup(ESkillBuffType kind) {
  Tran_roleHeadSkillUpPopup->Need<engine::WorldPin>()->target = PlayManager::instance->player->Object();
  // Child 0 belongs to 快速补给, so a kind whose value is 2 higher takes child 2. A kind without a
  // child shows no label.
  const int index = static_cast<int>(kind) - static_cast<int>(ESkillBuffType::快速补给);
  if (SceneObject* label = Tran_roleHeadSkillUpPopup->Child(index)) {
    label->SetActive(true);
    label->Need<engine::Animator>()->SetEnabled(true);
  }
  Add<AliveDuration>()->setDuration(kPopupSeconds);
  return this;
}

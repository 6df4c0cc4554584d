/*
 * Offers the 属性提升 boost in a popup with a collect and a close button. Collecting goes through
 * SkillBuffManager, which gets a callback that makes the boost endless and hides the popup;
 * closing only hides it.
 */
#include "level/skills/view_skill_buff_popup.h"

#include "engine/assets/describe.h"
#include "engine/interface/text.h"
#include "framework/vela/tools.h"
#include "level/skills/skill_buff_manager.h"
#include "sdk/analytics.h"
#include "state/feed_back_manager.h"

void View_SkillBuffPopup::OnWake() {
  txt_num->Object()->SetActive(false);
  txt_desc->SetText("本局内永久提升速度和负重");
  SkillAnimationObj->SetActive(true);
  Tools::AddButtonEvent(btn_collect, [this] { Take(); });
  Tools::AddButtonEvent(btn_close, [this] {
    FeedBackManager::Instance()->ClickBtn();
    Object()->SetActive(false);
  });
}

void View_SkillBuffPopup::Take() {
  FeedBackManager::Instance()->ClickBtn();
  // The popup stays open until the manager calls this. It may be destroyed by then, hence the Ref
  // and the check; the boost is extended either way.
  const auto taken = [self = Ref(this)] {
    SkillBuffManager::Instance()->Item(ESkillBuffType::属性提升)->InitRemainTime(INFINITY);  // all day
    Analytics::LogEvent("开局增幅弹窗");
    if (self) self->Object()->SetActive(false);
  };
  SkillBuffManager::Instance()->Using(ESkillBuffType::属性提升, taken, /*isPopup=*/true);
}

void View_SkillBuffPopup::Describe(Type<View_SkillBuffPopup>& type) {
  type.Fields<&View_SkillBuffPopup::SkillAnimationObj, &View_SkillBuffPopup::txt_num,
              &View_SkillBuffPopup::txt_desc, &View_SkillBuffPopup::btn_collect,
              &View_SkillBuffPopup::btn_close>();
}
DESCRIBED(View_SkillBuffPopup);

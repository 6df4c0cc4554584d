/*
 * Works out the gold earned while the player was away and books it as soon as the panel opens. The
 * player then takes it as it is or watches an advert for more, and both ways end in ShowGoldFx,
 * which acts once per opening. It flies the gold to the counter and, when that lands, closes the
 * panel through the world interface. The advert's extra is booked apart from the base amount, in
 * the callback given to the payment.
 */
#include "world_map/view_off_line_ui.h"

#include "engine/assets/describe.h"
#include "engine/assets/numbers.h"
#include "engine/interface/rectangle.h"
#include "engine/interface/text.h"
#include "framework/tessel/format.h"
#include "framework/tessel/ui.h"
#include "framework/vela/tools.h"
#include "state/ad_manager.h"
#include "state/feed_back_manager.h"
#include "state/save/game_data.h"
#include "state/tables/conf_data.h"
#include "state/tables/new_config.h"
#include "views/currency_tools.h"
#include "views/gold_effect.h"
#include "views/goods.h"
#include "views/payment.h"
#include "views/view_gold_and_diamond_ui.h"
#include "world_map/view_world_ui.h"

namespace {

constexpr char kAdvertLabel[] = "离线收益";
constexpr float kAdvertRate = 2;  // factor for the earnings; the tool "piggy bank" increases it

}  // namespace

void View_OffLineUI::Describe(Type<View_OffLineUI>& type) {
  type.Fields<&View_OffLineUI::CurrGold, &View_OffLineUI::CloseView2_Btn, &View_OffLineUI::Ad_Btn,
              &View_OffLineUI::AdLoad_Obj, &View_OffLineUI::Price, &View_OffLineUI::AdPrice>();
}
DESCRIBED(View_OffLineUI);

void View_OffLineUI::OnEnable() {
  isTaken_ = false;
  UseCommonPanel();
  CloseView2_Btn->SetActive(false);
  Ad_Btn->SetActive(true);
  AdLoadCbk(AdManager::IsRewardReady);
  AdManager::AdLoadHandler->Add(this, [this](bool hasAd) { AdLoadCbk(hasAd); });

  // Sets gold and adRate, which the texts and the booking below need.
  CountEarnings();
  Price->SetText(Format::numToKMB(gold));
  AdPrice->SetText(Format::numToKMB(gold + ExtraAt(adRate)));
  Diamond_Text->SetText(Format::numToKMB(GameData::CurrDiamond()));
  // Read before GoldIncrease, because the counter's animation starts from the old amount.
  currGold = GameData::CurrGold();
  Gold_Text->SetText(Format::numToKMB(currGold));

  CurrGoldRt = CurrGold->Need<engine::Rectangle>();
  AdButtonRt = Ad_Btn->Need<engine::Rectangle>();
  PriceViewRt = CloseView2_Btn->Need<engine::Rectangle>();
  worldUI = NeedInParents<View_WorldUI>();
  AddButtonEvent();
  showNoThanks = StartRoutine(IE_ShowNoThanks());

  GameData::GoldIncrease(gold);
  GameData::SavePlayTimeStamp();  // saved together with the gold, so that these hours are never paid twice
}

void View_OffLineUI::OnDisable() {
  // Also ends the wait for the close button, so that it can't appear in a later opening ahead of
  // time.
  StopAllRoutines();
  AdManager::AdLoadHandler->Remove(this);
}

void View_OffLineUI::OnPause(bool paused) {
  // Without the check of isTaken_, a pause while the gold is flying would bring the removed
  // buttons back to life.
  if (!paused && IsActive() && !isTaken_) AddButtonEvent();
}

void View_OffLineUI::UseCommonPanel() {
  Gold_Text = View_GoldAndDiamondUI::Instance()->gold;
  Diamond_Text = View_GoldAndDiamondUI::Instance()->diamond;
}

void View_OffLineUI::CountEarnings() {
  const float most = NewConfig::CommonValue("offline_max");
  const std::string& drop = NewConfig::data_Level().Level.At(GameData::CurrLevelNo()).drop;
  secondTime = std::min(static_cast<float>(GameData::PlayTimeStampSub()), most);
  adRate = kAdvertRate + ConfData::GetToolValueByIdLimitOne(EToolsType::小猪扑满);
  // Pay grows linearly with the time, up to the cap. With a cap of 7200, 3600 seconds away, an
  // "offline_earning" of 0.5 and a drop of 1000, ToCount gets 0.5 * 0.5 * 1000 = 250. A drop that
  // is not a number pays 0.
  gold = CurrencyTools::ToCount(secondTime / most * NewConfig::CommonValue("offline_earning") *
                                static_cast<float>(engine::ParseNumber<uint64_t>(drop).value_or(0)));
}

uint64_t View_OffLineUI::ExtraAt(float rate) const {
  // The base amount is booked already, so only the part above a factor of 1 counts: 300 gold at
  // 2.5 gives 450 extra, and at 1 gives 0.
  return CurrencyTools::ToCount((rate - 1) * static_cast<float>(gold));
}

void View_OffLineUI::AddButtonEvent() {
  // This runs again after a pause, so the old handlers go before new ones are added.
  for (SceneObject* button : {CloseView2_Btn, Ad_Btn}) Tools::RemoveAllButtonEvent(button);
  Tools::AddButtonEvent(CloseView2_Btn, [this] { ShowGoldFx(PriceViewRt, 1); });
  Tools::AddButtonEvent(Ad_Btn, [this] { WatchAdvert(); });
}

void View_OffLineUI::RemoveButton() {
  for (SceneObject* button : {CloseView2_Btn, Ad_Btn}) Tools::RemoveButton(button);
}

Routine View_OffLineUI::IE_ShowNoThanks() {
  co_await Seconds(NewConfig::CommonValue("nothanks_time"));
  CloseView2_Btn->SetActive(true);
}

void View_OffLineUI::WatchAdvert() {
  showNoThanks.Stop();
  FeedBackManager::Instance()->ClickBtn();
  CloseView2_Btn->SetActive(true);  // lets the player close the panel if no advert appears
  // ExtraAt returns 64 bits but the amount travels on as an int, so it is capped at 2147483647
  // before the cast.
  const int extra = static_cast<int>(std::min<uint64_t>(ExtraAt(adRate), INT32_MAX));
  // The amount is copied into the callback, so the reward can be given even if the panel is gone
  // by then.
  const auto give = [self = Ref(this), extra] {
    const bool isShown = self && self->Object()->IsActive();  // if so, this panel animates the gold itself
    if (isShown) {
      GameData::GoldIncrease(extra);
    } else {
      GiveGoods(static_cast<int>(ECurrencyType::Gold), extra);
    }
  };
  // Any other outcome leaves the panel open with its buttons in place.
  Payment::ByAdvert(kAdvertLabel, give, [self = Ref(this)](const Payment& payment) {
    if (self && payment.outcome == Payment::Outcome::Paid) self->ShowGoldFx(self->AdButtonRt, self->adRate);
  });
}

void View_OffLineUI::ShowGoldFx(const engine::Rectangle* buttonPos, float rate) {
  // The first caller wins. An advert that ends after the close button was used starts no second
  // animation.
  if (std::exchange(isTaken_, true)) return;
  RemoveButton();
  PlayAudioAndViberation();
  const uint64_t extra = ExtraAt(rate);
  Price->SetText(Format::numToKMB(gold + extra));
  const auto landed = [self = Ref(this)] {
    CurrencyTools::Init();
    if (!self) return;
    self->worldUI->UpdateGold(GameData::CurrGold());
    self->worldUI->ShowOffLineUI(false);
  };
  SceneObject* canvas = UI::container();
  // The counter runs up to the new total: 1000 before, 300 earned and 300 extra take it from 1000
  // to 1600.
  GoldEffect::Create(canvas, canvas->ToLocal(buttonPos->Object()->Position()), CurrGold, landed)
      ->setTxtGoldCom(Gold_Text, static_cast<float>(currGold), static_cast<float>(currGold + gold + extra));
}

void View_OffLineUI::PlayAudioAndViberation() {
  FeedBackManager::Instance()->OneShot_PlaySoundAndVibrate(NewConfig::data_GamePlayAudios().钞票增加);
}

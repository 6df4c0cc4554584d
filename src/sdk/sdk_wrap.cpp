/*
 * Keeps the level and advert state of the SDK's connection point and writes its events to the log.
 * Init marks it ready, which the two trigger-point functions require. AdCbk makes sure that
 * repeated results reach the game once.
 */
#include "sdk/sdk_wrap.h"

#include "engine/host/device.h"
#include "state/global_data.h"

namespace {

struct State {
  bool _ready = false;
  int _iLv = 0;
  std::string _sLv;
  std::shared_ptr<SdkWrap::AdCbk> _cbkReward;
  bool _flagReward = false;
};

PerRun<State> state;

}  // namespace

void SdkWrap::AdCbk::CallOnFail() {
  // The flag is set before the handler runs, so a handler that calls back in here does nothing.
  // CallOnClose shares the flag: after a failure, a close is ignored.
  if (std::exchange(_rsp, true)) return;
  onFail();
}

void SdkWrap::AdCbk::CallOnClose() {
  if (std::exchange(_rsp, true)) return;
  onClose();
}

void SdkWrap::AdCbk::CallOnReward() {
  // Has its own flag, so a reward and a close can both be delivered, in either order.
  if (std::exchange(_reward, true)) return;
  onReward();
}

void SdkWrap::Init(const std::function<void()>& cbk) {
  if (!state->_ready) Log("on_sdk_ready");
  state->_ready = true;
  // Runs on every call, while the log line above appears only on the first.
  if (cbk) cbk();
}

void SdkWrap::OnLevelStart(int lv, std::string name) {
  state->_iLv = lv;
  state->_sLv = std::move(name);
  Log("on_lv_start>> ", lv);
}

void SdkWrap::OnLevelFinish() { Log("on_lv_finish>> ", state->_iLv); }
void SdkWrap::OnLevelFailed() { Log("on_lv_failed>> ", state->_iLv); }
void SdkWrap::OnLevelSkiped() { Log("on_lv_skiped>> ", state->_iLv); }

void SdkWrap::OnRVMissedAfterLeverCompleted() {
  if (state->_ready) Log("trigger_point>> reward declined");
}

void SdkWrap::NotifyUiTriggerPoint() {
  if (!state->_ready || *_isTriggerActive != 1) return;
  Log("trigger_point>> interface");
  IsInterstitialAdsTrigged = true;
}

bool SdkWrap::IsNetworkReachable() { return engine::Device::IsNetworkReachable(); }

void SdkWrap::PlayRewardEasy(const std::function<void(bool)>& cbk, std::string_view RV_Name) {
  // The flag only adds a log line; the callback gets true either way.
  if (GlobalData::isSkipAD) Log("GlobalData.isSkipAD");
  if (cbk) cbk(true);
}

void SdkWrap::ShowRewardedVideo(std::shared_ptr<AdCbk> cbk, std::string_view RV_Name) {
  Log("SdkWrap._flagReward : ", state->_flagReward);
  // Offline, the callback fails at once and isn't stored.
  if (!IsNetworkReachable()) {
    if (cbk) cbk->CallOnFail();
    return;
  }
  state->_cbkReward = std::move(cbk);
  state->_flagReward = true;
}

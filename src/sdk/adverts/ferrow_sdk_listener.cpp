/*
 * Passes messages between the game and the host application. Outgoing calls turn an enum value
 * into the name of a host method. Incoming messages are text: advert events are split into type
 * and state, and those of rewarded videos go on to two static handlers, while JSON with custom
 * events fills a table for lookups by id. All requests share one stored callback, so a new request
 * replaces it.
 */
#include "sdk/adverts/ferrow_sdk_listener.h"

#include "engine/assets/describe.h"
#include "engine/scene/scenes.h"
#include "sdk/adverts/ferrow_admanager.h"
#include "sdk/extensions.h"

namespace {

using ADStateCode = FerrowSDKListener::ADStateCode;

PerRun<Ref<FerrowSDKListener>> instance;

void Say(const auto& method, const auto&... pieces) { Log("[Ferrow] ", method, ":", pieces...); }

template <class Enum>
std::optional<Enum> ReadPart(std::string_view part) {
  const std::optional<Enum> value = engine::ParseEnum<Enum>(part);
  if (!value) Error(part, "Cannot convert to enum");
  return value;
}

// Works on a copy, because the handlers may store a callback for the next advert while they run.
// After onAdDismissed the stored one is cleared before they do, so that the new one isn't wiped
// out. A video that is earned and then closed gives the callback true, then false.
void TellRewardedEvent(ADStateCode state) {
  // The callback runs last, because it may request the next advert.
  const std::function<void(bool)> callBack = *FerrowSDKListener::RewardOnAdRewardAction;
  if (state == ADStateCode::onAdDismissed) FerrowSDKListener::RewardOnAdRewardAction = nullptr;
  if (*FerrowSDKListener::onRewardedVideoEvent) (*FerrowSDKListener::onRewardedVideoEvent)(state);
  if (state == ADStateCode::onAdReward) Say("OnVideoEvent", "完播");
  if (!callBack) return;
  callBack(state == ADStateCode::onAdReward);
  if (state == ADStateCode::onAdFailed) callBack(false);
}

}  // namespace

// Finds the object by the name that OnWake gives it. A failed search isn't remembered, so the next
// call searches again.
FerrowSDKListener* FerrowSDKListener::Instance() {
  if (*instance) return *instance;
  if (const SceneObject* object = engine::FindAnywhere(kObjectName))
    *instance = object->Get<FerrowSDKListener>();
  if (!*instance) Error("Can not found:", kObjectName);
  return *instance;
}

void FerrowSDKListener::ShowRewardVideoAd(std::function<void(bool)> callBack) {
  CallAndroidMethod(AndroidMethod::ShowRewardVideoAd);
  RewardOnAdRewardAction = std::move(callBack);
}

void FerrowSDKListener::CallAndroidMethod(AndroidMethod androidMethod, std::optional<int> integer) {
  Say(androidMethod, "called", integer ? Concat(":", *integer) : "");
  FerrowCallAndroid::CallStatic(EnumName(androidMethod), integer);
}

// Leaves customEvent as it was when it returns false: the host hasn't answered yet, or the table
// lacks the id. AD_0 is looked up as the text "AD_0".
bool FerrowSDKListener::GetCustomDataWithEventID(CustomEventID customEventID,
                                                 CustomEvent& customEvent) const {
  constexpr std::string_view kMethod = "GetCustomDataWithEventID";
  if (!customDataInited_) {
    Say(kMethod, "还未完成初始化");
    return false;
  }
  const auto found = eventId_eventData_.find(EnumName(customEventID));
  if (found == eventId_eventData_.end()) {
    Say(kMethod, "拉取失败或输入id不存在：", customEventID);
    return false;
  }
  customEvent = found->second;
  Say(kMethod, "返回事件:", customEvent.ToString());
  return true;
}

// In "Reward-onAdReward" the hyphen is at 6, which gives "Reward" and "onAdReward"; a second
// hyphen would end the state there. After an unknown type the state isn't read, so one error is
// logged, not two.
void FerrowSDKListener::OnVideoEvent(std::string_view param) {
  Say("OnVideoEvent", param);
  const size_t hyphen = param.find('-');
  if (hyphen == param.npos) return Error("Data Error");
  const std::string_view rest = param.substr(hyphen + 1);
  const auto type = ReadPart<FerrowAdmanager::VideoType>(param.substr(0, hyphen));
  const auto state = type ? ReadPart<ADStateCode>(rest.substr(0, rest.find('-'))) : std::nullopt;
  if (!state) return;

  const bool isRewarded = type == FerrowAdmanager::VideoType::Reward;
  const bool isEarned = state == ADStateCode::onAdReward;
  Say("OnVideoEvent", "type:", *type, "  ; videoTypeisTrue: ", isRewarded, " ; adStateCode: ", *state,
      " ; adStateCodeisTrue: ", isEarned, " ； videoTypeisTrue&adStateCodeisTrue：", isRewarded && isEarned);
  if (isRewarded) TellRewardedEvent(*state);
}

void FerrowSDKListener::OnRequestCustomDataSucceed(std::string_view json) {
  constexpr std::string_view kMethod = "OnRequestCustomDataSucceed";
  Say(kMethod, json);
  std::vector<CustomEvent> events;
  try {
    events = JsonExtension::Deserialize<CustomEvents>(json).customEvents;
  } catch (const std::exception& failure) {
    Error(failure.what());
  }
  Say(kMethod, "CustomDataList Count:", events.size());
  for (const CustomEvent& event : events) Say(kMethod, event.ToString());

  // A new reply replaces the whole table, so JSON that can't be read leaves it empty. If an id
  // comes twice, the later event wins.
  eventId_eventData_.clear();
  for (const CustomEvent& event : events) {
    if (!eventId_eventData_.insert_or_assign(event.eventId, event).second) {
      Say(kMethod, "eventId_eventData already has key:", event.eventId, " override this value");
    }
  }
  customDataInited_ = true;
}

// Counts as an answer too: lookups now search the table, which keeps what an earlier reply put
// there.
void FerrowSDKListener::OnRequestCustomDataFailed(std::string_view json) {
  Say("OnRequestCustomDataFailed", json);
  customDataInited_ = true;
}

void FerrowSDKListener::OnWake() {
  Object()->name = kObjectName;
  Object()->KeepAcrossScenes();
  for (const auto& message : Description()->calls)
    engine::Host::Allow(kObjectName, std::string(message.name));
}

std::string FerrowSDKListener::CustomEvent::ToString() const {
  return Concat("eventSwitch:", eventSwitch, "-eventId:", eventId, "-eventValue:", eventValue);
}

void FerrowSDKListener::CustomEvent::Describe(Type<CustomEvent>& type) {
  type.Fields<&CustomEvent::eventSwitch, &CustomEvent::eventId, &CustomEvent::eventValue>();
}

void FerrowSDKListener::CustomEvents::Describe(Type<CustomEvents>& type) {
  type.Fields<&CustomEvents::customEvents>();
}

// OnWake allows the host to call the methods listed here, so a new message handler has to be added
// to them.
void FerrowSDKListener::Describe(Type<FerrowSDKListener>& type) {
  type.Calls<&FerrowSDKListener::OnVideoEvent, &FerrowSDKListener::OnRequestCustomDataSucceed,
             &FerrowSDKListener::OnRequestCustomDataFailed>();
}
DESCRIBED(FerrowSDKListener);

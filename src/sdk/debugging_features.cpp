/*
 * Carries debug switches from one launch to the next through the preferences. ClearData and
 * DebugIaaTracking only write a switch; Run, at the next launch, acts on it and removes it, so
 * each request works once. The tracking switch and its id are copied into per-run variables, which
 * the two getters read for the rest of the run.
 */
#include "sdk/debugging_features.h"

#include "engine/storage/saves.h"
#include "sdk/debugging_ui.h"
#include "sdk/dev_log.h"
#include "sdk/orb.h"
#include "sdk/remote_config.h"
#include "sdk/web/remote_message_queue.h"

namespace Cloudmere {
namespace {

using engine::Saves;

constexpr std::string_view kClearDataKey = "Debug.ClearData";
constexpr std::string_view kIaaTrackingKey = "Debug.IaaTracking";
constexpr std::string_view kKeelIdKey = "Debug.KeelId";

PerRun<bool> isDebuggingIaaTracking;
PerRun<std::string> debuggingKeelId;

}  // namespace

void DebuggingFeatures::ClearData() {
  DevLog::Log("[DebuggingFeatures] ClearData");
  Saves::Preferences().Set(kClearDataKey, 1);
}

void DebuggingFeatures::DebugIaaTracking(const std::string& keelId) {
  DevLog::Log("[DebuggingFeatures] DebugIaaTracking: Restart the game to debug IAA Tracking.");
  Saves::Preferences().Set(kIaaTrackingKey, 1);
  Saves::Preferences().Set(kKeelIdKey, keelId);
}

// The order matters when both switches are set: clearing empties the preferences, so the tracking
// switch and its id have to be read first.
void DebuggingFeatures::Run() {
  RunDebugIaaTracking();
  RunClearData();
}

void DebuggingFeatures::RunDebugIaaTracking() {
  engine::SaveDocument& preferences = Saves::Preferences();
  if (preferences.Get(kIaaTrackingKey, 0) != 1) {
    DevLog::Log("[DebuggingFeatures] RunDebugIaaTracking: not debugging IAA tracking.");
    return;
  }
  isDebuggingIaaTracking = true;
  // Copied before the keys are removed below, since this variable is then the only place that
  // holds the id.
  debuggingKeelId = preferences.Get(kKeelIdKey, "");
  preferences.Remove(kIaaTrackingKey);
  preferences.Remove(kKeelIdKey);
  DevLog::Log(
      "[DebuggingFeatures] RunDebugIaaTracking: debugging IAA tracking with keelId: ", *debuggingKeelId, ".");
}

void DebuggingFeatures::RunClearData() {
  if (Saves::Preferences().Get(kClearDataKey, 0) != 1) {
    DevLog::Log("[DebuggingFeatures] RunClearData: do not clear data.");
    return;
  }
  // This also drops the clear switch itself, which is why it has no Remove of its own.
  Saves::Preferences().Clear();
  MessageTextQueue::ClearStored();
  DevLog::Log("[DebuggingFeatures] RunClearData: data cleared.");
}

void DebuggingFeatures::CreateDebuggingUI() {
  // In a release the first test decides alone, and the remote config isn't consulted.
  if (Orb::Env() == RuntimeEnv::Release || RemoteConfig::Instance()->disableDebuggingFeatures) return;
  DebuggingUI::Enable();
}

bool DebuggingFeatures::IsDebuggingIaaTracking() { return isDebuggingIaaTracking; }
const std::string& DebuggingFeatures::DebuggingKeelId() { return debuggingKeelId; }

}  // namespace Cloudmere

/*
 * Keeps the current MiniGameTool reachable across scenes and checks the stored day of the last
 * gift.
 */
#include "sdk/mini_game_tool.h"

#include "engine/assets/describe.h"
#include "engine/storage/saves.h"
#include "sdk/texts.h"

namespace {
PerRun<Ref<MiniGameTool>> instance;
}

Ref<MiniGameTool> MiniGameTool::Instance() { return *instance; }

void MiniGameTool::CheckDate() {
  const std::string lastGiftDay = engine::Saves::Preferences().Get("HasTodayGotGift", "");
  // Only ever sets the flag; another day leaves it unchanged.
  if (Cloudmere::ParseDay(lastGiftDay) == Cloudmere::Today()) HasTodayGotGift = true;
}

void MiniGameTool::OnWake() {
  *instance = this;
  Object()->KeepAcrossScenes();
}

DESCRIBED(MiniGameTool);

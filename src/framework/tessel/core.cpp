#include "framework/tessel/core.h"

#include "framework/tessel/event_system.h"
#include "framework/tessel/launch_coms.h"
#include "framework/tessel/ui.h"
#include "state/save/game_data.h"

namespace Tessel {
namespace {
PerRun<Ref<BehaviourSubstitute>> host;
}

Entrance::Entrance() {
  if (*Core::RootNode) return;
  SceneObject* root = SceneObject::Create("Tessel");
  Core::RootNode = root;
  root->KeepAcrossScenes();
  root->Add<BehaviourSubstitute>();
  EventSystem::GetRegisteEventFunc();
  UI::init();
  // LaunchComs is created last, because the components it creates may start routines, register with
  // EventSystem and open views as they wake.
  Core::s_launchSequence = std::make_shared<LaunchComs>();
}

BehaviourSubstitute* BehaviourSubstitute::instance() { return *host; }

RoutineHandle BehaviourSubstitute::SSStartRoutine(Routine routine) {
  return (*host)->StartRoutine(std::move(routine));
}

void BehaviourSubstitute::waitForSeconds(float duration, std::function<void()> action) {
  Delay(&**host, duration, std::move(action));
}

void BehaviourSubstitute::OnWake() { host = this; }
void BehaviourSubstitute::OnPause(bool paused) { GameData::SavePlayTimeStamp(); }
void BehaviourSubstitute::OnQuit() { GameData::SavePlayTimeStamp(); }

}  // namespace Tessel

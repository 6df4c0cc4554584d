/*
 * Loads a level, waits until it runs, and then offers buttons that try out single grass handlers
 * next to the player. Everything the buttons create hangs below handlers_, which also serves as
 * the sign that the level is still there: when it is gone, the buttons disappear and this object
 * destroys itself. The routines therefore check their objects again after waiting, as the level
 * can end during any wait.
 */
#include "demo/dev/lawn_effects_demo.h"

#include "engine/assets/describe.h"
#include "engine/debug/debug_gui.h"
#include "engine/host/screen.h"
#include "engine/scene/scenes.h"
#include "framework/tessel/event_system.h"
#include "level/game_manager.h"
#include "level/main_game_scene.h"
#include "level/play_manager.h"
#include "level/roles/src_player_control.h"
#include "level/work/grass/extras/grass.h"
#include "level/work/grass/extras/grass_handlers.h"
#include "state/save/game_data.h"
#include "state/scene_common.h"

namespace {

constexpr int kShrubDay = 4;
constexpr int kCashPieces = 9;
constexpr float kSecondsCashLies = 1;
constexpr Vec3 kCashFromPlayer{-1.2f, 0, 0}, kClippingsFromPlayer{-1, 0.5f, 0};
constexpr Vec3 kFieldFromPlayer{0, 0, 1.8f};
constexpr Vec2 kFieldSize{2.6f, 1.4f};
constexpr float kRowTop = 0.17f, kRowHeight = 0.05f, kFontShare = 0.016f;  // of the screen's height

Vec3 PlayersPlace() { return PlayManager::instance->player->Object()->Position(); }

}  // namespace

Routine LawnEffectsDemo::AccompanyLevel() {
  // Must come before the scene is loaded, or this object and its routine would go away with the
  // old scene.
  Object()->KeepAcrossScenes();
  SceneCommon::Init();
  GameData::SetCurrLevel(kShrubDay);
  // The day and this flag are set before loading, so the new scene finds them when it starts.
  MainGameScene::mayStartAlone = true;
  engine::LoadScene("GameScene");
  co_await Until([] { return GameManager::gameStart(); });

  // Created only now, so that it belongs to the level's scene and is destroyed with it. The wait
  // below relies on that.
  handlers_ = SceneObject::Create("handlers");
  handlers_->Add<CutGrassHandler_AutoCutLeftGrass>();
  co_await Until([this] { return !handlers_; });
  Destroy(Object());
}

void LawnEffectsDemo::OnDebugGui() {
  using engine::DebugGui;
  // The buttons need handlers_ as a parent, and PlayersPlace needs a player.
  if (!handlers_ || !GameManager::gameStart()) return;
  const Vec2 screen = engine::Screen::Size();
  const engine::GuiRect row{0, screen.y * kRowTop, screen.x, screen.y * kRowHeight};
  DebugGui::SetFontSize(ToInt(screen.y * kFontShare));
  if (DebugGui::Button(DebugGui::RowCell(row, 0, 3), "Cash")) StartRoutine(PileAndCollectCash());
  if (DebugGui::Button(DebugGui::RowCell(row, 1, 3), "Blades")) StartRoutine(SowBlades());
  if (DebugGui::Button(DebugGui::RowCell(row, 2, 3), "Clippings (from 5 %)"))
    EventSystem::goEvent("AutoCutLeftGrass_SetClearPoint", {PlayersPlace() + kClippingsFromPlayer});
}

Routine LawnEffectsDemo::PileAndCollectCash() {
  // A copy is moved to the player, so the original stays as it was for the next press.
  const Ref<SceneObject> places = Copy(Object()->NeedChild("piles"), handlers_);
  places->SetPosition(PlayersPlace() + kCashFromPlayer);
  const Ref<CutGrassHandler_Cash> till =
      handlers_->Add<CutGrassHandler_Cash>()->SetCashGenerateContainer(places);
  // The container isn't there right after the handler is added. The wait also ends if the handler
  // is destroyed, or it would last forever.
  co_await Until([till] { return !till || till->cashContainerTs; });
  if (till) till->GenerateCash(kCashPieces);
  co_await Seconds(kSecondsCashLies);
  if (!till) co_return;

  const Ref<Component> collector =
      handlers_->Add<SrcOnObj_FlyCashToRole>()->SetCashContainer(till->cashContainerTs);
  // The collector's disappearance is the sign that it has finished. Only then may the container it
  // works on be destroyed.
  co_await Until([collector] { return !collector; });
  if (!till) co_return;
  Destroy(till->cashContainerTs);
  Destroy(places);
  Destroy(till);
}

// Sows a small field in front of the player, and removes the previous one.
Routine LawnEffectsDemo::SowBlades() {
  Destroy(engine::FindInScene("sower"));
  const Ref<CutGrassHandler_CS> sower = SceneObject::Create("sower", handlers_)->Add<CutGrassHandler_CS>();
  co_await Until([sower] { return !sower || sower->_com_grass; });
  co_await NextFrame();
  // The field may have been destroyed during the extra frame.
  if (!sower) co_return;
  Grass& field = *sower->_com_grass;
  // Place and size are set before Sow is called, so the blades are sown with them.
  field.offset = PlayersPlace() + kFieldFromPlayer;
  field.width = kFieldSize.x;
  field.height = kFieldSize.y;
  field.Sow();
}
DESCRIBED(LawnEffectsDemo);

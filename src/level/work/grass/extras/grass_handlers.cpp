/*
 * Holds separate helpers for grass steps that don't call one another. One shows effects at points
 * to be cleared, once the step has made some progress. Two deal with cash: one piles up pieces in
 * layers on marked places, the other pays for a pile and sends it to the player. Another adjusts
 * the number of grass layers to the frame rate, and the last saves a camera's picture with its
 * darker red parts erased.
 */
#include "level/work/grass/extras/grass_handlers.h"

#include "engine/assets/describe.h"
#include "engine/graphics/camera.h"
#include "engine/graphics/renderer.h"
#include "engine/graphics/shell_grass.h"
#include "engine/host/display.h"
#include "engine/input/input.h"
#include "engine/routines/tween.h"
#include "engine/scene/scenes.h"
#include "engine/storage/saves.h"
#include "framework/tessel/event_system.h"
#include "framework/tessel/res.h"
#include "level/gold_manager.h"
#include "level/layer_manager.h"
#include "level/play_manager.h"
#include "level/progress/judge_interaction_use_cell.h"
#include "level/roles/src_player_control.h"
#include "level/work/base_step_class.h"

namespace {

constexpr char kAutoCutEffect[] = "Assets/Game/Prefab/CutGrass/割草粒子_自动切除桩位附近.prefab";
constexpr float kAutoCutFromProgress = 0.05f;

constexpr Vec3 kPocket{0, 1.5f, 0};
constexpr float kCashJumpHeight = 2, kCashJumpSeconds = 0.3f;

constexpr float kFrameSmoothing = 0.1f;
constexpr float highestFps = 100;
constexpr float kFpsToFewestLayers = 30;  // at this many fps below highestFps, only kFewestLayers are left
constexpr int kFewestLayers = 10;
constexpr float kSecondsBetweenFits = 0.5f;

constexpr int kMinRed = 102;  // 40 %

}  // namespace

void CutGrassHandler_AutoCutLeftGrass::Describe(Type<CutGrassHandler_AutoCutLeftGrass>& type) {
  type.Receives("AutoCutLeftGrass_SetClearPoint", &CutGrassHandler_AutoCutLeftGrass::SetClearPoint);
}
DESCRIBED(CutGrassHandler_AutoCutLeftGrass);

// Records the cells of the grid that nobody has interacted with yet. The row and column limits are
// cut to the grid's own size, so larger numbers do no harm. The grid is moved into the member
// last, because the loops still need the pointer.
CutGrassHandler_AutoCutLeftGrass* CutGrassHandler_AutoCutLeftGrass::SetCellInfo(
    int row, int column, std::shared_ptr<JudgeInteractionUseCell> grid) {
  for (int i = 0; i < std::min(row, grid->row()); i++) {
    for (int j = 0; j < std::min(column, grid->column()); j++) {
      if (!grid->IsInteracted(i, j)) _dic_hasChecked.emplace(i, j);
    }
  }
  _JudgeInteractionUseCell = std::move(grid);
  Log("_dic_hasChecked.Count:", _dic_hasChecked.size());
  return this;
}

void CutGrassHandler_AutoCutLeftGrass::OnStart() {
  // Registers for the event named in Describe. OnDestroy must undo this, or events would still be
  // sent to a destroyed component.
  EventSystem::AddEvent(this);
  StartRoutine(ShowClearPoints());
}

void CutGrassHandler_AutoCutLeftGrass::OnDestroy() { EventSystem::RemoveEvent(this); }

Routine CutGrassHandler_AutoCutLeftGrass::ShowClearPoints() {
  // The step is fetched anew at each check, since there may be none yet when the routine starts.
  co_await Until([] {
    const Ref<BaseStepClass> step = PlayManager::instance->currentStepClass;
    return step && step->progress >= kAutoCutFromProgress;
  });
  for (;;) {
    // Takes the whole list and leaves an empty one, so each point gets one effect. Points that
    // came in before the threshold was reached are all shown in the first pass.
    for (const Vec3 point : std::exchange(_list_v3, {}))
      Res::createObj(kAutoCutEffect, LayerManager::Instance()->SceneLayer)->SetPosition(point);
    co_await NextFrame();
  }
}

void CutGrassHandler_Cash::Describe(Type<CutGrassHandler_Cash>& type) {
  type.Fields<&CutGrassHandler_Cash::_cashGenerateContainerTs>();
  type.Calls<&CutGrassHandler_Cash::GenerateCash>();
}
DESCRIBED(CutGrassHandler_Cash);

// Reads the places from the container's children and the height of a layer from the first child,
// which must have a mesh. Positions are appended to the list, so call this once per component.
CutGrassHandler_Cash* CutGrassHandler_Cash::SetCashGenerateContainer(SceneObject* container) {
  _cashGenerateContainerTs = container;
  for (const SceneObject* place : container->Children()) _list_cashPos.push_back(place->Position());
  _cashHeight = container->NeedChild(0)->NeedInChildren<engine::MeshRenderer>(true)->WorldBounds().Size().y;
  return this;
}

void CutGrassHandler_Cash::OnStart() {
  cashContainerTs = SceneObject::Create("castContainerTs", LayerManager::Instance()->SceneLayer);
  // Switches off the container, not its children, so the first child can serve as the template for
  // copies under another parent.
  _cashGenerateContainerTs->SetActive(false);
  _cashTemplate = _cashGenerateContainerTs->NeedChild(0);
  // The list is still empty if the container was set by a file instead of by SetCashGenerateContainer.
  if (_list_cashPos.empty()) SetCashGenerateContainer(_cashGenerateContainerTs);
}

// The pieces are counted again each time, so that two overlapping calls don't use the same positions.
Routine CutGrassHandler_Cash::Generate(int num) {
  for (; num > 0; num--) {
    // Fills one layer before starting the next. With 3 places and 7 pieces lying there, the result
    // is layer 2, place 1: the new piece goes on the second place, two piece heights up. There
    // must be at least one place.
    const auto [layer, place] =
        std::div(cashContainerTs->ChildCount(), static_cast<int>(_list_cashPos.size()));
    Copy(_cashTemplate, cashContainerTs, _list_cashPos[place] + kUp * (_cashHeight * layer));
    // Waiting after each piece makes the pile grow by one per frame instead of appearing at once.
    co_await NextFrame();
  }
}

Routine SrcOnObj_FlyCashToRole::Collect() {
  // The gold must be counted before the loop, which empties the container piece by piece.
  GoldManager::instance->EarnGoldByDrop(cashContainerTs->ChildCount());
  // Takes the last piece each time. The loop relies on Child returning null for index -1, when the
  // container is empty.
  while (SceneObject* piece = cashContainerTs->Child(cashContainerTs->ChildCount() - 1)) {
    // Leaving the container is what moves the loop on. As a child of the player, the piece also
    // follows them during its jump.
    piece->SetParent(PlayManager::instance->player->Object());
    engine::Tween::LocalJump(piece, kPocket, kCashJumpHeight, kCashJumpSeconds).OnComplete([piece] {
      Destroy(piece);
    });
    co_await NextFrame();
  }
  Destroy(this);
}

void CutGrassHandler_Performance::OnFrame() {
  // Each frame counts for a tenth, so a single hitch has little effect: from 0.010 s, a frame of
  // 0.060 s gives 0.015 s, or about 67 fps instead of 17.
  smoothedFrame_ = Lerp(smoothedFrame_, Time::DrawnFrameSeconds(), kFrameSmoothing);
  if (smoothedFrame_ > 0) _fps = 1 / smoothedFrame_;
}

// Lowers the number of grass layers when the frame rate drops and raises it again when it
// recovers. The count found at the start is the upper limit.
Routine CutGrassHandler_Performance::FitLayers() {
  const Ref<engine::ShellGrass> grass = Ref(engine::FindInScene("BallPlatform"))->Need<engine::ShellGrass>();
  const int highestStack = grass->shellCount;
  // The layers to give up for each frame per second that is missing. With 40 layers at the start,
  // this is (40 - 10) / 30 = 1.
  const float everyFrameNumStack = (highestStack - kFewestLayers) / kFpsToFewestLayers;
  int result_stackNum = highestStack;
  float timer = 0;
  for (;;) {
    co_await NextFrame();
    // The platform may have been destroyed during the wait.
    if (!grass) co_return;
    // At full speed the target is the highest count at once, without waiting for the timer.
    if (_fps >= highestFps) {
      result_stackNum = highestStack;
    } else {
      timer += Time::FrameSeconds();
      if (timer >= kSecondsBetweenFits) {
        // With 40 layers and 85 fps, the target is 40 - 15 = 25. At 60 fps it would be 0, which
        // the lower limit below raises to 10.
        result_stackNum = highestStack - FloorToInt(everyFrameNumStack * (highestFps - _fps));
        timer = 0;
      }
    }
    // Moves by at most one layer per frame, so that the grass changes its look gradually rather
    // than in a jump.
    grass->shellCount += std::clamp(std::max(result_stackNum, kFewestLayers) - grass->shellCount, -1, 1);
  }
}
DESCRIBED(CutGrassHandler_Performance);

void CutGrassHandler_ShaderToTexture::OnLateFrame() {
  if (engine::Input::KeyPressed("space")) Capture();
}

void CutGrassHandler_ShaderToTexture::Capture() {
  const Ref<SceneObject> camera = engine::FindInScene("CameraForTexture");
  const bool wasOn = camera->IsActiveSelf();
  // The camera is switched on just for the picture and then put back as it was, so one that is
  // normally off stays off.
  camera->SetActive(true);
  engine::Screenshot picture = engine::Display::TakeScreenshotOf(*camera->Need<engine::Camera>());
  camera->SetActive(wasOn);

  int count = 0;
  // Walks through the bytes in steps of four, one pixel at a time, and tests the first byte.
  // Pixels below the limit get 0 in all four bytes, which also makes them transparent; `count` is
  // the number of pixels erased.
  for (auto pixel = picture.pixels.begin(); pixel != picture.pixels.end(); pixel += 4) {
    if (*pixel >= kMinRed) continue;
    std::fill_n(pixel, 4, 0);
    count++;
  }
  Log("count:", count);
  SaveTextureToFile(picture, "ShaderResult.png");
}

void CutGrassHandler_ShaderToTexture::SaveTextureToFile(const engine::Screenshot& texture,
                                                        const std::string& filename) {
  const std::string path = engine::Saves::Folder() / filename;
  // The path is logged only if saving succeeded, so a missing message means that no picture was
  // written.
  if (engine::Display::SaveScreenshot(texture, path)) Log("Texture saved to: ", path);
}
DESCRIBED(CutGrassHandler_ShaderToTexture);

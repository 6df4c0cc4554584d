/*
 * Scrolls a row of items along x and, when one is pressed, detaches it and gives it the drag
 * components that the flags ask for. OnFrame handles the pointer in the order scroll, press,
 * release, and a press on an item leads through Pick to AddDragCom. dragedNum, the count of picks,
 * selects the destination and can decide when the board leaves. objPosList holds the slots that
 * Reposition fills again after a pick, so it is recorded anew after a scroll.
 */
#include "framework/vela/drag/drag_scroll.h"

#include "engine/assets/describe.h"
#include "engine/input/input.h"
#include "framework/tessel/engine_tools.h"
#include "framework/vela/drag/drag_common.h"
#include "framework/vela/drag/drag_coms.h"

using engine::Input;

namespace {
constexpr Vec3 kAway{0, 0, -0.7f};  // from the board's position to where it appears and disappears
constexpr float kAppearDelay = 0.37f, kAppearSpeed = 3;
constexpr float kRepositionSeconds = 0.5f;
}  // namespace

// Returns the picked item that has the named descendant, not the descendant itself. If several
// match, the earliest pick wins.
SceneObject* DragController::GetDragObjByName(std::string_view name) {
  for (SceneObject* item : *DragObjList) {
    if (EngineTools::FindChildName(item, name)) return item;
  }
  return nullptr;
}

SceneObject* DragController::GetDragObjContainName(std::string_view name) {
  for (SceneObject* item : *DragObjList) {
    if (EngineTools::FindChildContainName(item, name)) return item;
  }
  return nullptr;
}

void DragScroll::Describe(Type<DragScroll>& type) {
  type.Fields<&DragScroll::dragAndDisappear, &DragScroll::dragHitAndDisappearNum, &DragScroll::highY,
              &DragScroll::bl_showLine, &DragScroll::bl_reposition, &DragScroll::scrollSpd,
              &DragScroll::bl_justClick, &DragScroll::bl_playDropDown, &DragScroll::bl_drag,
              &DragScroll::bl_absorbToDest, &DragScroll::bl_flyToDest, &DragScroll::destPosList,
              &DragScroll::destRotationList, &DragScroll::finalScale>();
}
DESCRIBED(DragScroll);

void DragScroll::OnStart() {
  _itemLayerTs = Object()->FindInChildren("道具层");
  _boardObj = Object()->FindInChildren("板子");
  if (_itemLayerTs) RecordPositions();
}

void DragScroll::RecordPositions() {
  objPosList.clear();
  for (const SceneObject* item : _itemLayerTs->Children()) objPosList.push_back(item->Position());
  // Reposition moves child i to slot i, which relies on this order from left to right.
  std::ranges::sort(objPosList, {}, [](Vec3 place) { return place.x; });
}

void DragScroll::OnFrame() {
  if (!_itemLayerTs) return;
  const Vec2 pointer = Input::PointerPosition();
  if (isScrolling) {
    // The pointer's change is limited to 1 either way per frame: a change of 12 with scrollSpd 4
    // and a frame of 0.02 s moves the items by 0.08, not 0.96.
    const float distance = std::clamp(pointer.x - posOri.x, -1.f, 1.f) * scrollSpd * Time::FrameSeconds();
    posOri = pointer;
    for (SceneObject* item : _itemLayerTs->Children())
      item->SetPosition(item->Position() + kRight * distance);
  }
  if (Input::PointerPressed()) {
    posOri = pointer;
    const auto hit = Vela::Drag::HitUnder(pointer, engine::kAllLayers);
    if (hit && hit->object->Parent() == _itemLayerTs.Get()) Pick(hit->object);
    isScrolling = hit && hit->object == _boardObj.Get();
  } else if (isScrolling && !Input::PointerHeld()) {
    isScrolling = false;
    // The slots moved with the items; with the old ones, the next Reposition would pull the row
    // back.
    RecordPositions();
  }
}

void DragScroll::Pick(SceneObject* item) {
  // Counted first, because AddDestination uses dragedNum - 1 as the index.
  dragedNum++;
  AddDragCom(item);
  // Out of the layer, the item no longer scrolls with the row, and a new press does not pick it
  // again.
  item->SetParent(nullptr);
  if (SceneObject* text = item->FindContaining("Text")) text->SetActive(false);
  if (dragAndDisappear || (dragHitAndDisappearNum != 0 && dragedNum >= dragHitAndDisappearNum))
    StartRoutine(Disappear());
  if (bl_reposition) StartRoutine(Reposition());
}

void DragScroll::AddDragCom(SceneObject* dragObj) {
  DragController::AddDragObjToList(dragObj);
  dragObj->Add<DragCom_Assemble>();
  if (bl_justClick) dragObj->Add<DragCom_JustClick>();
  if (bl_drag) dragObj->Add<DragCom_Move>();
  if (bl_playDropDown) dragObj->Add<DragCom_DropDown>();
  if (bl_showLine) dragObj->Add<DragCom_Line>()->showLine();
  if ((bl_absorbToDest || bl_flyToDest) && !destPosList.empty()) AddDestination(dragObj);
  if (highY == 0 && finalScale == 0) return;
  auto* data = dragObj->Add<DragCom_Data>();
  data->highY = highY;
  data->finalScale = finalScale;
}

void DragScroll::AddDestination(SceneObject* item) {
  // The first pick has index 0. If AddDragCom is called from outside before any pick, -1 converts
  // to a huge value, which the size check below rejects.
  const size_t index = dragedNum - 1;
  if (index >= destPosList.size() || (bl_flyToDest && index >= destRotationList.size()))
    return Error(Object()->Path(), " has no destination for pick ", dragedNum);
  const Vec3 place = destPosList[index];
  if (bl_absorbToDest) item->Add<DragCom_AbsorbToDestPos>()->SetDestPos(place);
  if (bl_absorbToDest && finalScale != 0)
    item->Add<DragCom_Scale>()->SetFinalScale(finalScale)->SetDestPos(place);
  if (bl_flyToDest)
    item->Add<DragCom_FlyToDestPos>()->SetDestPos(place)->SetDestEnlerAngle(destRotationList[index]);
}

Routine DragScroll::Reposition() {
  for (float t = 0; t < 1;) {
    t += Time::FrameSeconds() / kRepositionSeconds;
    // After one pick out of five items, four children meet five slots, so the rightmost slot stays
    // empty.
    for (int i = 0; i < std::min<int>(_itemLayerTs->ChildCount(), objPosList.size()); i++) {
      SceneObject* item = _itemLayerTs->NeedChild(i);
      const Vec3 place = item->Position();
      item->SetPosition(SlerpPoint(place, {objPosList[i].x, place.y, place.z}, t));
    }
    co_await NextFrame();
  }
}

Routine DragScroll::Appear() {
  const Vec3 place = Object()->Position();
  Object()->SetPosition(place + kAway);
  co_await Seconds(kAppearDelay);
  for (float t = 0; t < 1;) {
    // Slows down towards the end: t grows by 3 per second at 0 and by 1.5 at 0.75, which makes
    // about two thirds of a second in all. The loop condition keeps the root's argument positive.
    t += Time::FrameSeconds() * std::sqrt(1 - t) * kAppearSpeed;
    Object()->SetPosition(Lerp(place + kAway, place, t));
    co_await NextFrame();
  }
}

Routine DragScroll::Disappear() {
  const Vec3 place = Object()->Position();
  for (float t = 0; t < 1;) {
    co_await NextFrame();
    t += Time::FrameSeconds();
    Object()->SetPosition(SlerpPoint(place, place + kAway, t));
  }
  Object()->SetActive(false);
}

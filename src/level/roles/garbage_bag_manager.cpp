/*
 * Turns the pieces that a worker sucks up into garbage bags, tows the bags along the worker's path
 * and throws them into the can. AddToGarbageBag shrinks a piece into the vacuum's mouth and adds a
 * bag when the load needs one. OnFrame records the path and uses it to place the bags behind the
 * worker. PullGarbage moves the bags to a waiting list and schedules a Jump for each, so new bags
 * can be filled meanwhile. Init must run first, because it sets the role, the sizes and the path
 * that the rest reads.
 */
#include "level/roles/garbage_bag_manager.h"

#include "engine/assets/template.h"
#include "engine/graphics/renderer.h"
#include "engine/physics/character_capsule.h"
#include "engine/physics/rigid_body.h"
#include "engine/routines/tween.h"
#include "engine/scene/drawn_place.h"
#include "level/roles/role_tools_data.h"
#include "level/roles/src_base_role_control.h"
#include "state/feed_back_manager.h"
#include "state/tables/new_config.h"

namespace {

constexpr float kTrailFadeSeconds = 0.2f;
constexpr float kMinPathStep = 0.01f;
constexpr size_t kUsualPathPoints = 1024;

constexpr float kThrowInterval = 0.1f, kFastThrowInterval = 0.04f;
constexpr float kPatienceSeconds = 1.5f;  // after this time, the remaining bags are thrown faster
constexpr float kJumpHeight = 2;
constexpr float kFlightSeconds = 0.5f, kShortestFlightSeconds = 0.1f;
constexpr int kFirstHurriedFlight = 8;

// Bags are numbered from 0, and flights get shorter from number 8 on. Of 18 bags, number 13 has a
// share of 5/10 and flies 0.3 s, and number 17 flies 0.14 s. The divisor is positive, as `bag` is
// below `bags`.
float FlightSecondsOf(int bag, int bags) {
  if (bag < kFirstHurriedFlight) return kFlightSeconds;
  return Lerp(kFlightSeconds, kShortestFlightSeconds,
              ShareOf(bag - kFirstHurriedFlight, bags - kFirstHurriedFlight));
}

}  // namespace

void GarbageBagManager::Init(std::shared_ptr<Template> bagTemplate, SceneObject* can,
                             Src_BaseRoleControl* worker) {
  garbageBag_pfb = std::move(bagTemplate);
  trush_can = can;
  role = worker;
  FindMouth();
  garbageBagParent = SceneObject::Create("垃圾袋父物体", Object()->Parent());
  player_size = NeedInChildren<engine::CharacterCapsule>()->WorldBounds().Size();
  garbageBag_size = garbageBag_pfb->Root()->NeedInChildren<engine::MeshRenderer>()->WorldBounds().Size();
  path_.reserve(kUsualPathPoints);
  // SavePath reads the last two points, so the path starts with two and never gets shorter than
  // that.
  path_.assign(2, {Object()->Position(), 0});
  distanceToTrashCan = NewConfig::CommonValue("bag_littering_range");
  RefreshRoleHeadInfo();
  if (moveType == EMoveType::Static) InitStaticLayoutGarbage();
}

// The cart's nozzle is a child of the vacuum cleaner, the hand-held one is a grandchild.
void GarbageBagManager::FindMouth() {
  SceneObject* nozzle = role->roleToolsField->vacuumPortObj->NeedChild(0);
  cleaner_trans = nozzle->ChildCount() > 0 ? nozzle->Child(0) : nozzle;
}

float GarbageBagManager::capacity() const { return role->capacity; }
bool GarbageBagManager::IsFull() const { return CollectedCrashTilesCount() >= capacity(); }

// The load is capped: 35 pieces with a capacity of 32 read "32/32".
std::string GarbageBagManager::GarbageBagInfo() const {
  return Concat(std::min(CollectedCrashTilesCount(), ToInt(capacity())), "/", capacity());
}

// Filling

void GarbageBagManager::AddToGarbageBag(SceneObject* piece, float piecesPerBag, bool isPlayer) {
  if (!Carries(piece)) CollectedCrashTiles.push_back(piece);
  RefreshRoleHeadInfo();
  // Physics must let go of the piece, because Shrink moves it by hand from here on.
  if (auto* collider = piece->Get<Collider>()) collider->SetEnabled(false);
  if (auto* body = piece->Get<engine::RigidBody>()) body->SetKinematic(true);
  StartRoutine(Shrink(piece));

  // One call adds at most one bag. With 10 pieces per bag, the first piece gives ceil(0.1) = 1 and
  // starts a bag at once, and the 11th gives 2 and starts the next. The lower limit of 1 keeps a
  // zero from becoming the divisor.
  if (GarbageBagCount() >= CeilToInt(CollectedCrashTilesCount() / std::max(piecesPerBag, 1.f))) return;
  SpawnGarbageBag();
  if (isPlayer) FeedBackManager::Instance()->OneShot_PlaySound(NewConfig::data_GamePlayAudios().垃圾袋生成);
}

Routine GarbageBagManager::Shrink(Ref<SceneObject> piece) {
  const Ref<SceneObject> trail = EnableTrailFx ? TakeTrail(piece) : nullptr;
  piece->SetParent(cleaner_trans);
  // The trail moves from the piece to the mouth, so that it neither shrinks with the piece nor
  // vanishes when the piece is switched off. The loop keeps it at the piece's position.
  if (trail) trail->SetParent(cleaner_trans);
  // A frame covers t / shrinkTime of what is left, not of the whole way. With 0.5 s and frames of
  // 0.1 s, the shares 0.2, 0.4, 0.6 and 0.8 leave 80%, 48%, 19% and 4%. The piece may be destroyed
  // between two frames, so it is checked each time.
  for (float t = Time::FrameSeconds(); piece && t < shrinkTime; t += Time::FrameSeconds()) {
    piece->SetLocalPosition(Lerp(piece->LocalPosition(), kZero, t / shrinkTime));
    piece->SetLocalScale(Lerp(piece->LocalScale(), kZero, t / shrinkTime));
    if (trail) trail->SetPosition(piece->Position());
    co_await NextFrame();
  }
  if (piece) piece->SetActive(false);
  if (!trail) co_return;
  co_await Seconds(kTrailFadeSeconds);
  if (trail) ReturnTrail(trail);
}

void GarbageBagManager::SpawnGarbageBag() {
  const int before = GarbageBagCount();
  // The newest bag is the farthest one, so its distance tells SavePath and GarbageMove how much
  // path is needed.
  garbageBag_pos = TrailDistanceOf(before);
  SceneObject* bag =
      Copy(garbageBag_pfb, moveType == EMoveType::Snake ? garbageBagParent.Get() : BackPoint());
  if (moveType == EMoveType::Snake) {
    const Ref<SceneObject> leader = before > 0 ? garbageBag_list.back().Get() : Object();
    // This place is provisional: GarbageMove takes over as soon as the path is long enough.
    bag->SetPosition(leader->Position() - leader->Forward() * TrailDistanceOf(0));
    bag->SetRotation(leader->Rotation());
  } else {
    bag->SetLocalPosition(GetLayoutPosition(before));
  }
  garbageBag_list.push_back(bag);
}

// Trailing

float GarbageBagManager::TrailDistanceOf(int bag) const {
  // Half a worker plus half a bag puts the first bag right behind the worker. A worker 0.4 deep
  // with bags 0.6 deep has them at 0.5, 1.1 and 1.7.
  return garbageBag_size.z / 2 + player_size.z / 2 + garbageBag_size.z * bag;
}

void GarbageBagManager::OnFrame() {
  if (!cleaner_trans) return;
  // The path comes first, so that the bags follow the worker's place in this frame.
  SavePath();
  if (moveType == EMoveType::Snake) GarbageMove();
}

void GarbageBagManager::SavePath() {
  const Vec3 place = engine::DrawnPosition(Object());
  // The last point moves with the worker until it is kMinPathStep away from the one before. Then
  // it stays, and a new last point is added. A worker who stands still thus adds no points.
  path_.back() = {place, Distance(path_.end()[-2].position, place)};
  if (path_.back().length < kMinPathStep) return;
  path_.push_back({place, 0});
  // One bag length more than needed is kept, so that the next bag finds its path nearly ready.
  if (garbageBag_pos < Trail_Lenth() - garbageBag_size.z) path_.erase(path_.begin());
}

void GarbageBagManager::GarbageMove() {
  // While the path is too short for the newest bag, the older ones wait too.
  if (garbageBag_list.empty() || Trail_Lenth() < garbageBag_pos) return;
  for (int i = 0; i < GarbageBagCount(); ++i) {
    const Vec3 place = Trail_Pos(TrailDistanceOf(i));
    if (garbageBag_list[i] && place != kZero) garbageBag_list[i]->SetPosition(place);
  }
}

float GarbageBagManager::Trail_Lenth() const {
  float length = 0;
  for (auto point = path_.rbegin(); point != path_.rend(); ++point) length += point->length;
  return length;
}

Vec3 GarbageBagManager::Trail_Pos(float distance) const {
  float length = 0;
  for (auto point = path_.rbegin(); point != path_.rend(); ++point) {
    length += point->length;
    if (point != path_.rbegin() && distance <= length)
      return Lerp(point->position, point[-1].position, ShareOf(length - distance, point->length));
  }
  return kZero;
}

void GarbageBagManager::InitGarbageBagToRole() {
  moveType = EMoveType::Snake;
  for (const Ref<SceneObject> bag : garbageBag_list) bag->SetParent(garbageBagParent);
  FindMouth();
}

void GarbageBagManager::InitStaticLayoutGarbage() {
  FitHopperGrid(garbageBag_size);
  for (int i = 0; i < GarbageBagCount(); ++i) {
    garbageBag_list[i]->SetParent(BackPoint());
    garbageBag_list[i]->SetLocalPosition(GetLayoutPosition(i));
  }
}

// Emptying

float GarbageBagManager::PullGarbage() {
  const int bags = GarbageBagCount();
  float running = 0;
  int hurried = 0;
  for (int i = 0; i < bags; ++i) {
    // The first 14 bags wait 0 to 1.3 s. At the 15th, `running` reaches 1.5, so that bag waits 1.5
    // s and the next ones 1.54 s, 1.58 s and so on.
    running += kThrowInterval;
    float wait = kThrowInterval * i;
    if (running >= kPatienceSeconds) {
      wait = kPatienceSeconds + kFastThrowInterval * hurried;
      ++hurried;
    }
    // Jump ignores a bag that is no longer in this list, so a Clear before its turn cancels the
    // throw.
    const Ref<SceneObject> bag = savedGarbageList.emplace_back(garbageBag_list[i]);
    bag->SetParent(trush_can);
    Delay(this, wait, [this, bag, flight = FlightSecondsOf(i, bags)] { Jump(bag, flight); });
    IsPull = true;
  }
  garbageBag_list.clear();
  CollectedCrashTiles.clear();
  RefreshRoleHeadInfo();
  // The faster throws are not counted: 20 bags return 2 s, although the last one leaves after 1.7
  // s.
  return bags * kThrowInterval;
}

void GarbageBagManager::Jump(SceneObject* bag, float flightSeconds) {
  // Erasing also means that Clear no longer destroys the bag once it flies.
  if (!bag || !std::erase(savedGarbageList, bag)) return;
  engine::Tween::Jump(bag, trush_can->Position(), kJumpHeight, flightSeconds).OnComplete([bag] {
    bag->SetActive(false);
    // The parent is the can, as set in PullGarbage.
    Receive(bag->Parent());
  });
  if (role->IsLevelPlayer())
    FeedBackManager::Instance()->OneShot_PlaySoundAndVibrate(NewConfig::data_GamePlayAudios().垃圾袋回收);
}

// Bags that already wait for their throw are in savedGarbageList, so they still fly.
void GarbageBagManager::CleanGarbage() {
  for (SceneObject* bag : garbageBag_list) Destroy(bag);
  garbageBag_list.clear();
  CollectedCrashTiles.clear();
  RefreshRoleHeadInfo();
}

void GarbageBagManager::Clear() {
  for (SceneObject* bag : savedGarbageList) Destroy(bag);
  savedGarbageList.clear();
  garbageBag_list.clear();
  CollectedCrashTiles.clear();
  IsPull = false;
  RefreshRoleHeadInfo();
}

// Dust

void DustBagManager::CollectDust(int amount) {
  CollectedDustCount = amount;
  // A call adds at most one bag. If the total leaps from 0 to 250 with 100 per bag, three are due,
  // but the second and third come with later calls.
  if (GarbageBagCount() < CeilToInt(ShareOf(amount, garbageBagCapacity))) SpawnGarbageBag();
  RefreshRoleHeadInfo();
}

void DustBagManager::PourOutDust() {
  garbageBag_list.clear();
  // The count must be zero before the refresh, because IsFull reads it there.
  CollectedDustCount = 0;
  RefreshRoleHeadInfo();
}

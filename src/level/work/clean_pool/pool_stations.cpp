/*
 * Lays one set of stations on the ground around a pool and one on the pool's floor. StationPlacer
 * loads a template, measures it and the floor, copies it to each place, and destroys it at the
 * end. Both functions add stations in the same order: base stations, back row, front row, right
 * side, left side. This order pairs the two sets by index, so the order and the counts must stay
 * equal in both.
 */
#include "level/work/clean_pool/pool_stations.h"

#include "engine/graphics/renderer.h"
#include "level/layer_manager.h"
#include "level/work/clean_pool/src_swimming_pool_obj.h"
#include "state/instance_manager.h"

namespace pool_stations {
namespace {

constexpr char kWorkStation[] = "Assets/Game/ArtAsset/触发区域/开始工作触发区域.prefab";
constexpr char kStopStation[] = "Assets/Game/ArtAsset/触发区域/停止工作触发区域.prefab";
constexpr float kAboveGround = 0.01f, kAboveFloor = 0.06f;
constexpr float kAcross[] = {0, 1, -1};  // where an edge's base stations are: middle, right, left
constexpr int kFar = 0, kFarRight = 1, kFarLeft = 2, kNear = 3, kNearRight = 4;
constexpr float kHalfStep = 0.5f;    // half the distance between neighbouring stations
constexpr float kRounding = 0.001f;  // added before rounding down, to compensate for float errors

// Lays copies of one station, and computes how many fit around the pool.
class StationPlacer {
 public:
  StationPlacer(const Src_SwimmingPoolObj& pool, std::string_view address, std::string triggerName)
      : pattern(InstanceManager::CreateObj(address, LayerManager::Instance()->StepTempLayer)),
        footprint(pattern->NeedInChildren<engine::MeshRenderer>(true)->WorldBounds().Size()),
        middle(Flat(pool.floor->Position())),
        size(pool.floor->Need<engine::Renderer>()->WorldBounds().Size()) {
    pattern->NeedChild(0)->name = std::move(triggerName);
  }
  StationPlacer(const StationPlacer&) = delete;
  ~StationPlacer() { DestroyNow(pattern); }

  void Put(std::string name, Vec3 place, Vec3 scale = kOne) {
    stations.push_back(Copy(pattern, pattern->Parent(), place));
    stations.back()->name = std::move(name);
    stations.back()->SetLocalScale(scale);
  }
  Vec3 PlaceOf(int station) const { return stations.at(station)->Position(); }

  // A floor 8.5 wide and a station 1 wide give 3.75, so RowCount is 3 and a rest of 0.75 is left
  // over.
  float HalfRow() const { return (size.x - 2 + footprint.x) / 2; }
  float SideLength() const { return 2 * footprint.z + size.z - 1; }
  int RowCount() const { return FloorToInt(HalfRow() + kRounding); }  // stations to each side of the middle
  int SideCount() const { return FloorToInt(SideLength() + kRounding); }

  // Must stay the first member: members are initialised in the order of their declaration, and
  // footprint is measured on the pattern.
  const Ref<SceneObject> pattern;
  const Vec3 footprint, middle, size;
  std::vector<Ref<SceneObject>> stations;
};

// Keeps a station between the corner stations, and moves it onto one that is less than half a step away.
float SnapInto(float value, float min, float max) {
  // Between -3 and 3, a value of 2.7 becomes 3, -3.4 becomes -3, and 2.2 stays. If the limits are
  // less than half a step apart, max wins.
  if (min > value - kHalfStep) value = min;
  return max < value + kHalfStep ? max : value;
}

}  // namespace

std::vector<Ref<SceneObject>> LayWorkStations(Src_SwimmingPoolObj& pool) {
  pool.back = pool.front->Parent()->NeedChild("Back");
  StationPlacer placer(pool, kWorkStation, kWorkTrigger);
  const Vec3 pad = placer.footprint;
  for (int j = 0; j < kBaseCount; ++j) {
    const float z = j < kNear ? pool.back->Position().z + pad.z / 2 : pool.front->Position().z - pad.z / 2;
    placer.Put(Concat("WorkBase", j),
               {placer.middle.x + kAcross[j % kNear] * (placer.size.x / 2 + pad.x), kAboveGround, z});
  }

  const int ends = placer.RowCount();
  // The rounding in RowCount can make HalfRow slightly smaller than ends, so a negative rest
  // counts as 0.
  const float rest = std::max(placer.HalfRow() - ends, 0.f);  // the outermost two stations are wider by this
  for (const int base : {kFar, kNear}) {
    for (int i = -ends; i <= ends; ++i) {
      if (i == 0) continue;
      const float wider = std::abs(i) == ends ? rest : 0;
      // Moves the centre outwards by half the extra width, so the inner side stays where it is.
      // With 3 stations to a side and a rest of 0.75, the last centre is 3.375 from the middle and
      // the scale is 1.75.
      placer.Put(Concat(base == kFar ? "WorkFar" : "WorkNear", i),
                 placer.PlaceOf(base) + kRight * (i + std::copysign(wider / 2, 1.f * i)), {1 + wider, 1, 1});
    }
  }

  const int count = placer.SideCount();
  // Stretches the stations a little instead of leaving a gap: a length of 11.5 gives a count of 11
  // and a depth of about 1.045. A count of 0 must not be divided by.
  const float depth = count > 0 ? placer.SideLength() / count : 1;
  for (const int base : {kFarRight, kFarLeft}) {
    for (int k = 0; k <= count; ++k) {
      placer.Put(Concat(base == kFarRight ? "WorkRight" : "WorkLeft", k),
                 placer.PlaceOf(base) - kForward * (depth * (k + kHalfStep) + kHalfStep), {1, 1, depth});
    }
  }
  return std::move(placer.stations);
}

std::vector<Ref<SceneObject>> LayStopStations(const Src_SwimmingPoolObj& pool) {
  StationPlacer placer(pool, kStopStation, kStopTrigger);
  Highlight(*placer.pattern, false);
  const Vec3 middle = pool.floor->Position() + kUp * kAboveFloor;
  const Vec3 corner = placer.size / 2.f - placer.footprint;
  for (int i = 0; i < kBaseCount; ++i)
    placer.Put(Concat("StopWorkBase", i), middle + corner * Vec3(kAcross[i % kNear], 0, i < kNear ? 1 : -1));

  // Takes the lowest x from the far left station and the lowest z from the near right one.
  const Vec3 min = placer.PlaceOf(kFarLeft) * kRight + placer.PlaceOf(kNearRight) * kForward;
  const Vec3 max = placer.PlaceOf(kFarRight);
  for (const int base : {kFar, kNear}) {
    for (int i = -placer.RowCount(); i <= placer.RowCount(); ++i) {
      if (i == 0) continue;
      // Near a corner, stations can land on the same place. They are kept, because leaving one out
      // would shift the indices that pair them with the work stations.
      placer.Put(Concat(base == kFar ? "StopWorkFar" : "StopWorkNear", i),
                 {SnapInto(middle.x + i, min.x, max.x), middle.y, placer.PlaceOf(base).z});
    }
  }
  for (const int base : {kFarRight, kFarLeft}) {
    for (int k = 0; k <= placer.SideCount(); ++k) {
      placer.Put(
          Concat(base == kFarRight ? "StopWorkRight" : "StopWorkLeft", k),
          {placer.PlaceOf(base).x, middle.y, SnapInto(middle.z + placer.size.z / 2 - k, min.z, max.z)});
    }
  }
  return std::move(placer.stations);
}

void Highlight(const SceneObject& stopStation, bool shown) {
  stopStation.NeedChild(0)->NeedChild(1)->SetActive(shown);
}

void ShowCall(const SceneObject& stopStation, bool calls) {
  stopStation.NeedChild(0)->NeedChild(1)->NeedChild("call")->SetActive(calls);
}

}  // namespace pool_stations

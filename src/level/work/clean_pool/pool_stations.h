// The stations of a pool. Work stations are around the pool's edge, stop stations on its floor. A work
// station and a stop station with the same index belong together. A station's first child is its trigger.
#pragma once

#include "framework/engine_names.h"

class Src_SwimmingPoolObj;

namespace pool_stations {

// The first six stations are the base stations: the middle, right and left of the back edge, then those of
// the front edge.
constexpr int kBaseCount = 6;
constexpr char kWorkTrigger[] = "通用触发区域_泳池工作";
constexpr char kStopTrigger[] = "通用触发区域_泳池停止工作";

// The stations' templates must already be loaded.
std::vector<Ref<SceneObject>> LayWorkStations(Src_SwimmingPoolObj& pool);
std::vector<Ref<SceneObject>> LayStopStations(const Src_SwimmingPoolObj& pool);

void Highlight(const SceneObject& stopStation, bool shown);
void ShowCall(const SceneObject& stopStation, bool calls);  // makes a highlighted station glow and pulse

}  // namespace pool_stations

#pragma once

// The engine's most used names, for the game's headers. Only names from the core are here, to keep this
// header cheap: files that use another module include that module's header and write `engine::`.

#include "engine/assets/asset.h"
#include "engine/debug/log.h"
#include "engine/routines/task.h"
#include "engine/scene/ordered_map.h"
#include "engine/scene/per_run.h"
#include "engine/scene/random.h"
#include "engine/scene/scene_object.h"
#include "engine/scene/time.h"

namespace engine {
class Template;
}

using engine::Bounds;
using engine::Collider;
using engine::Collision;
using engine::Color;
using engine::Component;
using engine::Concat;
using engine::Error;
using engine::kDown;
using engine::kForward;
using engine::kNoRotation;
using engine::kOne;
using engine::kRight;
using engine::kUp;
using engine::kZero;
using engine::Log;
using engine::NextFrame;
using engine::OrderedMap;
using engine::PerRun;
using engine::Quat;
using engine::Random;
using engine::Ref;
using engine::Routine;
using engine::RoutineHandle;
using engine::SceneObject;
using engine::Seconds;
using engine::Task;
using engine::Template;
using engine::Time;
using engine::Type;
using engine::Until;
using engine::Vec2;
using engine::Vec3;
using engine::Warn;

using engine::Angle;
using engine::CeilToInt;
using engine::Clamp01;
using engine::Copy;
using engine::Delay;
using engine::Destroy;
using engine::DestroyNow;
using engine::Distance;
using engine::EnumName;
using engine::Euler;
using engine::Flat;
using engine::FloorToInt;
using engine::FormatText;
using engine::Length;
using engine::Lerp;
using engine::LookRotation;
using engine::Normalise;
using engine::RoundToInt;
using engine::ShareOf;
using engine::ToInt;

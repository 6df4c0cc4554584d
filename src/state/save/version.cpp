/*
 * Compares the saved version with the running one once, in Init. The file changes only in
 * ResetUpdateVersion, so an update that isn't marked as seen is reported again in the next run.
 */
#include "state/save/version.h"

#include "engine/host/device.h"
#include "engine/scene/per_run.h"
#include "engine/storage/saves.h"

namespace {

engine::PerRun<bool> isUpdatedVersion;

engine::SaveDocument& File() { return engine::Saves::Document(Version::File_Version); }
const std::string& Running() { return engine::Device::Info().appVersion; }

}  // namespace

void Version::Init() { isUpdatedVersion = File().TryGet<std::string>(Key_Version) != Running(); }
bool Version::IsUpdatedVersion() { return isUpdatedVersion; }

void Version::ResetUpdateVersion() {
  if (!isUpdatedVersion) return;
  isUpdatedVersion = false;
  File().Set(Key_Version, Running());
}

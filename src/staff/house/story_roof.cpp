/*
 * Fades a roof over the house in and out. Close and Open only set a flag. OnFrame compares it with
 * the opacity, waits for a fitting camera angle and then moves the opacity in steps through Show,
 * which alone writes `opacity_` and the materials. CloseAtOnce skips both the wait and the steps.
 */
#include "staff/house/story_roof.h"

#include "engine/graphics/camera.h"
#include "engine/graphics/renderer.h"
#include "staff/house/staff_manager.h"
#include "staff/house/staff_scene.h"

namespace {

constexpr float kFadingSpeed = 3;  // per second
// Sines of the angle at which the camera looks down. In normal play the sine is 0.77.
constexpr float kClosesBelow = 0.7f, kOpensAbove = 0.35f;

}  // namespace

Ref<StoryRoof> StoryRoof::Of(Ref<StaffScene> house) { return house->Object()->GetOrAdd<StoryRoof>(); }

void StoryRoof::Close() { isClosed_ = true; }

void StoryRoof::CloseAtOnce() {
  isClosed_ = true;
  Show(1);
}

void StoryRoof::OnWake() {
  const Ref<SceneObject> house = Need<StaffScene>()->houseTrans;
  leaf_ = house->NeedInChildren("剧情屋顶")->NeedInChildren("leaf");
  door_ = house->NeedContaining("交互_开关门_大门")->NeedChild("美术根节点");
}

void StoryRoof::OnFrame() {
  const float goal = isClosed_ ? 1 : 0;
  if (opacity_ == goal) return;
  // The forward vector points down, so its negated y is the sine of the downward angle. At 30
  // degrees it is 0.5, which lets either fade begin: below 0.7 for closing, above 0.35 for
  // opening.
  const float steepness = -StaffManager::Instance()->main_camera->Object()->Forward().y;
  // A fade that has begun runs to its end wherever the camera turns, or the roof could stay half
  // transparent.
  const bool isFading = opacity_ > 0 && opacity_ < 1;
  const bool begins = isClosed_ ? steepness < kClosesBelow : steepness > kOpensAbove;
  if (isFading || begins) Show(engine::MoveTowards(opacity_, goal, kFadingSpeed * Time::FrameSeconds()));
}

void StoryRoof::OnLateFrame() {
  if (opacity_ > 0 && door_) leaf_->SetLocalRotation(door_->LocalRotation());
}

void StoryRoof::Show(float opacity) {
  opacity_ = opacity;
  const Ref<SceneObject> roof = Need<StaffScene>()->houseTrans->NeedInChildren("剧情屋顶");
  roof->SetActive(opacity > 0);
  Need<StaffScene>()->btnTipsParent->SetActive(opacity < 1);  // or the signs would show in front of the wall
  for (engine::Renderer* part : roof->GetAllInChildren<engine::Renderer>(true)) {
    engine::Material& material = *part->OwnMaterial();
    material.shader = opacity < 1 ? engine::Shader::SeeThrough : engine::Shader::Solid;
    material.SetColour("_Color", Color().WithAlpha(opacity));
    part->castsShadow = opacity == 1;  // a shadow can't fade with the roof
  }
}

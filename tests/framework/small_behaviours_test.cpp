/*
 * Tries small components in a running engine, mostly by building objects from scene text, letting
 * frames or seconds pass and looking at the result. Checks on timing are made shortly before and
 * after the moment when something is due.
 */
#include "framework/small_behaviours.h"

#include "engine/cameras/virtual_camera.h"
#include "engine/host/device.h"
#include "engine/input/input.h"
#include "engine/physics/collider.h"
#include "flow/debug_tools.h"
#include "flow/fps_text.h"
#include "framework/framework_test.h"
#include "framework/tessel/alive_duration.h"
#include "framework/tessel/launch_coms.h"
#include "framework/tessel/src_on_obj_collider_event.h"

namespace {

using SmallBehavioursTest = FrameworkTest;

TEST_F(SmallBehavioursTest, LifetimesStartAnewWhenSetOrShownAgain) {
  const Ref<AliveDuration> timed = SceneObject::Create("timed")->Add<AliveDuration>()->setDuration(0.6f);
  const Ref<SceneObject> puff = Spawn(R"({"components": [{"type": "DestroyAfterTime"}]})");
  const Ref<SceneObject> burst = Spawn(
      R"({"components": [{"type": "ParticleEmitter", "loop": true, "rate": 50}, {"type": "OnceParticlePlayed"}]})");
  RunFor(0.5f);
  // The new duration counts from now: at 0.8 seconds the object is still there, at 0.88 it is
  // gone. Hiding and showing the puff starts its time anew in the same way.
  timed->setDuration(0.84f);
  puff->SetActive(false);
  puff->SetActive(true);
  RunFor(0.8f);
  EXPECT_TRUE(timed && puff);
  RunFor(0.08f);
  EXPECT_FALSE(timed);
  EXPECT_FALSE(puff);
  // The emitter loops, yet OnceParticlePlayed still removes its object.
  EXPECT_FALSE(burst);
}

TEST_F(SmallBehavioursTest, RelayPassesTriggersOnWithItsOwner) {
  SceneObject* pad = Spawn(R"({"components": [{"type": "BoxCollider", "trigger": true}]})");
  SceneObject* crate = Spawn(
      R"({"name": "crate", "components": [{"type": "BoxCollider"}, {"type": "RigidBody", "kinematic": true}]})");
  std::string heard;
  SrcOnObj_ColliderEvent* relay = pad->Add<SrcOnObj_ColliderEvent>()->SetObj(SceneObject::Create("owner"));
  const SrcOnObj_ColliderEvent::TriggerEventHandler note = [&](Collider* other, SceneObject* self) {
    heard += other->Object()->name + ">" + self->name + " ";
  };
  relay->triggerEnterHandlers += note;
  relay->triggerEnterHandlers += note;
  // Added twice and taken off once, the handler stays on one time, so "crate>owner" is heard once.
  // The second name is the owner's, not that of the pad that was touched.
  relay->triggerEnterHandlers -= note;
  relay->triggerExitHandlers += [&](Collider*, SceneObject*) { heard += "left"; };
  Frames(2);
  crate->SetPosition({9, 0, 0});
  Frames(2);
  EXPECT_EQ(heard, "crate>owner left");
}

TEST_F(SmallBehavioursTest, TheWheelZoomsFromTheCamerasOwnFieldOfView) {
  const auto* camera =
      Spawn(R"({"components": [{"type": "VirtualCamera", "fieldOfView": 60}, {"type": "PinchZoom"},
      {"type": "TouchCamaraAsync", "virtualCamera": "", "pinchCamera": ""}]})")
          ->Get<engine::VirtualCamera>();
  Frames(2);
  // Before the wheel turns, the zoom must not have put a value of its own in place of the camera's
  // 60.
  EXPECT_EQ(camera->fieldOfView, 60);
  engine::Input::FeedWheel(10);
  Frames(2);
  EXPECT_NEAR(camera->fieldOfView, 30, 0.01);
}

TEST_F(SmallBehavioursTest, FrameRateIsOffInAReleaseAndCountsDrawnFrames) {
  Frames();
  FpsText* fps = LaunchComs::GetCom<FpsText>();
  EXPECT_FALSE(fps->IsEnabled());
  fps->SetEnabled(true);
  // 0.04 seconds per picture is 25 pictures a second. Such a picture is played as two short
  // frames, so counting those would give about 50.
  for (int i = 0; i < 60; ++i) game->Advance(0.04f);
  EXPECT_NEAR(fps->curFps, 25, 0.1);
}

TEST_F(SmallBehavioursTest, TenQuickTapsFlipTheDebugFlag) {
  Src_GM* gm = SceneObject::Create("gm")->Add<Src_GM>();
  Frames();
  for (int i = 0; i < 9; ++i) gm->ClickGM();
  // The pause makes the first nine taps expire. Otherwise the second nine would already pass ten
  // and flip the flag too early.
  RunFor(3.1f);
  for (int i = 0; i < 9; ++i) gm->ClickGM();
  EXPECT_FALSE(*Src_GM::showGM);
  gm->ClickGM();
  EXPECT_TRUE(*Src_GM::showGM);
  EXPECT_TRUE(Logged("-----显示GM----- success"));
}

TEST_F(SmallBehavioursTest, DevicesAreRankedByProcessorsAndMemory) {
  // The first row earns the top level, 2, and the others change it. Less memory gives 1 and then
  // 0, and weak graphics hold the level down to 1 even with 9000 of memory. Four processors, or
  // the vendor 0x8086, give 0 although the rest is as in the first row.
  const struct {
    int vendor, processors, graphics, memory, level;
  } cases[] = {{0, 8, 6144, 8000, 2}, {0, 8, 6144, 6000, 1}, {0, 8, 6144, 3999, 0},     {0, 8, 2000, 9000, 1},
               {0, 8, 1024, 6000, 0}, {0, 4, 6144, 8000, 0}, {0x8086, 8, 6144, 8000, 0}};
  for (const auto& device : cases) {
    engine::Device::Info() = {.memoryMegabytes = device.memory,
                              .processorCount = device.processors,
                              .graphicsVendorId = device.vendor,
                              .graphicsMemoryMegabytes = device.graphics};
    // The difference of the pointers is the row's index, which names the failing case.
    EXPECT_EQ(DevicePerformanceUtil::GetDevicePerformanceLevel(), device.level) << &device - cases;
  }
}

}  // namespace

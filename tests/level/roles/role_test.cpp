/*
 * Drives the player with keys, paths and direct calls, and reads the outcome from positions, clip
 * names, cameras, audible sounds and what the step has heard. Every test starts with Begin,
 * because it fills the references used afterwards; expected distances follow from the speeds set
 * there, such as 3.6 units a second for walking. Time is run between a change and its check where
 * movement, blending or sound needs it. Some tests also switch global state, such as the sound
 * setting, the pause count and the build type.
 */
#include "level/roles/role_test.h"

#include "characters/src_camera_follow_role_move.h"
#include "characters/staff_ai_base.h"
#include "engine/animation/animator.h"
#include "engine/painting/paint_brush.h"
#include "level/looping_audio_player.h"
#include "level/pause_game.h"
#include "level/plot/src_level_node.h"
#include "state/game_config.h"
#include "state/save/game_data.h"
#include "state/tables/new_config.h"

using engine::BlendStyle;

TEST_F(RoleTest, TheStickMovesThePlayerUnlessSomethingHoldsHim) {
  Begin();
  EXPECT_AT(Place(), kSpawn);
  HoldKey("d");
  Frames();
  EXPECT_GT(Place().x, kSpawn.x) << "he must move in the same frame";
  EXPECT_NEAR(Walk("d", 1), kWalk, 0.1f);
  EXPECT_AT(player->Object()->Forward(), kRight);

  // Each holder has its own hold, and the player moves only when none is left. Setting and
  // clearing Pause therefore leaves the hold of LoseControll in place until GetControll lifts it.
  player->LoseControll();
  player->SetHold(ControlHolder::Pause, true);
  player->SetHold(ControlHolder::Pause, false);
  EXPECT_EQ(Walk("a", 0.3f), 0) << "the end of a pause must not release him from his work";
  player->GetControll();
  // 0.3 s at 3.6 units a second is 1.08, just over the limit.
  EXPECT_GT(Walk("a", 0.3f), 1);
  player->SetCutGrassWallControll(false);
  EXPECT_EQ(Walk("a", 0.3f), 0);
}

TEST_F(RoleTest, ThePlayerWalksOnWhenTheThumbMoves) {
  Begin();
  Walk("d", 0.3f);
  HoldKey("d");
  RunFor(0.3f);
  ASSERT_EQ(player->ani->StateName(), "walk_base");
  // One frame without a key imitates a thumb that shifts on the stick. The walk clip must bridge
  // that gap, while a release of 0.1 s has to end in the idle clip.
  ReleaseKey("d");
  Frames();
  HoldKey("d");
  for (int i = 0; i < 5; ++i) {
    EXPECT_EQ(player->ani->StateName(), "walk_base");
    EXPECT_GT(player->ani->Speed(), 0);
    Frames();
  }
  ReleaseKey("d");
  RunFor(0.1f);
  EXPECT_EQ(player->ani->StateName(), "idle_base");
}

TEST_F(RoleTest, ACompanionOnAPathIgnoresTheStick) {
  Begin();
  Src_PlayerControl* companion = AddFriend();
  RunFor(0.2f);
  companion->AIController->GoToTargetPosition({-4, 0, 1});
  // The player gets the same path as the companion, but only the companion may follow it. The key
  // moves him along z alone, so his unchanged x shows at the end that he never set off for x = -4.
  player->AIController->GoToTargetPosition({-4, 0, 1});
  Walk("w", 0.5f);
  EXPECT_TRUE(companion->isMoving());
  EXPECT_EQ(companion->ani->StateName(), "walk_base");
  RunFor(2);
  EXPECT_AT(Flat(companion->Object()->Position()), {-4, 0, 1}, 0.1f);
  EXPECT_EQ(companion->ani->StateName(), "idle_base");
  EXPECT_NEAR(Place().x, kSpawn.x, 0.01f);
}

TEST_F(RoleTest, CompanionsLineUpBehindHimWhicheverWayHeFaces) {
  Begin();
  Walk("d", 0.3f);
  // The places are offsets along the world's axes: he faces right, yet the rows still lie towards
  // negative z. Only the direction the companions look in is taken from him. Each row holds two,
  // and the second is wider and one unit further back.
  for (const Vec3 offset : {Vec3(0.5f, 0, -1), Vec3(-0.5f, 0, -1), Vec3(1.5f, 0, -2), Vec3(-1.5f, 0, -2)}) {
    const SceneObject* companion = AddFriend()->Object();
    EXPECT_AT(Flat(companion->Position()), Place() + offset);
    EXPECT_AT(companion->Forward(), kRight);
  }
  // A companion outside the formation isn't moved to a place, but it still joins the list: the
  // player, four in rows and this one make six.
  EXPECT_AT(AddFriend(false)->Object()->Position(), kZero);
  EXPECT_EQ(player->listPlayerAndEmployee.size(), 6u);
}

TEST_F(RoleTest, OnlyHisBodyEntersAreasAndOnlyUntilTheStepHasSucceeded) {
  Begin();
  // This extra trigger moves with the player and is on to show that it doesn't set off the area
  // before his body gets there. The area is 2 away, and the first walk covers only about 1.1.
  tools->sphereTriggerTrans->SetActive(true);
  props::Trigger("area", kSpawn + Vec3(2, 0.5f, 0));
  Walk("d", 0.3f);
  EXPECT_THAT(step->heard, IsEmpty());
  Walk("d", 0.8f);
  // The way back leads through the area again, but after success nothing more may be reported, so
  // the list keeps just one pair.
  step->isSuccess = true;
  Walk("a", 1);
  EXPECT_THAT(step->heard, ElementsAre("enter area", "exit area"));
}

TEST_F(RoleTest, WorkChangesClipAndSpeedForAsLongAsItKeepsComing) {
  Begin();
  driver->InitWorkTrigger("idle_base", "walk_work_polish");
  driver->InitWorkTime(0.1f);
  EXPECT_GT(driver->SuccessAnimTime(), 0.5f);
  HoldKey("w");
  Frames(3);
  // The clip's speed is the third value given to InitBaseSpeed: 3.6 / 3 = 1.2 while he walks.
  EXPECT_FLOAT_EQ(player->ani->Speed(), kWalk / 3);
  for (int i = 0; i < 20; ++i) {
    // Work lasts only 0.1 s after each call, so it has to be announced again in each frame to go
    // on.
    driver->EnterWorkState();
    Frames();
  }
  EXPECT_EQ(player->ani->StateName(), "移动_涂地");
  EXPECT_EQ(player->moveSpeed, kWork);
  // A new base speed given during work is stored but not used yet; it shows up as 5 once the work
  // has run out.
  driver->InitBaseSpeed(5, kTurn, 2);
  EXPECT_EQ(player->moveSpeed, kWork);

  PlayManager::instance->currentStepType = EnumGameStepType::砸家具;
  Frames();
  EXPECT_EQ(player->ani->Speed(), 1) << "the hammer must keep its own speed";
  RunFor(0.14f);
  EXPECT_EQ(player->moveSpeed, 5);
  RunFor(0.5f);
  EXPECT_EQ(player->ani->StateName(), "walk_base") << "the working pose must end soon after the work";
  ReleaseKey("w");
  Frames(4);
  EXPECT_EQ(player->ani->StateName(), "idle_base");
  EXPECT_EQ(player->ani->Speed(), 1);
}

TEST_F(RoleTest, BehindTheMowerHisFeetDontSlideAndTheDeckIsWhereItCuts) {
  Begin();
  tools->cutGrassLandArtObj->SetActive(true);
  HoldKey("w");
  RunFor(0.5f);
  const SceneObject* foot = player->Object()->FindInChildren("foot.L");
  // In a step one foot stands still on the ground, so its lowest speed should come close to 0. The
  // limit is 0.05 * 3.6 = 0.18 units a second; sliding feet would never get that slow.
  float slowest = kWalk;
  for (int i = 0; i < 40; ++i) {
    const Vec3 before = foot->Position();
    Frames();
    slowest = std::min(slowest, Length(Flat(foot->Position() - before)) / kFrame);
    EXPECT_AT(tools->cutGrassLandArtObj->Position(), tools->cutGrassLand->Position(), 0.03f);
  }
  EXPECT_LT(slowest, 0.05f * kWalk);
}

TEST_F(RoleTest, WalkingWorkingAndGuidingAllocateNothing) {
  Begin();
  AddFriend();
  tools->cutGrassLandArtObj->SetActive(true);
  tools->sphereTriggerTrans->SetActive(true);
  driver->InitWorkTrigger("idle_base", "walk_work_polish");
  const auto play = [this] {
    for (int i = 0; i < 30; ++i) {
      // Five frames of work alternate with five without, so the count covers the change of clip in
      // both directions.
      if (i % 10 < 5) driver->EnterWorkState();
      player->ArrowUse(Vec3(8, 0, 8), kZero, true);
      Frames();
    }
  };
  HoldKey("w");
  // The first run isn't counted: whatever is allocated once and then kept may be set up here.
  play();
  EXPECT_EQ(CountAllocations(play), 0);
}

TEST_F(RoleTest, TheArrowPointsTheWayUntilHeIsThere) {
  Begin();
  const SceneObject& arrow = *player->ArrowTrans;
  // The offset is relative to the spawn point, but next is a position in the world. ArrowUse is
  // called each time, so the answer belongs to the current arguments.
  const auto shows = [&](Vec3 offset, Vec3 next = kZero) {
    player->ArrowUse(kSpawn + offset, next, true);
    return arrow.IsActive();
  };
  EXPECT_FALSE(shows({1, 0, 0}));
  EXPECT_TRUE(shows({1.05f, 0, 0}));
  // Only the flat distance matters: the target's height of 3 affects neither the arrow's place,
  // one unit in front of the player, nor its direction.
  EXPECT_TRUE(shows({0, 3, -5}));
  EXPECT_AT(Flat(arrow.Position()), kSpawn - kForward);
  EXPECT_AT(arrow.Forward(), -kForward);
  EXPECT_AT(Flat(player->ArrowTargetTrans->Position()), kSpawn + Vec3(0, 0, -5));
  shows({4, 0, -4});
  // The target has swung by 45 degrees, but the arrow turns at 180 degrees a second and has had a
  // single frame's worth.
  EXPECT_NEAR(Angle(arrow.Forward(), -kForward), 180 * kFrame, 0.1f) << "small turns must be smooth";

  PauseGame::pauseGameViewNum = 1;
  EXPECT_FALSE(shows({5, 0, 0}));
  PauseGame::pauseGameViewNum = 0;

  player->LoseControll();  // from now on the arrow guides the pool cleaner's head
  const Vec3 head = Flat(tools->paintToolPool->Object()->Position());
  EXPECT_FALSE(shows(head - kSpawn + Vec3(0.3f, 0, 0)));
  // The target is to the right of the head and the next point to its left; the arrow must take its
  // direction from the next point.
  EXPECT_TRUE(shows(head - kSpawn + Vec3(0.5f, 0, 0), head - kRight * 3.f));
  EXPECT_AT(player->arrowLastDirection, -kRight);

  GameData::isGuideArrowOn = false;
  EXPECT_FALSE(shows({5, 0, 0}));
}

TEST_F(RoleTest, TheArrowDoesntFlickerNearItsTarget) {
  Begin();
  const auto showsAt = [&](float distance) {
    player->InitPosition(kSpawn - kForward * distance);
    Frames(2);
    player->ArrowUse(kSpawn, kZero, true);
    return player->ArrowTrans->IsActive();
  };
  // The same distance of 1.1 gives both answers, depending on what was shown before. The arrow
  // disappears at 0.9 and comes back only at 1.3, so small movements in between can't make it
  // blink.
  EXPECT_TRUE(showsAt(1.1f));
  EXPECT_FALSE(showsAt(0.9f));
  EXPECT_FALSE(showsAt(1.1f));
  EXPECT_TRUE(showsAt(1.3f));
  EXPECT_TRUE(showsAt(1.1f));
}

TEST_F(RoleTest, TheCameraFollowsSoftlyAndEachSwitchBringsItsOwnBlend) {
  Begin(EnumGameStepType::放家具);
  const SceneObject& eye = *mainCamera->Object();
  const Vec3 offset = eye.Position() - player->Object()->Position();
  EXPECT_NEAR(offset.y, 14, 0.1f);
  EXPECT_EQ(rig->VC_DiamondCar->fieldOfView, rig->VC_Player->fieldOfView + 7);

  Walk("d", 1);
  // The camera must lag behind a walking player, but by less than one unit; after two seconds at
  // rest it is back at its old offset.
  EXPECT_THAT(Place().x - eye.Position().x, testing::AllOf(testing::Gt(0.2f), testing::Lt(1.f)));
  RunFor(2);
  EXPECT_AT(eye.Position(), player->Object()->Position() + offset, 0.02f);
  EXPECT_AT(eye.EulerAngles(), {45, 0, 0}, 0.01f);

  // A reference, so the checks below see the blend that each switch puts in.
  const engine::CameraBlend& blend = rig->cameraBrain->defaultBlend;
  EXPECT_EQ(blend.style, BlendStyle::Cut);
  rig->ShowCleanPoolVcam(true);
  Frames();
  EXPECT_EQ(rig->cameraBrain->Leader(), rig->VC_CleanPool);
  EXPECT_TRUE(rig->cameraBrain->IsBlending());
  EXPECT_EQ(rig->lastVcamCatTime, 0.7f);
  // The way back uses the 0.7 s remembered from the last switch and then clears it, so the time
  // can't leak into a later one.
  rig->ShowPlayerVcam(false);
  EXPECT_EQ(blend.seconds, 0.7f);
  EXPECT_EQ(rig->lastVcamCatTime, 0);
  EXPECT_FALSE(rig->Vcam_CleanPool->IsActiveSelf());
}

TEST_F(RoleTest, AFollowerGlidesBackAfterTheFingerLetsGo) {
  Begin();
  auto* follower = props::Node("follower", kSpawn + Vec3(3, 5, -4))->Add<Src_CameraFollowRoleMove>();
  follower->initReadObj = follower->targetObj = player->Object();
  Walk("w", 0.5f);
  const Vec3 behind = Place() + Vec3(3, 5, -4);
  EXPECT_AT(follower->Object()->Position(), behind, 0.02f);
  // While the finger moves, the follower copies the main camera. After that it waits before
  // following again: not yet after 1 s, but by 2.1 s it is back at its offset from the player.
  follower->isFingerMove = true;
  RunFor(2);
  EXPECT_AT(follower->Object()->Position(), mainCamera->Object()->Position(), 0.01f);
  follower->isFingerMove = false;
  RunFor(1);
  EXPECT_FALSE(follower->canFollow);
  RunFor(1.1f);
  EXPECT_TRUE(follower->canFollow);
  EXPECT_AT(follower->Object()->Position(), behind, 0.02f);
}

TEST_F(RoleTest, TheSecondDriverPreparesAndPullsTheToolBackAtAWall) {
  Begin(EnumGameStepType::铲地板);
  auto* room = SceneObject::Create("room")->Add<Src_LevelNode>();
  room->halfRoomLength = room->halfRoomWidth = 4;
  // Without a garden the room comes from levelLogic. It is centred on the origin, so the wall in
  // front of the player is at z = 4, and he starts at z = 2.
  PlayManager::instance->gardenLogic = nullptr;
  PlayManager::instance->levelLogic = {room};
  auto* twin = player->Add<PlayerMoveAndAnimatorController>();
  twin->player = player;
  twin->ani = player->ani;
  // The second driver hasn't been through Prepare, so it borrows the first one's walking speeds,
  // for work too. The player only uses it once his own field points to it.
  twin->baseSpeeds = twin->workSpeeds = driver->baseSpeeds;
  twin->InitWorkTrigger("idle", "work", "appear");
  twin->InitWorkTime("work", "appear");
  player->playerMoveAndAnimatorController = twin;

  twin->EnterPrepareState();
  Frames();
  EXPECT_EQ(twin->lastAniName, "appear");
  ASSERT_TRUE(RunUntil([twin] { return twin->isWorking; }, 2));
  twin->time = 10;
  HoldKey("w");
  Frames(3);
  EXPECT_EQ(twin->lastAniName, "work");
  RunFor(0.3f);
  EXPECT_EQ(twin->lastAniName, "work_near");
  // Near the wall the tool comes back half a unit from its far position, along with the change to
  // the near clip.
  EXPECT_AT(tools->CleanerChecker->LocalPosition(), player->toolFarPos - kForward * 0.5f);
}

TEST_F(RoleTest, ALoopObeysTheSoundSettingAndTakesItsVibrationWithIt) {
  Begin();
  mainCamera->Add<engine::AudioListener>();
  auto* loop = Make(LoopingAudioPlayer::kTemplate)->Get<LoopingAudioPlayer>();
  loop->InitClip(NewConfig::data_GamePlayAudios().割草坪);
  // Called twice to show that the player gets one listener, not two. The camera's own is switched
  // off, so that just one hears the scene.
  loop->SetDampAndDis(LoopingAudioPlayer::AudioType::FountainFlow);
  loop->SetDampAndDis(LoopingAudioPlayer::AudioType::DogBark);
  EXPECT_EQ(player->Object()->GetAll<engine::AudioListener>().size(), 1u);
  EXPECT_FALSE(mainCamera->Need<engine::AudioListener>()->IsEnabled());

  loop->Play(true);
  // A second call while the loop plays must not add another voice, and after 5 s it must still be
  // sounding.
  loop->Play(true);
  RunFor(5);
  EXPECT_EQ(Sounding("割草坪"), 1);
  GameData::isSoundOn = false;
  loop->Play(true);
  RunFor(0.2f);
  EXPECT_EQ(Sounding("割草坪"), 0);

  // Clears the log first, so that only lines from the next second count. The pattern leaves out
  // the first letter and so fits both upper and lower case.
  const auto vibrates = [this] {
    logLines.clear();
    RunFor(1);
    return Logged("ibrat");
  };
  loop->PlayAndVibrate(true);
  EXPECT_FALSE(vibrates());
  GameData::isSoundOn = GameData::isVibrateOn = true;
  loop->PlayAndVibrate(true);
  EXPECT_TRUE(vibrates());
  // The vibration must end with the object that started it, without any call to stop.
  DestroyNow(loop->Object());
  EXPECT_FALSE(vibrates());
}

TEST_F(RoleTest, ClipsCallForSoundsAndOnlyDinosaursIgnoreTheSetting) {
  Begin();
  const auto play = [this] {
    Spawn(R"({"at": [1, 0, 3], "components": [{"type": "AnimationEvent"}, {"type": "AnimationEvent_Dino"},
      {"type": "ClipPlayer", "clip": "a",
       "motion": {"tracks": {"a": {"length": 1, "events": {"Box_Open": 0.1, "DinoRoar_Trex": 0.1}}}}}]})");
    RunFor(0.2f);
    return std::pair(Sounding("宝箱开启"), Sounding("特殊任务_恐龙_吼声_霸王龙"));
  };
  EXPECT_EQ(play(), std::pair(1, 1));
  // Gives the first round of sounds time to end, since play() counts everything audible, not just
  // what it has started.
  RunFor(5);
  GameData::isSoundOn = false;
  EXPECT_EQ(play(), std::pair(0, 1));
}

TEST_F(RoleTest, TheStickMovesNoCompanionAndNobodyTreadsBehindAView) {
  Begin();
  Src_PlayerControl* companion = AddFriend();
  RunFor(0.2f);
  // With its own control off, the companion could only be moved by the stick, which must not reach
  // it.
  companion->AIController->SetOpenAI(false);
  const Vec3 place = Flat(companion->Object()->Position());
  HoldKey("w");
  RunFor(0.3f);
  EXPECT_AT(Flat(companion->Object()->Position()), place);

  // The key is still held from above. A hold for work leaves the walk clip running, but a pause,
  // added on top of it, must show him standing.
  for (const auto& [holder, clip] :
       {std::pair{ControlHolder::Work, "walk_base"}, {ControlHolder::Pause, "idle_base"}}) {
    player->SetHold(holder, true);
    Frames(2);
    EXPECT_EQ(driver->lastAniName, clip);
  }
}

TEST_F(RoleTest, TheVideoAndTheAutomaticTestHaveTheirOwnSpeeds) {
  Begin();
  driver->SetMoveSpeedByVideo(5, 1);
  EXPECT_NEAR(Walk("d", 0.5f), 2.5f, 0.15f);
  GameConfig::instance->buildType = EBuildType::AutoTest;
  driver->SetPlayerSpeed();
  // 5 units in half a second: the automatic test runs at 10 units a second.
  EXPECT_NEAR(Walk("a", 0.5f), 5, 0.3f);
}

TEST_F(RoleTest, EachCloseUpIsTheOnlyActiveCameraAndShowsItsTarget) {
  Begin();
  SceneObject* target = props::Node("target", kSpawn + Vec3(4, 0, 3));
  const std::pair<SceneObject*, std::function<void()>> closeUps[] = {
      {rig->Vcam_GameTask_Flower, [&] { rig->ChangeFlowerCameraTarget2(target); }},
      {rig->Vcam_GameTask_SleepMan, [&] { rig->ChangeSleepManCameraTarget(target); }},
      {rig->Vcam_CutGrass_Vertical, [&] {
         rig->ChangeCutGrassVerticalVcamTarget(target);
         rig->ShowCutGrassVertical(true);
       }}};
  for (const auto& [camera, show] : closeUps) {
    SCOPED_TRACE(camera->name);
    show();
    RunFor(3);
    EXPECT_EQ(rig->cameraBrain->Leader()->Object(), camera);
    EXPECT_EQ(rig->Object()->GetAllInChildren<engine::VirtualCamera>().size(), 1u);
    // The screen position is divided by the picture's size, so (0.5, 0.5) is the centre; the
    // target may be at most a quarter of the picture away from it.
    const Vec2 seen = Vec2(mainCamera->WorldToScreen(target->Position())) / mainCamera->PixelSize();
    EXPECT_LT(glm::distance(seen, Vec2(0.5f)), 0.25f);
  }
  rig->ChangeCutGrassVerticalVcamTarget_BeforeShowPlayer();
  EXPECT_TRUE(rig->VC_CutGrass_Vertical->follow);
}

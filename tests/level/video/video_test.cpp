/*
 * Plays a day as a video build, in which a button in the upgrade area brings the next tool without
 * any purchase. Each row of the table walks the player into the area, presses the button until the
 * last stage, then leaves the area and works on until the day can be finished. The stage count in
 * a row drives both the presses and the expected labels, so it must agree with the stages that
 * TestVideoManager offers.
 */
#include "level/roles/role_tools_data.h"
#include "level/upgrades/upgrade_manager.h"
#include "level/video/test_video_manager.h"
#include "level/video/view_video_ui.h"
#include "support/day_test.h"

namespace {

// The stage the player begins with is counted in `stages`, so 5 means four presses.
struct Filmed {
  const char* name;
  int day;
  Ref<SceneObject> RoleHandTools::* tool;  // null if every stage has the same one
  int stages;
  bool endsOnACart;
};

class VideoBuild : public DayTest, public testing::WithParamInterface<Filmed> {};

TEST_P(VideoBuild, EachPressInTheAreaBringsTheNextToolAndTheWorkGoesOn) {
  const Filmed& row = GetParam();
  // Set before the scene is opened, so that whatever reads it during loading already sees the
  // video build.
  GameConfig::buildTypeOfRun = EBuildType::Video;
  OpenScene("GameScene");
  MainGameScene::instance->Chapter = row.day;
  ASSERT_TRUE(RunUntil([] { return GameManager::gameStart(); }, kMaxLoadSeconds));
  ASSERT_TRUE(HearGreeting());
  ASSERT_TRUE(WorkUntil([] { return !Player().isOutControll(); }));
  const TestVideoManager& video = *TestVideoManager::Instance();
  const RoleToolsData& tools = *Player().roleToolsField;
  // Kept from the start, so that the check at the end concerns the model the player began with,
  // whatever RoleModel refers to by then.
  const Ref<SceneObject> onFoot = tools.RoleModel;
  const Vec3 start = Player().Object()->Position();
  EXPECT_FALSE(TapOn("levelUp"));

  const Vec3 area = UpgradeManager::Instance()->addToolsTriggerObj->Position();
  // Walks along z until that distance is at most 0.5, then along x. With an offset of (3, 0, -2)
  // the player goes down first and then right. The loop ends when the area's camera comes on, or
  // after 100 steps of 0.2 s.
  for (int step = 0; step < 100 && !video.videoVcamObj->IsActive(); step++) {
    const Vec3 offset = area - Player().Object()->Position();
    Walk(std::abs(offset.z) > 0.5f ? (offset.z > 0 ? "up" : "down") : (offset.x > 0 ? "right" : "left"),
         0.2f);
    DayBot::ClosePopUp();
  }
  RunFor(1);
  ASSERT_TRUE(video.videoVcamObj->IsActive());
  for (int stage = 1; stage < row.stages; stage++) {
    const Ref<SceneObject> before = row.tool ? tools.*row.tool : nullptr;
    EXPECT_FALSE(video.JudgeUpgradeMax());
    ASSERT_TRUE(TapOn("levelUp"));
    RunFor(0.3f);
    // The former tool may be hidden or destroyed. A Ref to a destroyed object tests as null, and
    // so does the one taken for a row without a tool.
    EXPECT_FALSE(before && before->IsActive()) << stage;
    EXPECT_EQ(Player().capacity, video.playerCapacityList[stage]);
    if (stage == 2 || video.JudgeUpgradeMax()) KeepPicture(Concat("Video_", row.name, "_", stage));
  }
  // At the last stage the key must not raise the count any more: with 5 stages it stays at 4 and
  // the label says "Level 5".
  HoldKey("space");
  Frames();
  EXPECT_EQ(video.upgradeCount, row.stages - 1);
  EXPECT_EQ(video.videoUI->levelUpText->GetText(), Concat("Level ", row.stages));
  EXPECT_EQ(onFoot->IsActive(), !row.endsOnACart);

  // Putting the player back at the start takes him out of the area, which must end its camera and
  // its panel before the work goes on.
  Player().InitPosition(start);
  RunFor(0.2f);
  EXPECT_FALSE(video.videoVcamObj->IsActive() || video.videoUI->Object()->IsActive());
  TakeTheStick();
  EXPECT_TRUE(WorkUntil([] { return Step().progress > 0.1f; }, 90)) << Where();
  EXPECT_TRUE(PressFinish());
}

// The last argument names each test after its row. GoogleTest accepts only letters, digits and
// underscores there, and no name twice.
INSTANTIATE_TEST_SUITE_P(Kinds, VideoBuild,
                         testing::Values(Filmed{"lawn", 1, &RoleHandTools::cutGrassLandArtObj, 5, true},
                                         Filmed{"garbage", 2, &RoleHandTools::vacuumPortObj, 5, true},
                                         Filmed{"hedge", 7, &RoleHandTools::cutGrassWallArtObj, 3, false},
                                         Filmed{"shrubs", 4, &RoleHandTools::cutGrassBushArtObj, 3, false},
                                         Filmed{"polish", 8, &RoleHandTools::scrubberObj, 5, true},
                                         Filmed{"old_floor", 14, &RoleHandTools::mopObj, 5, true},
                                         Filmed{"cement", 15, nullptr, 5, false}),
                         [](const auto& info) { return std::string(info.param.name); });

}  // namespace

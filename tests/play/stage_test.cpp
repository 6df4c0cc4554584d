// The opening and closing views of a day, on three screens. tools/stage_sheets saves them as pictures for
// people to look at.
#include "engine/assets/content.h"
#include "engine/graphics/camera.h"
#include "engine/graphics/renderer.h"
#include "engine/host/screen.h"
#include "engine/particles/particle_emitter.h"
#include "level/challenges/game_task_com_house_master_trigger.h"
#include "level/companions/ai_dog_behaviours.h"
#include "level/dinosaur_park/spec_level_views.h"
#include "level/layer_manager.h"
#include "level/plot/src_garden_logic.h"
#include "level/roles/src_virtual_camera_node.h"
#include "state/spec_level_handle.h"
#include "support/covers.h"
#include "support/day_test.h"
#include "support/frame_budget.h"

namespace {

constexpr float kHerosHeight = 1.72f;              // including the cap
constexpr float kFace = 1.15f, kDogsFace = 0.75f;  // above the ground
constexpr float kHeadRadius = 0.17f, kAnkle = 0.15f;

struct Device {
  const char* name;
  int width, height;
  float sheet;  // how far down the screen the result view begins, as a share of the height
};
constexpr Device kDevices[] = {
    {"tall phone", 1080, 2400, 0.685f}, {"phone", 1080, 1920, 0.58f}, {"tablet", 1536, 2048, 0.6f}};

// One person or dog in the view. The body belongs to the scene, so a figure must not be kept
// beyond a relaunch.
struct Figure {
  const SceneObject* body;
  float face;

  // The face lies a little before the body's axis: a person at (1, 0, 2) who looks along z has it
  // at (1, 1.15, 2.2).
  Vec3 Face() const { return body->Position() + kUp * face + body->Forward() * 0.2f; }
};

struct Staged {
  int day;
  bool withParty;
};

// Measures the greeting and the photo through the main camera: how large the player is, and
// whether faces and feet can be seen. The figures are collected anew for each check, so they
// follow the scene as it is at that moment.
class StageTest : public DayTest {
 protected:
  static std::vector<Figure> Figures() {
    const auto* owner =
        LayerManager::Instance()->RopeLayer->GetInChildren<GameTaskCom_HouseMasterTrigger>(true);
    // The owner comes first, then the player's list in its own order. The tests that compare two
    // frames rely on the same index meaning the same figure.
    std::vector<Figure> figures{{owner->Object(), kFace}};
    for (const Ref<Src_PlayerControl>& role : Player().listPlayerAndEmployee)
      figures.push_back({role->Object(), role->relationship == ERelationship::Dog ? kDogsFace : kFace});
    return figures;
  }

  // The point's distance from the top of the screen, as a share of its height.
  static float FromTop(Vec3 point) {
    // Screen heights count from the bottom, so a point at 1440 of 1920 is 0.25 from the top.
    return 1 - engine::Camera::Main()->WorldToScreen(point).y / engine::Screen::Size().y;
  }

  // Lowest is the share of the screen's height above which the faces must lie, for instance where
  // the result view begins. Each face is tested against other heads, flying particles and the
  // remaining scenery.
  void ExpectFacesInView(float lowest) {
    const Vec3 lens = engine::Camera::Main()->Object()->Position();
    const std::vector<Figure> figures = Figures();
    for (const Figure& figure : figures) {
      const Vec3 face = figure.Face();
      SCOPED_TRACE(Concat(figure.body->Path(), " at ", figure.body->Position()));
      // Allows a turn of up to about 78 degrees away from the camera; height is left out, because
      // the camera looks down.
      EXPECT_GT(glm::dot(figure.body->Forward(), Normalise(Flat(lens - face))), 0.2f) << "turns his back";
      const Vec3 shown = engine::Camera::Main()->WorldToScreen(face);
      EXPECT_TRUE(shown.x > 0 && shown.x < engine::Screen::Size().x) << "is out of view";
      EXPECT_LT(FromTop(face), lowest);
      for (const Figure& other : figures) {
        const Vec3 direction = Normalise(face - lens), head = other.body->Position() + kUp * other.face;
        // How far along the line of sight the other head lies.
        const float depth = glm::dot(head - lens, direction);
        // The other head counts if it is nearer to the camera by more than a head's radius. With
        // the face 10 away, a head at depth 8 counts and one at 9.9 does not.
        const bool isBefore = other.body != figure.body && depth < Distance(lens, face) - kHeadRadius;
        // At that depth the line of sight must pass the head by more than its radius: 0.1 beside
        // it hides the face, 0.3 does not.
        if (isBefore) EXPECT_GT(Distance(lens + direction * depth, head), kHeadRadius) << other.body->Path();
      }
      for (const auto* emitter : Step().Object()->GetAllInChildren<engine::ParticleEmitter>()) {
        EXPECT_TRUE(std::ranges::none_of(emitter->Particles(),
                                         [&](const auto& bit) {
                                           // A particle offends if it is on the camera's side of
                                           // the face and at the height of the head on the screen,
                                           // wherever it is across the width. FromTop grows
                                           // downwards, so the upper edge of the head gives the
                                           // smaller number.
                                           return glm::dot(bit.position - face, lens - face) > 0 &&
                                                  FromTop(bit.position) > FromTop(face + kUp * kHeadRadius) &&
                                                  FromTop(bit.position) < FromTop(face - kUp * kHeadRadius);
                                         }))
            << emitter->Object()->name << " flies in front of the faces";
      }
      for (const engine::Renderer* thing : engine::Renderer::All()) {
        // People and dogs are left out here, because their heads were compared above.
        if (!thing->GetInParents<Src_BaseRoleControl>() &&
            !thing->GetInParents<GameTaskCom_HouseMasterTrigger>() && Covers(*thing, lens, face))
          ADD_FAILURE() << thing->Object()->Path() << " hides the face";
      }
    }
  }

  // Looks for scenery before the feet. The line ends at the ankle rather than on the ground, where
  // the ground itself could cover it.
  void ExpectWholeFigures() {
    const Vec3 lens = engine::Camera::Main()->Object()->Position();
    for (const Figure& figure : Figures()) {
      for (const engine::Renderer* thing : engine::Renderer::All()) {
        if (!thing->GetInParents<Src_BaseRoleControl>() &&
            !thing->GetInParents<GameTaskCom_HouseMasterTrigger>() &&
            Covers(*thing, lens, figure.body->Position() + kUp * kAnkle))
          ADD_FAILURE() << thing->Object()->Path() << " hides the feet of " << figure.body->Path();
      }
    }
  }

  void ExpectAPhoto() {
    ExpectWholeFigures();  // on the screen that the photo was arranged for
    for (const Device& device : kDevices) {
      SCOPED_TRACE(Concat("result on a ", device.name));
      engine::Screen::SetSize(device.width, device.height);
      // Lets the camera and the views answer to the new screen before anything is measured. The
      // last device's size stays set afterwards.
      Frames(2);
      ExpectHerosSize(0.18f, 0.27f);
      ExpectFacesInView(device.sheet);
    }
  }

  // Both limits are shares of the screen's height. Feet at 0.6 and cap at 0.35 from the top give
  // 0.25, which fits the photo's range of 0.18 to 0.27.
  void ExpectHerosSize(float least, float most) {
    const Vec3 feet = Player().Object()->Position();
    const float size = FromTop(feet) - FromTop(feet + kUp * kHerosHeight);
    EXPECT_GT(size, least);
    EXPECT_LT(size, most);
  }
};

// A class of its own, so that the tests on StageTest run once and not for each day and party.
class Stage : public StageTest, public testing::WithParamInterface<Staged> {};

TEST_P(Stage, ShowsAllFacesUncovered) {
  ASSERT_TRUE(OpenDay(GetParam().day, GetParam().withParty ? Party::Everybody : Party::Alone));
  const FrameBudget budget;
  ASSERT_TRUE(RunUntil([] { return Player().metRoomMaster; }, 8)) << "he walks to the owner for too long";
  RunFor(0.6f);  // on some days the camera later turns to a challenge
  for (const Device& device : kDevices) {
    SCOPED_TRACE(Concat("greeting on a ", device.name));
    engine::Screen::SetSize(device.width, device.height);
    Frames(2);
    KeepPicture(
        Concat("greeting_", GetParam().day, GetParam().withParty ? "_party_" : "_alone_", device.width));
    ExpectHerosSize(0.2f, 0.3f);
    ExpectFacesInView(0.75f);
  }
  engine::Screen::SetSize(FrameBudget::kWidth, FrameBudget::kHeight);  // the budget assumes a phone's screen
  // The greeting is seen through this camera, and work can begin only after it is switched off.
  EXPECT_TRUE(RunUntil([] { return !Level().cameraNode->Vcam_Result->IsActive(); }, 4))
      << "nobody could begin to work";

  RunFor(2);
  // Ends the day directly, without any work, since the photo is all that matters here.
  Step().Success();
  ASSERT_TRUE(RunUntil([] { return Result() != nullptr; }));
  RunFor(1);
  ExpectAPhoto();
}

// Nobody may jump to his place in the photo, wherever he was before, or walk through somebody else.
TEST_F(StageTest, EverybodyLeapsIntoThePhoto) {
  constexpr float kFastest = 25;  // metres per second
  constexpr float kInside = 0.3f;
  ASSERT_TRUE(OpenDay(1, Party::Everybody));
  ASSERT_TRUE(PassGreeting());
  Vec3 place{-5, 0, 22};
  for (const Ref<Src_PlayerControl>& role : Player().listPlayerAndEmployee) {
    // Lines everybody up in a row, so that nobody is in his place for the photo by chance.
    place += kRight;
    role->Object()->SetPosition(place);
  }
  Step().Success();
  std::vector<Vec3> places;
  while (!Result()) {
    // Moves the last frame's places to before and starts an empty list. In the first round before
    // is empty, so nothing is compared.
    const std::vector<Vec3> before = std::exchange(places, {});
    for (const Figure& figure : Figures()) places.push_back(figure.body->Position());
    for (size_t i = 0; i < before.size(); ++i) {
      // At 60 frames per second nobody may move more than about 0.42 in one frame.
      ASSERT_LT(Distance(places[i], before[i]), kFastest * Time::FrameSeconds()) << Figures()[i].body->Path();
      for (size_t j = 0; j < before.size(); ++j) {
        // Tests a moving figure against one that has not moved at all since the last frame; two
        // that both move are not compared.
        if (places[j] == before[j] && places[i] != before[i])
          EXPECT_GT(Length(Flat(places[i] - places[j])), kInside) << Figures()[i].body->Path() << " in " << j;
      }
    }
    Frames(1);
  }
  ExpectAPhoto();
}

TEST_F(StageTest, NobodyGathersLitterWhileTheOwnerGreets) {
  ASSERT_TRUE(OpenDay(17, Party::Everybody));  // litter lies around their feet
  // Counted before the meeting, so that a piece taken on the way to the owner would be noticed
  // too.
  const size_t pieces = Step().WaitCollectedItems.size();
  ASSERT_TRUE(MeetOwner());
  RunFor(1);
  EXPECT_EQ(Step().WaitCollectedItems.size(), pieces);
  LetHimWork();
  // Shows that the litter can be gathered at all, without which the check during the greeting
  // would prove little.
  EXPECT_TRUE(WorkUntil([&] { return Step().WaitCollectedItems.size() < pieces; }, 20));
}

TEST_F(StageTest, ADayIsAlsoPaidWithoutTheFileThatArrangesItsPhoto) {
  // One plan is empty, the other has a result section without places for the dogs or anything
  // else.
  for (const char* plan : {"{}", R"({"result": {"dogs": []}})"}) {
    SCOPED_TRACE(plan);
    ASSERT_TRUE(OpenDay(1, Party::Everybody, [&] { engine::SetContent("look/stage.json", plan); }));
    ASSERT_TRUE(MeetOwner());
    const Vec3 place = Player().Object()->Position();
    Step().Success();
    ASSERT_TRUE(RunUntil([] { return Result() != nullptr; }));
    // With nothing arranged the player has to stay about where he was, and the camera near him.
    EXPECT_LT(Distance(Player().Object()->Position(), place), 2);
    EXPECT_LT(Distance(engine::Camera::Main()->Object()->Position(), place), 20);
    Relaunch();
  }
}

TEST_F(StageTest, AParkOpensAndClosesBeforeItsGate) {
  ASSERT_TRUE(OpenDay(18, Party::Everybody, [] { SpecLevelHandle::s_canEnter = true; }));
  const FrameBudget budget;
  ASSERT_TRUE(RunUntil([] { return UI::getView<View_SpecLevel_GameplayTips>() != nullptr; }, 8));
  RunFor(10);  // the player reads the rules, which cover the greeting
  UI::destroyView<View_SpecLevel_GameplayTips>();
  RunFor(1);
  KeepPicture("park_greeting");
  ExpectHerosSize(0.2f, 0.3f);
  ExpectFacesInView(0.75f);

  Step().progress = 1;
  Step().Success();
  RunFor(3);
  KeepPicture("park_result");
  ExpectAPhoto();
}

TEST_F(StageTest, ThePartyRunsInAndDoesNotSlide) {
  constexpr float kFastest = 6.5f;  // units per second
  constexpr float kSettled = 0.6f;  // seconds after the player's arrival
  ASSERT_TRUE(OpenDay(5, Party::Everybody));
  Frames(5);  // until everybody has been put in his starting place
  std::vector<Vec3> places;
  // The clock stands still until the player has met the owner, so the loop covers the whole run
  // and 0.6 seconds beyond it.
  for (float seconds = 0; seconds < kSettled; seconds += Player().metRoomMaster ? Time::FrameSeconds() : 0) {
    const std::vector<Vec3> before = std::exchange(places, {});
    for (const Figure& figure : Figures()) places.push_back(figure.body->Position());
    // At 60 frames per second this allows about 0.11 per frame.
    for (size_t i = 0; i < before.size(); ++i)
      ASSERT_LT(Distance(places[i], before[i]), kFastest * Time::FrameSeconds()) << Figures()[i].body->Path();
    Frames(1);
  }
}

TEST_F(StageTest, DogsLeaveTheirWorkForThePhoto) {
  const auto dogs = [] {
    std::vector<const AICom_DogAniBehaviour*> found;
    for (const Ref<Src_PlayerControl>& role : Player().listEmployee) {
      if (const auto* dog = role->Get<AICom_DogAniBehaviour>()) found.push_back(dog);
    }
    return found;
  };
  for (const int day : {8, 9, 10}) {  // the dogs scrub, dig and water
    SCOPED_TRACE(day);
    ASSERT_TRUE(OpenDay(day, Party::Everybody));
    LetHimWork();
    // Waits until at least one dog is really at work, so that the photo has something to
    // interrupt.
    ASSERT_TRUE(WorkUntil([&] { return std::ranges::any_of(dogs(), &AICom_DogAniBehaviour::IsActing); }, 40));
    Step().Success();
    ASSERT_TRUE(RunUntil([] { return Result() != nullptr; }));
    // Looks six times, half a second apart, because a dog might take up its work again after the
    // view has opened.
    for (float seconds = 0; seconds < 3; seconds += 0.5f) {
      RunFor(0.5f);
      for (const AICom_DogAniBehaviour* dog : dogs()) {
        EXPECT_FALSE(dog->IsActing()) << dog->Object()->Path();
        // Nothing may still fly from a dog's work, even after the dog itself has stopped.
        for (const auto* emitter : dog->Object()->GetAllInChildren<engine::ParticleEmitter>())
          EXPECT_TRUE(emitter->Particles().empty()) << emitter->Object()->Path();
      }
    }
    Relaunch();
  }
}

TEST_F(StageTest, ShrubsThatNobodyTrimmedAreTrimmedInThePhoto) {
  ASSERT_TRUE(OpenDay(4));
  ASSERT_TRUE(MeetOwner());
  // Finished straight after the greeting, so the shrubs are still untrimmed when the photo is
  // arranged.
  Step().Success();
  RunFor(1.5f);
  for (const SceneObject* shrub : Step().gardenLogic->currStepTs->NeedChild("shrubs")->Children()) {
    // The shrub itself must stay visible; hiding it altogether would also remove its uncut part.
    EXPECT_TRUE(shrub->Need<engine::Renderer>()->IsEnabled()) << shrub->name;
    EXPECT_FALSE(shrub->NeedChild("uncut")->IsActive()) << shrub->name;
  }
}

// A player whose thumb is down from the start walks off as soon as he has met the owner.
TEST_P(Stage, DoesNotHoldUpAPlayerWhoWantsToWork) {
  ASSERT_TRUE(OpenDay(GetParam().day, GetParam().withParty ? Party::Everybody : Party::Alone));
  const Vec2 thumb = engine::Screen::Size() * Vec2(0.5f, 0.3f);
  // The thumb goes down before the meeting and is not lifted until he has walked, so the held
  // touch must take effect without a new one.
  Press(thumb);
  for (const float distance : {12, 200}) DragTo(thumb + Vec2(distance, 0));
  ASSERT_TRUE(WorkUntil([] { return Player().beginWork; }, 12));
  const Vec3 start = Player().Object()->Position();
  RunFor(0.5f);
  EXPECT_GT(Distance(Player().Object()->Position(), start), 0.5f);
  EXPECT_FALSE(Level().cameraNode->Vcam_Result->IsActive());
  Release();
  // Opens and closes the settings, which shows that buttons answer again after the greeting. The
  // second tap is tried only if the first one found its button.
  EXPECT_TRUE(TapOn("gear") && TapOn("Panel_Setting/close"));
  // The greeting must leave nobody unable to move, neither the player nor his party.
  for (const Ref<Src_PlayerControl>& role : Player().listPlayerAndEmployee)
    EXPECT_FALSE(role->IsFrozen()) << role->Object()->Path();
}

// Gives 64 cases: days 1 to 32, each first alone and then with the party.
std::vector<Staged> AllDays() {
  std::vector<Staged> days;
  for (int day = 1; day <= 32; ++day) {
    for (const bool withParty : {false, true}) days.push_back({day, withParty});
  }
  return days;
}

// The names, such as Day7WithParty, must differ from case to case and contain nothing but letters,
// digits and underscores.
INSTANTIATE_TEST_SUITE_P(, Stage, testing::ValuesIn(AllDays()), [](const auto& info) {
  return Concat("Day", info.param.day, info.param.withParty ? "WithParty" : "Alone");
});

}  // namespace

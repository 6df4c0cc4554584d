// Plays each shipped story by finger in its own house.
#include <fstream>
#include <set>

#include "app/day_bot.h"
#include "engine/assets/content.h"
#include "engine/host/screen.h"
#include "engine/interface/canvas.h"
#include "engine/interface/text.h"
#include "staff/people/staff_animator_controller.h"
#include "staff/people/staff_pet_ctr.h"
#include "staff/views/staff_ui_button_down_prop.h"
#include "state/save/item_data_system.h"
#include "state/tables/tables.h"
#include "support/continuity.h"
#include "support/frame_budget.h"
#include "support/story_test.h"

namespace {

using engine::Rect;
using engine::Screen;

// One row is one test parameter. The name is also the end of the prefab's name, as in 剧情_4.prefab,
// by which the last test finds files without a row.
struct Story {
  std::string name;
  int day = 9, house = 1;
  const char* unlocks = nullptr;  // the feature that the story's task has unlocked by then
  const char* opens = nullptr;    // a control in the window that the story's last tap opens

  // Numbered stories start by themselves when the player enters on their day. The others have to
  // be created by name.
  bool IsNumbered() const { return name.size() == 1; }
};
// The test names are made from this output, so each name must be unique and consist of letters and
// digits.
void PrintTo(const Story& story, std::ostream* out) { *out << story.name; }

// The order counts: IsAfterTheDogs compares positions, so a story in which the player already has
// the dog belongs below AdoptOnePet.
const Story kStories[] = {
    {"1", 1},
    {"2", 2},  // story 3 begins as soon as it ends
    {"4", 3},
    {"GirlfriendArrives", 9, 1, EFunction::女友系统},
    {"UnlockGameShop", 9, 1, EFunction::商城系统, "window/close"},
    {"AdoptOnePet", 9, 1, EFunction::宠物系统},
    {"MultiBenifitMoney", 9, 1, EFunction::钞票翻倍增益系统, "window/free"},
    {"ReadyToHouse2", 9, 1},
    {"FirstEnterHouse2", 9, 2},
    {"UnlockSkinMix", 9, 2, EFunction::皮肤兑换系统},
    {"SpecialLevel", 9, 2, EFunction::活动关卡系统, "Special_Order_Panel/close"},
    {"GetAdsCoupon", 9, 3, EFunction::广告券系统},
    {"ReadyToHouse3", 9, 2},
    {"FirstEnterHouse3", 9, 3},
    {"ReadyToHouse4", 9, 3},
    {"FirstEnterHouse4", 9, 4},
};

// Whether the player already has his dog at this point.
bool IsAfterTheDogs(const Story& story) {
  const auto placeOf = [](std::string_view name) { return std::ranges::find(kStories, name, &Story::name); };
  // The comparison is strict, so the adoption itself still starts without a dog, while
  // FirstEnterHouse2 has one.
  return placeOf(story.name) > placeOf("AdoptOnePet");
}

// From wide to narrow: tests pick them by index.
constexpr glm::ivec2 kScreens[] = {{1536, 2048}, {1080, 1920}, {1080, 2400}};
// A story that started over would keep the loops tapping forever. They give up at the twentieth
// beat.
constexpr int kMostBeats = 20;
constexpr uint64_t kGold = 210;
constexpr float kHeadTop = 1.5f;
constexpr float kBodyWidth = 0.7f;
constexpr float kBesideDog = 0.35f;  // the dog may pass this close
constexpr float kLeafWidth = 1.2f;
constexpr float kBesideDoor = 0.2f;
// Whoever stands further from the speaker than this may be out of the picture.
constexpr float kWithinEarshot = 2.6f;
constexpr float kUntilAllIsBack = 1.5f;
constexpr float kUnnoticed = 0.01f;   // share of the view
constexpr float kHeadsApart = 0.65f;  // metres, as seen at the speaker's distance
constexpr float kHeadsWithin = 0.4f;  // of the screen's width, from its middle

// Starts at infinity, so the first measurement replaces it, and a story without a dog passes its
// check unmeasured.
struct Gap {
  float metres = INFINITY;
  std::string between;
};

class EveryStory : public StoryTestBase, public testing::WithParamInterface<Story> {
 protected:
  // Gives the player everything that a player usually has by the story's day, and furnishes the rooms unless
  // the player is just moving in.
  void Arrive() {
    const Story& story = GetParam();
    NewSave(story.day, kGold);
    // Numbered stories come before companion, dog and other houses, so entering is enough and also
    // starts them.
    if (story.IsNumbered()) return EnterWithStories();
    if (story.unlocks != EFunction::女友系统 && hasCompanion_)
      StaffSaveData::SaveFunctionUnlock(EFunction::女友系统);
    // The flags let a test leave out companion or dog. They must be set before Arrive, which alone
    // reads them for the save.
    if (IsAfterTheDogs(story) && hasPet_) StaffSaveData::UnlockRolePets(102);
    for (int house = 2; house <= story.house; ++house) StaffSaveData::AddUnlockHouseList(house);
    // Saved before entering, because the house is chosen from the save.
    StaffSaveData::SaveCurrentHouseId(story.house);
    EnterWithStories();
    if (!story.name.starts_with("FirstEnter")) {
      for (int group = 0; group < std::ssize(Room(kLiving)->StaffFurnitureNodes()); ++group)
        Buy(kLiving, group);
      CurrencyTools::Init();  // the bar doesn't know of these payments yet
    }
    RunFor(kUntilFurnitureIsSolid);
    // Comes last, so that the player is already in the finished house when the story's feature is
    // unlocked.
    if (story.unlocks) StaffSaveData::SaveFunctionUnlock(story.unlocks);
  }
  static void Begin() {
    if (!GetParam().IsNumbered()) Stories().CreateStory(GetParam().name, GetParam().house);
  }

  // Plays until the story waits for a tap and nothing moves. Returns the control to tap, or null at the end.
  SceneObject* NextBeat() {
    // Runs once per frame and also collects evidence: the save every 10 frames, the distances in
    // each frame of a running story, a picture every 50 frames without a dialog. A dialog is ready
    // when its hint shows, otherwise the next control must be within reach.
    const auto waits = [&] {
      if (++frames_ % 10 == 0) NoteSave();
      if (StaffStoryManager::IsPlaying() && !Stories().currentStory->IsCleared()) NoteClosestPair();
      if (frames_ % 50 == 0 && !StaffView_Dialog::Shown()) Keep(Concat("_on_", frames_));
      const Ref<StaffView_Dialog> dialog = StaffView_Dialog::Shown();
      if (dialog) return dialog->Object()->NeedChild("hint")->IsActive();
      return !StaffStoryManager::IsPlaying() || engine::TapPointOf(StoryBot::NextTap()).has_value();
    };
    EXPECT_TRUE(RunUntil(waits, 30));
    RunFor(0.5f);
    // Also null after a failure, so that the callers' loops end instead of waiting through the
    // remaining beats.
    return StaffStoryManager::IsPlaying() && !HasFailure() ? StoryBot::NextTap() : nullptr;
  }

  static std::set<const SceneObject*> People() {
    std::vector all = Hub()->TempLayer->GetAllInChildren<StaffAnimatorController>();
    // The player isn't taken from TempLayer but added here. The set keeps anybody from being
    // listed twice.
    all.push_back(Hub()->roleLogic->aniCtr());
    std::set<const SceneObject*> people;
    for (const StaffAnimatorController* person : all) {
      const SceneObject* body = person->Object();
      const bool isPerson = body->name != "car" && body->name != "pet" && !body->Get<StaffPetCtr>();
      if (body->IsActive() && isPerson) people.insert(body);
    }
    return people;
  }

  void NoteClosestPair() {
    const std::set people = People();
    for (const SceneObject* one : people) {
      NoteDoor(*one);
      const bool hasDog = Hub()->petCtr && Hub()->petCtr->Object()->IsActive();
      if (hasDog) NoteGap(*one, *Hub()->petCtr->Object(), dogsGap_);
      // Each pair is measured from both sides, which changes nothing because only the least gap is
      // kept.
      for (const SceneObject* other : people) {
        if (one != other) NoteGap(*one, *other, minGap_);
      }
    }
  }
  // Measures the distance to the visible door. While a story shows the house with a roof, that is the roof's
  // own door.
  void NoteDoor(const SceneObject& body) {
    const SceneObject* house = House()->houseTrans;
    const SceneObject* leaf = house->NeedInChildren("剧情屋顶")->NeedInChildren("leaf");
    if (!leaf->IsActive()) leaf = house->FindContaining("交互_开关门_大门")->NeedChild("美术根节点");
    const Vec3 offset = Flat(body.Position() - leaf->Position());
    // Finds the nearest point of the leaf, which reaches 1.2 m to the right of its own position.
    // For somebody 2 m along and 0.5 m aside, along is cut to 1.2, and the gap is the length of
    // (0.8, 0.5), about 0.94 m.
    const float along = std::clamp(glm::dot(offset, leaf->Right()), 0.f, kLeafWidth);
    const float gap = Length(offset - leaf->Right() * along);
    if (gap < doorsGap_.metres)
      doorsGap_ = {gap, Concat(body.name, " at ", body.Position(), " after beat ", beats_)};
  }
  void NoteGap(const SceneObject& one, const SceneObject& other, Gap& least) const {
    const float gap = Length(Flat(one.Position() - other.Position()));
    // Returns before the text is built, since this runs for many pairs in each frame.
    if (gap >= least.metres) return;
    least = {gap, Concat(one.name, " at ", one.Position(), " and ", other.name, " after beat ", beats_)};
  }

  // Checks a dialog on the current screen: the bubble is fully visible, the speaker talks, no face
  // is hidden, and the group stands well in the picture. All distances are taken from projected
  // heads.
  void ExpectBubbleInPlace(const StaffView_Dialog& dialog) {
    const Rect bubble = SeenBox(dialog._text->Object()->Parent()), screen{{}, Screen::Size()};
    SCOPED_TRACE(dialog._text->GetText());
    EXPECT_TRUE(screen.Contains(bubble.min) && screen.Contains(bubble.max));
    EXPECT_EQ(dialog.Speaker()->Need<StaffAnimatorController>()->AniState(), ERoleAniStatus::Talk);

    const auto seen = [](const SceneObject& body, float height) {
      return Vec2(Hub()->main_camera->WorldToScreen(body.Position() + kUp * height));
    };
    const Vec2 speaker = seen(*dialog.Speaker(), kHeadTop);
    // The pixels that one metre takes up at the speaker's distance, from points 1.5 m and 0.5 m
    // above his feet. At 200 pixels, heads must be more than 0.65 * 200 = 130 pixels apart.
    const float metre = speaker.y - seen(*dialog.Speaker(), kHeadTop - 1).y;
    // Zero is the middle and 0.5 the edge: x = 270 on a width of 1080 gives 0.25.
    const auto fromMiddle = [](Vec2 head) { return std::abs(head.x / Screen::Width() - 0.5f); };
    float furthest = 0;  // the outermost listener's distance from the middle, as a share of the width
    for (const SceneObject* body : People()) {
      const Vec2 head = seen(*body, kHeadTop);
      EXPECT_FALSE(bubble.Contains(head)) << "the bubble hides the face of " << body->name;
      // The bubble may hide nobody's face, so that check comes before this one. The rest concerns
      // only the group around the speaker, who is 0 m from himself and must be within the margins
      // too.
      if (Distance(body->Position(), dialog.Speaker()->Position()) > kWithinEarshot) continue;
      EXPECT_LT(fromMiddle(head), kHeadsWithin) << body->name << " is cut off";
      if (body == dialog.Speaker()) continue;
      EXPECT_GT(std::abs(head.x - speaker.x), kHeadsApart * metre)
          << "the speaker's head overlaps that of " << body->name;
      furthest = std::max(furthest, fromMiddle(head));
    }
    const bool showsMailbox = GetParam().name == "SpecialLevel";
    // Somebody must stand further out than the speaker. A speaker without listeners leaves
    // furthest at 0 and passes.
    EXPECT_TRUE(furthest == 0 || showsMailbox || furthest > fromMiddle(speaker))
        << "the speakers are seen from the side";
  }

  static void ExpectFingerOnItsControl(const StaffView_Guide& guide) {
    const Vec2 fingertip = engine::LocalToScreen(guide.obj_finger).value();
    // Asks what a click at the fingertip would really reach, so a window lying over the guided
    // control fails the test.
    const SceneObject* handler =
        engine::FindHandler(engine::FrontHitAt(fingertip), engine::PointerEventKind::Click);
    EXPECT_TRUE(handler && handler->IsWithin(guide.Control())) << guide.Control()->name;
    EXPECT_TRUE(Rect({}, Screen::Size()).Contains(fingertip));
  }

  void Keep(std::string_view suffix) const {
    if (!PicturesAreKept()) return;
    const int width = Screen::Width(), height = Screen::Height();
    // Pictures are taken at a third of the size, 360 pixels instead of 1080, and the old size is
    // put back because the story plays on. The two-digit beat keeps the files in order.
    Screen::SetSize(width / 3, height / 3);
    KeepPicture(Concat(GetParam().name, "_", beats_ < 10 ? "0" : "", beats_, suffix));
    Screen::SetSize(width, height);
  }

  // Records the save, because a quit leaves nothing else behind.
  void NoteSave() {
    // The file is current only after the flush. The set keeps each different state once, so the
    // number of replays depends on the changes and not on the frames.
    engine::Saves::Flush();
    std::ifstream file(dataFolder / "save.json");
    saves_.emplace(std::istreambuf_iterator<char>(file), std::istreambuf_iterator<char>());
  }

  // Compares exact amounts, so a gift that is missing fails as well as one given twice. It expects
  // companion and dog as Arrive gives them by default, so it doesn't suit a test that clears the
  // flags.
  void ExpectItsGiftsOnce() {
    const std::string& name = GetParam().name;
    size_t clothes = 0;
    for (const int skin : ItemDataSystem::GetTypeItemsFromSaveData(ItemTypeEnum::皮肤))
      clothes += ItemDataSystem::GetStackCount(skin);
    EXPECT_EQ(clothes, name == "4" ? ItemDataSystem::OpenGiftBag(2001, /*isGet=*/false).size() : 0);
    EXPECT_EQ(GameData::CurrAdCoupon(), name == "GetAdsCoupon" ? 3u : 0u);
    EXPECT_EQ(Hub()->friendCtr != nullptr, !GetParam().IsNumbered());
    EXPECT_EQ(Hub()->petCtr != nullptr, name == "AdoptOnePet" || IsAfterTheDogs(GetParam()));
    if (name == "2")
      EXPECT_EQ(SavedGold() + std::stoul(Group(kLiving, kFloor)->FurnitureData().unlockAll_cost), kGold);
    if (name == "2") EXPECT_TRUE(Room(kLiving)->IsBought(kFloor));
  }

  // The first stories end on the Play button, all others in the house.
  void ExpectTheGameGoesOn() {
    if (GetParam().day > 2) {
      CloseWindows();
      return ExpectAllGivenBack();
    }
    ASSERT_TRUE(TapOn("btnPlay"));
    Frames(2);
    // Play must both start the level and clear the story away.
    EXPECT_TRUE(Logged("请求进入游戏") && Stories().currentStory->IsCleared());
    EXPECT_FALSE(StaffView_Guide::Shown());
  }

  bool hasCompanion_ = true, hasPet_ = true;
  int frames_ = 0, beats_ = 0;
  Gap minGap_, dogsGap_, doorsGap_;
  std::set<std::string> saves_;
};

// Plays the story once, checking each beat on all screens and collecting the saves on the way.
// Then it starts the game from each of these saves and expects the same end.
TEST_P(EveryStory, PlaysToItsEndAndSurvivesAQuitAtAnyMoment) {
  Arrive();
  Screen::SetSize(kScreens[2].x, kScreens[2].y);
  Begin();
  ASSERT_TRUE(StaffStoryManager::IsPlaying());
  // Optional, so that the budget can be closed right after the story, before the slower checks.
  std::optional<FrameBudget> budget(std::in_place);
  EXPECT_FALSE(HudShows() || StaffTouchJoystick::CanTouch());
  while (SceneObject* control = NextBeat()) {
    ++beats_;
    ASSERT_LT(beats_, kMostBeats) << "the story begins again and again";
    // The last screen is the one the story began on, so the tap below happens there again.
    for (const glm::ivec2 screen : kScreens) {
      Screen::SetSize(screen.x, screen.y);
      Frames(3);
      if (StaffView_Dialog::Shown()) ExpectBubbleInPlace(*StaffView_Dialog::Shown());
      if (StaffView_Guide::Shown()) ExpectFingerOnItsControl(*StaffView_Guide::Shown());
      Keep(Concat("_at_", screen.y));
    }
    // The last control, such as the Play button, is left untapped for ExpectTheGameGoesOn.
    if (!StoryBot::WantsAttention()) break;
    EXPECT_TRUE(TapOn(control)) << control->Path();
    RunFor(1.2f);
  }
  budget.reset();
  EXPECT_GE(beats_, 2);
  EXPECT_GT(minGap_.metres, kBodyWidth) << minGap_.between;
  EXPECT_GT(dogsGap_.metres, kBesideDog) << dogsGap_.between;
  EXPECT_GT(doorsGap_.metres, kBesideDoor) << doorsGap_.between;
  Keep("_the_end");
  if (GetParam().opens) EXPECT_TRUE(engine::FindControl(GetParam().opens));
  ExpectItsGiftsOnce();
  ExpectTheGameGoesOn();

  for (const std::string& save : saves_) {
    SCOPED_TRACE(Concat("after a quit with ",
                        std::string_view(save).substr(save.find("Key_Staff_Current_Story"), 32)));
    // The save is written after Quit, so that quitting can't overwrite it, and before Relaunch,
    // which reads it. The log is emptied because an earlier entry would satisfy Logged.
    Quit();
    logLines.clear();
    std::ofstream(dataFolder / "save.json") << save;
    Relaunch();
    EnterWithStories();
    ASSERT_TRUE(TapThrough());
    RunFor(0.5f);
    ExpectItsGiftsOnce();
    ExpectTheGameGoesOn();
  }
}

// A tablet has a wider screen, on which the camera could turn so far that somebody is cut off.
TEST_P(EveryStory, ShowsEverybodyWhoTalksOnATablet) {
  Arrive();
  // Set before Begin and then kept, so the story frames its shots for the tablet from the start.
  Screen::SetSize(kScreens[0].x, kScreens[0].y);
  Begin();
  while (SceneObject* control = NextBeat()) {
    if (StaffView_Dialog::Shown()) ExpectBubbleInPlace(*StaffView_Dialog::Shown());
    ++beats_;
    ASSERT_LT(beats_, kMostBeats) << "the story begins again and again";
    Keep("_tablet");
    if (!StoryBot::WantsAttention()) break;
    EXPECT_TRUE(TapOn(control)) << control->Path();
    RunFor(1.2f);
  }
}

// Plays the story on three screens, from different places, and with and without companion and dog.
TEST_P(EveryStory, NothingAppearsOrVanishesInView) {
  for (const glm::ivec2 screen : kScreens) {
    // The wide screen has companion and dog, the middle one only the companion, the narrow one
    // neither.
    hasCompanion_ = screen != kScreens[2];
    hasPet_ = screen == kScreens[0];
    SCOPED_TRACE(Concat("companion ", hasCompanion_, ", dog ", hasPet_));
    Arrive();
    Screen::SetSize(screen.x, screen.y);
    const char* place = screen == kScreens[0] ? "路边" : screen == kScreens[1] ? "宠物的窝" : "女友出生点";
    // Moves the player to another starting place on each screen. A numbered story is already
    // running by now, so he stays where it put him.
    if (!GetParam().IsNumbered()) PutPlayer(House()->houseTrans->NeedInChildren(place)->Position());
    RunFor(1.5f);
    Continuity picture;
    // The first look is the picture to compare with, so it must come after everything has settled
    // and before the story begins.
    picture.Look();
    Begin();
    Frames();
    const auto look = [&] {
      ++frames_;
      const auto [share, what] = picture.Look();
      EXPECT_LT(share, kUnnoticed) << what << " at " << frames_ * kFrame;
      const Ref<StaffView_Dialog> dialog = StaffView_Dialog::Shown();
      // Without a dog, no later story may speak of one, so the word must not occur.
      if (dialog && !hasPet_ && IsAfterTheDogs(GetParam()))
        EXPECT_THAT(dialog->_text->GetText(), testing::Not(testing::HasSubstr("狗")));
    };
    ASSERT_TRUE(TapUntil([&] {
      look();
      return !StoryBot::WantsAttention();
    }));
    // Keeps looking for 1.5 seconds after the story, while things return to their places. At 0.02
    // seconds a frame that would be 75 frames.
    const int end = frames_ + ToInt(kUntilAllIsBack / kFrame);
    ASSERT_TRUE(RunUntil([&] {
      look();
      return frames_ > end;
    }));
    Quit();
    // The next round needs a new player, so the save goes after Quit and before Relaunch.
    std::filesystem::remove(dataFolder / "save.json");
    Relaunch();
  }
}

TEST_P(EveryStory, GivesEverythingBackWhenItIsCutShort) {
  Arrive();
  // The first round ends the story soon after its start, the second after up to two taps.
  for (const int taps : {0, 2}) {
    Begin();
    // Arrive has started a numbered story only for the first round, and Begin leaves it out, so
    // the second creates it by its digit: '4' - '0' = 4.
    if (taps > 0 && GetParam().IsNumbered()) Stories().CreateStory(GetParam().name[0] - '0');
    RunFor(0.4f);
    for (int tap = 0; tap < taps && StoryBot::WantsAttention(); ++tap) {
      ASSERT_TRUE(RunUntil([&] { return TapOn(StoryBot::NextTap()); }, 30));
      RunFor(1.5f);
    }
    Stories().EndStory();
    Frames(2);
    // The story may have left a choice or a window open. They are closed first, so that the last
    // check sees only what the story itself still holds.
    if (IsChoosing()) Choice()->Hide();
    CloseWindows();
    ExpectAllGivenBack();
  }
}

TEST_P(EveryStory, SurvivesRapidTaps) {
  Arrive();
  Begin();
  // The key stays down during the whole story, so that input for walking competes with it.
  HoldKey("w");
  for (int taps = 0; StoryBot::WantsAttention(); ++taps) {
    ASSERT_LT(taps, 3000);
    const Vec2 anywhere = Screen::Size() * Vec2(Random::Range(0.f, 1.f), Random::Range(0.f, 1.f));
    // Taps go to random places, except every eighth one, such as the 7th and 15th counted from 0,
    // which aims at the next control so that the story gets on. If that can't be tapped, it is
    // random too.
    if (taps % 8 != 7 || !TapOn(StoryBot::NextTap())) Tap(anywhere);
  }
  ReleaseKey("w");
  RunFor(1);
  ASSERT_TRUE(TapThrough());
  ExpectItsGiftsOnce();
  ExpectTheGameGoesOn();
}

TEST_P(EveryStory, LetsTheAutomaticPlayerGoToWork) {
  Arrive();
  Begin();
  std::vector<std::string> played;
  DayBot::Begin(1)->stories->onStory = [&](const std::string& name) { played.push_back(name); };
  ASSERT_TRUE(RunUntil([] { return StaffView_MainUI::UI_ButtonDownProp->IsLeaving(); }, kLongestStory));
  Frames(2);
  // Contains and not equality, because another story may follow, as story 3 does after story 2.
  EXPECT_THAT(played, testing::Contains(GetParam().name));
}

using EveryStoryFile = GameTestBase;

TEST_F(EveryStoryFile, IsPlayedHere) {
  // Goes from the files to the table, so a new story prefab fails here until it gets a row and
  // with it all the tests above.
  for (const std::string& file : engine::AddressesBelow("Assets/GameStaff/ArtConfig/")) {
    const auto isItsRow = [&](const Story& story) {
      return file.ends_with(Concat("剧情_", story.name, ".prefab"));
    };
    EXPECT_TRUE(std::ranges::any_of(kStories, isItsRow)) << file << " has no row in kStories";
  }
}

INSTANTIATE_TEST_SUITE_P(Shipped, EveryStory, testing::ValuesIn(kStories), testing::PrintToStringParamName());

}  // namespace

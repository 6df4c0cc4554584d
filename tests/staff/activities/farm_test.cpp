/*
 * Drives the farm house through a simulated player and checks its animals, feeding, watering,
 * purchases and presents. The fixture launches the game, switches to the farm, opens its rooms and
 * waits until the animal behaviour is set up. Tests then buy furniture, place the player or hold
 * keys, let frames run and read the result from the scene, the sounds playing or the log. The
 * waits between an action and its check give the game the frames it needs to react, so their
 * lengths are part of what is tested.
 */
#include <map>
#include <set>

#include "engine/animation/animator.h"
#include "engine/navigation/walking_agent.h"
#include "engine/particles/particle_emitter.h"
#include "engine/scene/scenes.h"
#include "framework/tessel/launch_coms.h"
#include "staff/activities/scene_animal_behaviour.h"
#include "staff/activities/venue_animal.h"
#include "staff/house/staff_door.h"
#include "staff/shop/staff_gift_manager.h"
#include "state/save/item_data_system.h"
#include "support/frame_budget.h"
#include "support/shopping_test.h"

using MetaHandler::BuyNoAdFurn;
using MetaHandler::SceneAnimal;
using MetaHandler::WaterPlant;

namespace {

using engine::Animator;

class FarmLife : public ShoppingTestBase {
 protected:
  // Room indexes as Room, Group and Buy take them. They count on from 2, so the garden is 3, the
  // pen 4 and the orchard 5.
  enum FarmRoom { kCoop = 2, kGarden, kPen, kOrchard };
  static constexpr int kFarm = 4;
  // A spot outside the coop and away from planted soil. Tests stand him here to see that feeding
  // and watering are switched off again.
  static constexpr Vec3 kLane{11.3f, 0, -3.2f};
  static constexpr Vec3 kBesideFirstBed{9.3f, 0, -1.6f};

  void GoToFarm(uint64_t gold = 0) {
    LaunchWithGold(gold);
    SwitchTo(kFarm);
    OpenAllRooms();
    ASSERT_TRUE(RunUntil(IsSetUp, kMaxLoadSeconds));
  }
  void Stock(int room, int level) {
    Buy(room, 0, level);
    RunFor(kUntilFurnitureIsSolid);
  }
  // The short run lets the game notice the new place, so callers can check at once what the player
  // holds or may do there.
  void StandAt(Vec3 place) {
    PutPlayer(place);
    RunFor(0.2f);
  }
  // Leaves and comes home as after a day's work.
  void LeaveAndComeBack() {
    OpenScene("Staff_MainScene");
    // Hub() is tested before it is used because there may be none while the scene loads. IsSetUp
    // comes last, since the farm's animals are only ready after the hub.
    ASSERT_TRUE(RunUntil([] { return Hub() && Hub()->isConvertEnd && IsSetUp(); }, kMaxLoadSeconds));
  }

  static bool IsSetUp() { return LaunchComs::GetCom<SceneAnimalBehaviour>()->isAffect; }
  static Vec3 Middle(int room) { return Room(room)->Object()->Position(); }
  template <class Kind = VenueAnimal>
  static std::vector<Kind*> Animals() {
    // With the default Kind this finds chickens and pigs alike, so an empty result means that the
    // farm has no animals at all.
    return Hub()->TempLayer->GetAllInChildren<Kind>();
  }
  template <class Kind>
  static std::string Looks() {  // "112" means two of the first look and one of the second
    std::string looks;
    // The look is the character just before the last dot of the template path. Sorting makes the
    // string independent of the order in which the animals were created.
    for (const Kind* animal : Animals<Kind>())
      looks += animal->templatePath[animal->templatePath.rfind('.') - 1];
    std::ranges::sort(looks);
    return looks;
  }
  static bool Eats(const VenueAnimal* animal) {
    // The suffix is shared by the kinds, so one test serves chickens and pigs.
    return animal->NeedInChildren<Animator>()->StateName().ends_with("_eat");
  }
  static SceneObject* Tool(std::string_view name) { return Hub()->roleLogic->Object()->NeedInChildren(name); }
  static std::string_view PlayerState() { return Hub()->roleLogic->NeedInChildren<Animator>()->StateName(); }
  static int FeedInTheAir() {
    // Thrown feed hangs directly under the player's object. Only active children count, so feed
    // that has been switched off is no longer in the air.
    return std::ranges::count_if(Hub()->roleLogic->Object()->Children(), [](const SceneObject* child) {
      return child->name == "人物操作工具_饲料" && child->IsActiveSelf();
    });
  }

  // Each animal must be inside the fence and apart from the others of its kind.
  template <class Kind>
  static void ExpectOrder(int room) {
    const std::vector<Kind*> animals = Animals<Kind>();
    for (const VenueAnimal* animal : animals) {
      const Vec3 at = animal->Object()->Position();
      const float radius = animal->Need<engine::WalkingAgent>()->radius;
      const Vec3 offset = glm::abs(at - Middle(room));
      // The larger of the two offsets makes this a square fence, and taking off the radius keeps
      // the whole body inside, not just its centre. With a radius of 0.3 the centre may be 2.21
      // from the middle on either axis.
      ASSERT_LE(std::max(offset.x, offset.z), 2.51f - radius);
      ASSERT_LT(offset.y, 0.06f);
      for (const VenueAnimal* other : animals) {
        // Two bodies that just touch are 2 radii apart, so 1.6 lets neighbours overlap a little.
        // With a radius of 0.3 the centres must be more than 0.48 apart.
        if (other != animal) ASSERT_GT(Distance(at, other->Object()->Position()), 1.6f * radius);
      }
    }
  }
};

TEST_F(FarmLife, ABedBoughtWhereHeStandsLeavesHimOnTheGroundHoweverLongHeChose) {
  GoToFarm();
  for (int bed = 0; bed < 3; ++bed) {
    StaffFurnitureNode* group = Group(kGarden, bed);
    for (const float seconds : {0.3f, 1.f, 2.f}) {
      SCOPED_TRACE(Concat("bed ", bed, ", after a preview of ", seconds, " s"));
      // The round before left this bed at variant 1, so each round first goes back to 0. Otherwise
      // the later preview times would not test a bed that appears beside him.
      group->Using2(0);
      StandAt(group->Object()->Position() + kRight * 2.2f);
      Walk("a", 1);  // until the bed stops him
      group->Preview(1);
      RunFor(seconds);
      group->Using(1);
      const Vec3 start = PlayerAt();
      float highest = start.y;
      // The highest point over 120 frames is kept, because a player pushed up by the new bed could
      // be back on the ground by the last frame.
      for (int frame = 0; frame < 120; ++frame) {
        Frames();
        highest = std::max(highest, PlayerAt().y);
      }
      EXPECT_LT(highest, start.y + 0.1f);
      Walk("d", 0.6f);
      EXPECT_GT(PlayerAt().x, start.x + 0.4f) << "he can't walk away";
    }
  }
}

TEST_F(FarmLife, ChickensComeWithThePurchaseAndTheFirstFeedTakesTheArrowAway) {
  GoToFarm(5000);
  // The arrow is asked for before there is any animal. It is expected in the scene only after the
  // purchase, and the first feed must remove it.
  SceneAnimal::Sender::CanShowGuideArrow();
  StandAt(Middle(kCoop) + Vec3(-1, 0, -0.6f));
  RunFor(1);
  EXPECT_THAT(Animals(), IsEmpty());
  EXPECT_FALSE(*SceneAnimal::OpenData::canSpread);

  TapTip(Group(kCoop, 0));
  ASSERT_TRUE(RunUntil(IsChoosing));
  // Opening the choice and tapping its first entry goes the player's own way through the
  // interface, unlike Stock, which buys directly.
  RunFor(0.8f);
  ASSERT_TRUE(TapOn(Choice()->chooseList[0]->NeedInChildren("btn_select")));
  ASSERT_TRUE(RunUntil(HudShows));
  EXPECT_EQ(Looks<Chicken>(), "11");
  EXPECT_THAT(Animals<Pig>(), IsEmpty());
  ASSERT_TRUE(RunUntil([&] { return Logged("Play BuyFurnAd"); }, 2));
  RunFor(2);
  KeepPicture("farm_1_chickens");
  ASSERT_TRUE(engine::FindInScene("引导箭头"));

  Walk("down", 0.3f);
  EXPECT_EQ(FeedInTheAir(), 1);
  EXPECT_FALSE(engine::FindInScene("引导箭头"));
  // The first feed must be remembered across launches, so asking for the arrow again has to do
  // nothing.
  Relaunch();
  EnterAndWait();
  SceneAnimal::Sender::CanShowGuideArrow();
  EXPECT_FALSE(engine::FindInScene("引导箭头"));
}

TEST_F(FarmLife, TheAnimalsFollowTheVariantThatShowsAndThoseOfBothLevelsStay) {
  GoToFarm();
  const auto preview = [&](int level) {
    Room(kPen)->Preview(0, level);
    Frames(2);
    return Looks<Pig>();
  };
  EXPECT_EQ(preview(1), "11");
  // The reference shows whether this very pig survives. Level 3 has both looks, so going from 1 to
  // 3 must add pigs of the second look and keep the two of the first, not build them all anew.
  const Ref<Pig> first = Animals<Pig>().front();
  EXPECT_EQ(preview(3), "111222");
  EXPECT_TRUE(first);
  EXPECT_EQ(preview(2), "22");
  Room(kPen)->Cancel(0);
  Frames(2);
  EXPECT_THAT(Animals(), IsEmpty());  // nothing was bought
}

TEST_F(FarmLife, AFullFarmWandersInOrderRunsToTheFeedAndKeepsTheBudget) {
  GoToFarm();
  Stock(kCoop, 3);
  Stock(kPen, 3);
  for (int group = 0; group < 3; ++group) {
    Buy(kGarden, group, 3);
    Buy(kOrchard, group, 3);
  }
  StandAt({11.3f, 0, -0.3f});
  RunFor(4);
  // Created only after four seconds of settling, so that loading and buying do not count, and kept
  // until the end of the test.
  const FrameBudget budget;

  std::map<const VenueAnimal*, float> walked;
  float sideways = 0, total = 0;
  const auto watch = [&](
                         float seconds, const std::function<void()>& each = [] {}) {
    // A failed ASSERT in ExpectOrder returns only from ExpectOrder. HasFatalFailure ends the loop
    // here, so that one animal out of place is not reported again for each frame that follows.
    for (int frame = 0; frame < seconds / kFrame && !HasFatalFailure(); ++frame) {
      std::map<const VenueAnimal*, Vec3> before;
      for (const VenueAnimal* animal : Animals()) before[animal] = animal->Object()->Position();
      Frames();
      for (const auto& [animal, from] : before) {
        const Vec3 step = Flat(animal->Object()->Position() - from);
        walked[animal] += Length(step);
        total += Length(step);
        // The part of each step along the animal's right side. Compared with the total below, it
        // shows whether animals walk the way they face: 0.5 sideways in 10 walked is 0.05 and
        // passes, 1 in 10 does not.
        sideways += std::abs(glm::dot(step, animal->Object()->Right()));
      }
      ExpectOrder<Chicken>(kCoop);
      ExpectOrder<Pig>(kPen);
      ASSERT_LE(Sounds("鸡_"), 1);
      each();
    }
  };
  watch(20);
  KeepPicture("farm_2_full");
  for (const auto& [animal, length] : walked) EXPECT_GT(length, 1) << animal->templatePath;
  EXPECT_LT(sideways / total, 0.07f);

  for (const int room : {kCoop, kPen}) {
    StandAt(Middle(room) + Vec3(0.5f, 0, -1.2f));
    HoldKey("left");
    RunFor(0.3f);
    EXPECT_EQ(PlayerState(), "animat_work_spread");
    KeepPicture(Concat("farm_3_spread_", room));
    RunFor(0.3f);
    ReleaseKey("left");
    // A set, because an animal eats for many frames but must count once. Exactly six means that
    // every animal of this room came and none of the other room did.
    std::set<const VenueAnimal*> fed;
    int frame = 0;
    watch(20, [&] {
      if (++frame == 90) KeepPicture(Concat("farm_4_fed_", room));
      for (const VenueAnimal* animal : Animals()) {
        if (!Eats(animal)) continue;
        fed.insert(animal);
        EXPECT_LT(Length(Flat(animal->Object()->Position() - Middle(room) - Vec3(0, 0, -1.2f))), 2.f);
      }
    });
    EXPECT_EQ(fed.size(), 6u) << room;
    EXPECT_TRUE(std::ranges::none_of(Animals(), Eats));
  }
}

TEST_F(FarmLife, AWalkingAnimalAlwaysHasAFootThatStays) {
  GoToFarm();
  Stock(kCoop, 1);
  Stock(kPen, 1);
  // Measures foot sliding. In each frame the foot that moved least is taken as the one on the
  // ground, and its movement is added up. If the animal advances 0.02 and that foot slips 0.004,
  // the ratio is 0.2, which is within the limit of 0.3.
  for (const VenueAnimal* animal : {Animals().front(), Animals().back()}) {
    std::vector<std::pair<const SceneObject*, Vec3>> soles;  // positions relative to the legs
    for (const SceneObject* bone : animal->Object()->NeedInChildren("body")->Children()) {
      // The sole is the point straight below the leg bone at the height of the animal's origin.
      // ToWorld later carries it along with the swing of the leg.
      if (bone->name.starts_with("leg"))
        soles.emplace_back(bone, kDown * (bone->Position().y - animal->Object()->Position().y));
    }
    ASSERT_GE(soles.size(), 2u);
    float walked = 0, slid = 0;
    for (int frame = 0; frame < 1000; ++frame) {
      const Vec3 from = animal->Object()->Position();
      std::vector<Vec3> feet;
      for (const auto& [leg, sole] : soles) feet.push_back(leg->ToWorld(sole));
      Frames();
      const float step = Distance(from, animal->Object()->Position());
      // Frames in which the animal stands still say nothing about its gait and would add sliding
      // without distance.
      if (step == 0) continue;
      float least = INFINITY;
      for (size_t i = 0; i < soles.size(); ++i)
        least = std::min(least, Length(Flat(soles[i].first->ToWorld(soles[i].second) - feet[i])));
      walked += step;
      slid += least;
    }
    ASSERT_GT(walked, 1);
    EXPECT_LT(slid / walked, 0.3f) << animal->templatePath;
  }
}

TEST_F(FarmLife, BehindTheWardrobeTheFarmIsSilent) {
  const auto hears = [] { return Sounds("鸡_") + Sounds("猪_") + Sounds("开门") + Sounds("关门") > 0; };
  GoToFarm();
  Stock(kCoop, 2);
  StandAt(Middle(kCoop));
  ASSERT_TRUE(RunUntil(hears, 30));
  StaffView_MainUI::Instance()->ShowChangeSkin();
  RunFor(1);  // sounds that had begun fade out
  // The door is forced open so that there is something to hear besides the animals. The last
  // check, after closing the wardrobe, proves that the silence was not due to a farm without
  // sounds.
  House()->NeedInChildren<StaffDoor>()->ForceOpenDoor(true);
  EXPECT_FALSE(RunUntil(hears, 30));
  StaffView_MainUI::Instance()->CloseChangeSkin();
  EXPECT_TRUE(RunUntil(hears, 30));
}

TEST_F(FarmLife, OnlyTheNewestFeedIsFetched) {
  GoToFarm();
  Stock(kPen, 1);
  Pig* pig = Animals<Pig>().front();
  const Vec3 first = Middle(kPen) + Vec3(-1.5f, 0, -1.5f), last = Middle(kPen) + Vec3(1.5f, 0, -1.5f);
  // Four feeds arrive at once. The pig is already on its way to the first, the third replaces the
  // second, and the one in the coop is not for a pig. The spots in the pen are more than 1.5
  // apart, so the limit of 0.61 below tells them apart.
  for (const Vec3 feed : {first, Middle(kPen) + Vec3(-1.8f, 0, 0), last, Middle(kCoop)})
    pig->SetRicePos(feed);
  for (const Vec3 feed : {first, last}) {
    ASSERT_TRUE(RunUntil([&] { return Eats(pig); }));
    EXPECT_LT(Length(Flat(pig->Object()->Position() - feed)), 0.61f);
    ASSERT_TRUE(RunUntil([&] { return !Eats(pig); }));
  }
  EXPECT_FALSE(RunUntil([&] { return Eats(pig); }, 8));
}

TEST_F(FarmLife, ThePlayerStaysOffTheRails) {
  GoToFarm();
  Stock(kPen, 1);
  for (const char* key : {"right", "up", "down"}) {
    StandAt(Middle(kPen) + Vec3(0.8f, 0, -0.8f));
    HoldKey(key);
    RunFor(1.5f);
    // By now he has pushed against the rails for 1.5 seconds. Waiting for a new throw measures his
    // place while he is feeding, and his limit of 2.05 lies inside the 2.51 of the animals' fence.
    const int thrownBefore = FeedInTheAir();
    ASSERT_TRUE(RunUntil([&] { return FeedInTheAir() > thrownBefore; }, 3)) << key;
    const Vec3 offset = glm::abs(Hub()->roleLogic->Object()->Position() - Middle(kPen));
    EXPECT_LT(std::max(offset.x, offset.z), 2.05f) << key;
    KeepPicture(Concat("farm_feed_", key));
    ReleaseKey(key);
    RunFor(4.2f);  // until the feed is gone
  }
}

TEST_F(FarmLife, LeavingInTheMiddleOfFeedingLeavesNothingBehind) {
  GoToFarm();
  Stock(kCoop, 2);
  SceneAnimal::Sender::CanShowGuideArrow();
  SwitchTo(1);
  // The arrow must still exist but be hidden in the other house, unlike after the first feed, when
  // it is no longer found.
  EXPECT_FALSE(engine::FindInScene("引导箭头")->IsActive());
  SwitchTo(kFarm);
  ASSERT_TRUE(RunUntil(IsSetUp, kMaxLoadSeconds));
  StandAt(Middle(kCoop) + Vec3(1.5f, 0, -1.2f));
  Walk("left", 0.3f);
  SwitchTo(1);
  EXPECT_THAT(Animals(), IsEmpty());
  EXPECT_FALSE(*SceneAnimal::OpenData::canSpread);

  // The player leaves while standing in the coop, and comes back to the same spot. Each swing of the arm must
  // still throw feed only once.
  SwitchTo(kFarm);
  StandAt(Middle(kCoop) + Vec3(1.5f, 0, -1.2f));
  RunFor(1.1f);
  LeaveAndComeBack();
  EXPECT_EQ(Looks<Chicken>(), "22");
  Walk("left", 0.3f);
  EXPECT_EQ(FeedInTheAir(), 1);
  StandAt(kLane);
  EXPECT_FALSE(*SceneAnimal::OpenData::canSpread);
}

TEST_F(FarmLife, PlantedSoilIsWateredWhileHeWalksAndNoOtherGround) {
  GoToFarm();
  const auto drops = [] { return Tool("浇水粒子")->Need<engine::ParticleEmitter>()->LiveCount(); };
  const auto holdsCan = [] { return Tool("人物操作工具_水壶")->IsActive(); };
  StandAt(kBesideFirstBed);
  EXPECT_FALSE(holdsCan());  // because nothing is planted here yet

  for (int group = 0; group < 3; ++group) Buy(kGarden, group, group + 1);
  RunFor(kUntilFurnitureIsSolid + 1);
  EXPECT_TRUE(holdsCan());
  // Standing still beside planted soil he holds the can but pours nothing. Water and its sound
  // belong to walking.
  EXPECT_EQ(drops() + Sounds("浇水"), 0);
  KeepPicture("farm_5_can");
  HoldKey("down");
  RunFor(0.9f);  // on to the next bed
  EXPECT_EQ(PlayerState(), "waterPlant");
  EXPECT_GT(drops(), 5);
  EXPECT_EQ(Sounds("浇水"), 1);
  KeepPicture("farm_6_watering");
  ReleaseKey("down");
  RunFor(0.8f);
  EXPECT_EQ(drops() + Sounds("浇水"), 0);

  StandAt(kBesideFirstBed);
  // Replacing the bed he stands at must not take the can away, although he neither leaves nor
  // enters the soil himself.
  Buy(kGarden, 0, 2);  // under the player's feet
  RunFor(0.2f);
  EXPECT_TRUE(holdsCan());
  HoldKey("down");
  // The key is still down, so this leaves the house in the middle of watering. The can, the drops
  // and the sound must all stop.
  SwitchTo(1);
  EXPECT_FALSE(holdsCan() || *WaterPlant::OpenData::canWater);
  EXPECT_EQ(drops() + Sounds("浇水"), 0);
  ReleaseKey("down");

  SwitchTo(kFarm);
  Buy(kOrchard, 2);
  StandAt(Group(kOrchard, 2)->Object()->Position() + kRight * 0.8f);
  EXPECT_TRUE(holdsCan());
  RunFor(1.1f);
  LeaveAndComeBack();  // the player reappears beside the tree
  EXPECT_TRUE(holdsCan());
  StandAt(kLane);
  EXPECT_FALSE(holdsCan() || *WaterPlant::OpenData::canWater);
}

TEST_F(FarmLife, AnInterstitialFollowsOnlyPurchasesMadeBeforeAGroupsFirstVariant) {
  LaunchWithGold(0);
  // The rows build on each other, as what was bought stays in the room. Sofa 2 comes before sofa 1
  // and expects the ad, while table 2 comes after table 1 and does not. The field paces holds
  // whether the ad is expected.
  const struct {
    int group, variant;
    bool paces;
  } purchases[] = {{kFloor, 1, false}, {kSofa, 3, false}, {kSofa, 2, true},
                   {kSofa, 1, true},   {kTable, 1, true}, {kTable, 2, false}};
  for (const auto [group, variant, paces] : purchases) {
    logLines.clear();
    // Sent before the room's own Buy, so the purchase being judged is not yet part of the room.
    BuyNoAdFurn::Sender::BuyFurn(kLiving, group, variant);
    Room(kLiving)->Buy(group, variant);
    // The two checks bracket the delay: no ad after 1.4 seconds, but one by 1.6 if it is due. The
    // log was cleared first, so an earlier row's ad cannot count.
    RunFor(1.4f);
    EXPECT_FALSE(Logged("Play BuyFurnAd"));
    RunFor(0.2f);
    EXPECT_EQ(Logged("Play BuyFurnAd"), paces) << group << " " << variant;
  }
}

TEST_F(FarmLife, APresentIsWithinReachOrAtThePlayersFeet) {
  constexpr int kPack = 2001;
  GoToFarm();
  for (int group = 0; group < 3; ++group) Buy(kGarden, group, 3);
  RunFor(kUntilFurnitureIsSolid);
  for (int spot = 0; spot < 24; ++spot) {
    // A grid of six by four spots, 0.8 apart, around the middle of the garden. The division by 6
    // is a whole-number one: spot 8 gives column 2 and row 1, which is -0.4 on both axes.
    const Vec3 place = Middle(kGarden) + Vec3(spot % 6 - 2.5f, 0, spot / 6 - 1.5f) * 0.8f;
    if (!IsReachable(place)) continue;
    StandAt(place);
    ItemDataSystem::AddStackableItem(kPack, 1);
    StaffGiftManager::Instance()->CreateNewGift(kPack, 1, 0);
    ASSERT_TRUE(RunUntil([] { return !StaffGiftManager::Instance()->giftObjDic.empty(); }, 0.5f));
    const Vec3 present = StaffGiftManager::Instance()->giftObjDic.at(kPack)->Object()->Position();
    // When no reachable place is found the present lies exactly where the player stands, hence the
    // plain comparison.
    EXPECT_TRUE(present == PlayerAt() || IsReachable(Flat(present))) << spot;
    // A present left over would satisfy the wait of the next spot at once.
    StaffGiftManager::Instance()->RemoveAllGiftBox();
  }
}

}  // namespace

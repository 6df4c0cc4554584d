// All props and the cart, on shipped days. At present the game offers none of them.
#include "engine/animation/animator.h"
#include "engine/host/screen.h"
#include "engine/painting/paint_brush.h"
#include "framework/tessel/res.h"
#include "level/challenges/game_task_handler.h"
#include "level/props/tool_cart_prop.h"
#include "level/props/view_props_ui.h"
#include "level/roles/role_tools_data.h"
#include "support/handwork_test.h"

using enum EItemsType;

namespace {

// One row of the parameterised tests: a day to play, the prop that belongs to its work, and a name
// for the test and its pictures.
struct Work {
  const char* name;
  int day;
  EItemsType advancedTool;
};

// GoogleTest prints a parameter through this operator in its messages.
std::ostream& operator<<(std::ostream& out, const Work& work) { return out << work.name; }

class PropsAtWork : public HandworkTest, public testing::WithParamInterface<Work> {
 protected:
  PropsAtWork() { engine::Screen::SetSize(405, 720); }

  // The base class has to go first. If an ASSERT fails in here, GoogleTest skips the test body, so
  // the tests can rely on a wired manager.
  void SetUp() override {
    HandworkTest::SetUp();
    ASSERT_TRUE(Arrive(GetParam().day, [] { GameTaskHandler::kinds->clear(); }));
    bool loaded = false;
    Res::loadAddressableRes("props", [&] { loaded = true; });
    ASSERT_TRUE(RunUntil([&] { return loaded; }, kMaxLoadSeconds));
    Props().gameUI = &Hud();
    Props().propsParent = SceneObject::Create("props");
    Props().view_PropsUI = UI::addView(View_PropsUI::kPath, UI::Layer::top)->Get<View_PropsUI>();
    Props().UpdateData();
    Walk("w", 0.1f);
  }

  // Expects the player to stand on a prop or cart already. Returns once the offer has closed, or
  // false if it didn't open within a second.
  [[nodiscard]] bool Accept() {
    if (!RunUntil([] { return Props().view_PropsUI->Object()->IsActive(); }, 1)) return false;
    RunFor(0.5f);
    if (!TapOn("accept/advert")) return false;
    return RunUntil([] { return !Props().view_PropsUI->Object()->IsActive(); });
  }

  // The share counts from the present progress: at 0.3, a share of 0.15 means working until 0.45.
  [[nodiscard]] bool WorkOn(float share) {
    const float goal = Step().progress + share;
    return WorkUntil([&] { return Step().progress >= goal; }, 40);
  }

  void Picture(std::string_view moment) { KeepPicture(Concat(GetParam().name, "_", moment)); }
  static PropBuffManager& Props() { return *PropBuffManager::Instance(); }
};

// Adds nothing, but as a suite of its own it lets the cart tests run on fewer days than the
// others.
class CartAtWork : public PropsAtWork {};

TEST_P(CartAtWork, IsFetchedRiddenThroughTheWorkAndLeftWhenFlat) {
  Props().weightDic.clear();  // no prop may interrupt
  Props().cart->InitToolCart(0);
  // Stops 2.4 units to the left of the cart's trigger, so that the short walk to the right leads
  // into it.
  StandAt(Props().cart->cartTriggerObj->Position() - kRight * 2.4f);
  RunFor(1);
  Picture("cart_waits");
  Walk("d", 0.4f);
  ASSERT_TRUE(Accept()) << Where();
  ASSERT_EQ(Player().roleModel, ERoleModelType::ToolCart);
  // Stops the ride's clock, so that the battery can't run flat during the work. Further down the
  // clock is set straight to its end.
  Player().carTimeSpeed = 0;
  TakeTheStick();
  EXPECT_TRUE(WorkOn(0.15f)) << Where();
  Picture("cart_works");
  EXPECT_TRUE(WorkUntil([] { return GoldManager::instance->levelGetGold > 0; }, 60)) << Where();

  Player().carTotalTime = PropKinds::RowOf(工具车).time;
  RunFor(2);
  EXPECT_EQ(Player().roleModel, ERoleModelType::Role);
  EXPECT_TRUE(WorkOn(0.1f)) << Where();
  Picture("cart_left");
}

TEST_P(CartAtWork, IsFollowedByPropsOnTheFloor) {
  Props().cart->InitToolCart(0);
  Props().cart->UsingRole(false);  // puts the cart away, so that props begin to appear
  // Waits for each prop's turn in whatever order the cycle brings them, then allows a second for
  // its object to load.
  for (const auto& [id, weight] : Props().weightDic) {
    ASSERT_TRUE(RunUntil([=] { return Props().random_PropID == id; }, 60)) << id;
    RunFor(1);
    EXPECT_TRUE(Props().propsParent->FindContaining(EnumName(static_cast<EItemsType>(id)))) << id;
  }
  EXPECT_FALSE(Logged("loaded failed"));
}

TEST_P(CartAtWork, IsLeftForTheCheerWhenTheDayEndsOnIt) {
  Props().cart->InitToolCart(0);
  // Starts the ride directly, without an offer, and then ends the day in the middle of it.
  Props().PropsAction(工具车, true);
  RunFor(1);
  ASSERT_TRUE(PressFinish());
  Picture("cart_result");
  EXPECT_EQ(Player().roleModel, ERoleModelType::Role);
  EXPECT_TRUE(Player().ani->IsInState("success"));
}

TEST_P(PropsAtWork, AreTakenFromTheFloorAndTheWorkGoesOnWithAndAfterThem) {
  std::vector<EItemsType> kinds{GetParam().advancedTool};
  if (const auto* form = PropKinds::CurrentSuperTool()) {
    kinds.push_back(超级工具);
    // A day whose step has a super tool needs its title here, because at() throws for a name that
    // isn't listed.
    const std::map<std::string, std::string> titles = {{"garbage", "超级吸尘器"},
                                                       {"polish", "超级洗地机"},
                                                       {"old_floor", "超级铲子"},
                                                       {"cement", "超级水泥桶"},
                                                       {"pool", "超级清洁机"}};
    EXPECT_EQ(PropKinds::EntryOf(PropKinds::RowOf(超级工具).item_name, form->title),
              titles.at(GetParam().name));
  }
  const Ref<StickBot> stick = TakeTheStick();
  ASSERT_TRUE(WorkOn(0.02f)) << Where();
  for (const EItemsType kind : kinds) {
    // The bot must not steer while the player is being placed and the offer tapped, and a finger
    // it still holds down is released.
    stick->SetEnabled(false);
    Finger::LetGo();
    const int before = Props().propsParent->ChildCount();
    Props().SpawnProp(PropKinds::IdOf(kind), false);
    ASSERT_TRUE(RunUntil([&] { return Props().propsParent->ChildCount() > before; }, kMaxLoadSeconds));
    Picture("prop_lies");
    // While the player is out of control in the pool, the tool's object is moved onto the prop in
    // place of the player. Either keeps its own height.
    const bool steersHead = Player().isOutControll() && Player().CleanPool_rg();
    SceneObject* handler = steersHead ? Player().roleToolsField->paintToolPool->Object() : Player().Object();
    handler->SetPosition(Flat(Props().propsParent->Child(before)->Position()) + kUp * handler->Position().y);
    ASSERT_TRUE(Accept()) << EnumName(kind);
    EXPECT_TRUE(Props().GetPropBool(kind));
    stick->SetEnabled(true);
  }
  EXPECT_TRUE(WorkOn(0.08f)) << Where();
  Picture("prop_works");
  // Ends the effects by hand instead of waiting, then checks that the ordinary tools still get the
  // work done.
  for (const EItemsType kind : kinds) Props().TimeEnd(kind, false);
  EXPECT_TRUE(WorkOn(0.05f)) << Where();
}

const Work kWithCart[] = {{"garbage", 17, 高级吸垃圾},  {"polish", 23, 高级抛光},
                          {"smashing", 13, 高级砸家具}, {"old_floor", 14, 高级铲地板},
                          {"cement", 15, 高级倒水泥},   {"pool", 16, 高级清洁泳池}};
// These days run the prop tests but none of the cart tests.
const Work kOnFoot[] = {{"tiles", 22, 高级铺地板}, {"furniture", 12, 高级放家具}};

// GoogleTest accepts only letters, digits and underscores in these names, and they must be unique
// within a list.
std::string NameOf(const testing::TestParamInfo<Work>& row) { return row.param.name; }
INSTANTIATE_TEST_SUITE_P(Days, CartAtWork, testing::ValuesIn(kWithCart), NameOf);
// The same suite is set up twice under different prefixes, which gives 6 + 2 = 8 days.
INSTANTIATE_TEST_SUITE_P(WithCart, PropsAtWork, testing::ValuesIn(kWithCart), NameOf);
INSTANTIATE_TEST_SUITE_P(OnFoot, PropsAtWork, testing::ValuesIn(kOnFoot), NameOf);

}  // namespace

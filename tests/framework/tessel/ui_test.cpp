/*
 * Opens one small view, made in memory, in the interface's layers and checks its life, data,
 * placement and clicks. The fixture registers the view's component and caches its prefab first,
 * since the views are opened by that path. OpenCount() counts the views under the container, which
 * tells a refused open from a second copy.
 */
#include "framework/tessel/ui.h"

#include "engine/assets/content.h"
#include "engine/assets/describe.h"
#include "engine/host/screen.h"
#include "engine/interface/canvas.h"
#include "engine/interface/pointer.h"
#include "framework/framework_test.h"
#include "framework/tessel/engine_tools.h"
#include "framework/tessel/ui_mediator.h"
#include "framework/vela/tools.h"

namespace {

constexpr char kPath[] = "t/Shop.prefab";

struct ShopView : Component, IUIData<int> {};

class UiTest : public FrameworkTest {
 protected:
  UiTest() {
    static constexpr engine::TypeRow kRows[] = {&engine::TypeOf<ShopView>};
    engine::AddTypes(kRows);
    engine::SetContent(kPath, R"({"view": true, "components": [{"type": "ShopView"}],
                                  "nodes": [{"name": "box", "box": [200, 100], "at": [740, 860], "colour": "white"}]})");
    Cache(kPath);
  }

  static int OpenCount() {
    return static_cast<int>(UI::container()->GetAllInChildren<ShopView>(true).size());
  }
};

TEST_F(UiTest, AViewIsOpenOnceUnlessItMayRepeat) {
  const Ref<SceneObject> view = UI::addView(kPath, UI::Layer::game);
  EXPECT_EQ(view->Parent()->name, "game");
  EXPECT_NE(view->Get<engine::SafeArea>(), nullptr);
  UI::HideView<ShopView>();
  // A hidden view still counts as open, so addView refuses a second. The lookup by class finds it,
  // the lookup by type object does not, and ShowView returns null although it makes the view
  // active again.
  EXPECT_EQ(UI::addView(kPath, UI::Layer::game), nullptr);
  EXPECT_NE(UI::getView<ShopView>(), nullptr);
  EXPECT_EQ(UI::getView(engine::TypeOf<ShopView>()), nullptr);
  EXPECT_EQ(UI::ShowView(kPath, UI::Layer::game), nullptr);
  EXPECT_TRUE(view->IsActive());

  const Ref<SceneObject> second = UI::addViewCanRepeat(kPath, UI::Layer::top);
  UI::DestroyView(kPath);
  // Destruction waits for the frame: both copies are still counted here, and after Frames() the
  // repeated one is gone.
  EXPECT_EQ(OpenCount(), 2);
  Frames();
  EXPECT_TRUE(view);
  EXPECT_FALSE(second);
}

TEST_F(UiTest, ADestroyedViewCanBeOpenedAgainWithDataOrAtAnIndex) {
  UI::addView(kPath, 7, UI::Layer::top);
  EXPECT_EQ(UI::getView<ShopView>()->viewData, 7);
  UI::destroyView<ShopView>();
  // No frame runs after destroyView, so a view on its way out must not block the next open.
  UI::addView(kPath, "seven", UI::Layer::top);
  EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("takes no data of the type")));
  UI::destroyView<ShopView>();
  SceneObject::Create("other", UI::container()->FindChild("top"));
  UI::addView(kPath, UI::Layer::top, 0);
  EXPECT_EQ(UI::getView<ShopView>()->Object()->Index(), 0);
  EXPECT_EQ(UI::getView<ShopView>()->Get<engine::SafeArea>(), nullptr);
}

TEST_F(UiTest, JoinsEachNewBaseCameraOnce) {
  // 0x20 is bit 5, the UI layer's number, so the main camera leaves the interface to the UI
  // camera.
  EXPECT_EQ(mainCamera->cullingMask & 0x20, 0u);
  DestroyNow(mainCamera->Object());
  mainCamera = AddMainCamera();
  UI::addToBaseCamera();
  UI::addToBaseCamera();
  ASSERT_EQ(mainCamera->stack.size(), 1);
  EXPECT_EQ(mainCamera->stack[0].Get(), UI::uiCamera());
}

TEST_F(UiTest, OneMediatorOfAClassIsOpenAtATime) {
  // Static because a local struct cannot use the test's automatic variables. If the second addView
  // had begun a mediator, this would point to it and the data would be 2.
  static Tessel::UIMediatorBase* open;
  struct ShopMediator : Tessel::UIMediatorBase {
    ShopMediator() : UIMediatorBase(kPath) {}
    void beginLogic() override { open = this; }
  };
  UI::addView<ShopMediator>(1);
  UI::addView<ShopMediator>(2);
  EXPECT_EQ(*open->getData<int>(), 1);
  open->dispose();
  UI::addView<ShopMediator>(3);
  Frames();
  EXPECT_EQ(*open->getData<int>(), 3);
  EXPECT_EQ(OpenCount(), 1);
}

TEST_F(UiTest, ConversionsAgreeWithTheCanvasOnEveryScreen) {
  SceneObject* box = UI::addView(kPath, UI::Layer::game)->FindChild("box");
  for (const glm::ivec2 size : {glm::ivec2{1080, 1920}, {720, 1600}, {1536, 2048}}) {
    engine::Screen::SetSize(size.x, size.y);
    Frames();
    const Vec2 pixel = *engine::LocalToScreen(box, {30, 20});
    EXPECT_LT(Distance(Tools::UINodeConvertToScreenPosition(UI::canvas(), box, {30, 20}), pixel), 0.1f);
    EXPECT_LT(Distance(Tools::ScreenPositionConvertToUINode(UI::canvas(), pixel, box), Vec2(30, 20)), 0.1f);
  }
  // The box is 200 by 100 around its centre, so its edges lie at 100 and 50. The ray to (-100,
  // -100) meets the lower edge first, at (-50, -50); a point inside gives nothing.
  EXPECT_EQ(Tools::GetRayIntersectWithRectangle({400, 0}, box), Vec2(100, 0));
  EXPECT_EQ(Tools::GetRayIntersectWithRectangle({-100, -100}, box), Vec2(-50, -50));
  EXPECT_EQ(Tools::GetRayIntersectWithRectangle({99, 49}, box), std::nullopt);

  const Vec3 place{1, 2, 10};
  box->SetPosition(UI::WorldPosConvertToScreenPos(place));
  EXPECT_LT(Distance(*engine::LocalToScreen(box), Vec2(mainCamera->WorldToScreen(place))), 0.5f);
}

TEST_F(UiTest, ATapRunsButtonListenersThenClickEntries) {
  SceneObject* box = UI::addView(kPath, UI::Layer::game)->FindChild("box");
  std::string heard;
  EngineTools::AddSimpleBtnClickEvent(box, [&] { heard += "e"; });
  const int token = Tools::AddButtonEvent(box, [&] { heard += "a"; });
  Tools::AddButtonEvent(box, [&] { heard += "b"; });
  const auto tap = [&] {
    heard.clear();
    EXPECT_TRUE(engine::FeedTap(box));
    Frames(2);
    return heard;
  };
  // The click entry was added first yet runs last. Removing by token or removing all touches the
  // button listeners alone, so e stays.
  EXPECT_EQ(tap(), "abe");
  Tools::RemoveButtonEvent(box, token);
  EXPECT_EQ(tap(), "be");
  Tools::RemoveAllButtonEvent(box);
  EXPECT_EQ(tap(), "e");
}

}  // namespace

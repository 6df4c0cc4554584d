/*
 * Loads small in-memory assets through the resource cache and checks what callers get for loaded,
 * missing, broken and released keys. Begin() starts a load and returns at once; Load() also runs
 * frames until the completion callback sets done. Both callbacks write into the fixture, so
 * progress holds the reports of the latest load alone.
 */
#include "engine/assets/content.h"
#include "engine/assets/template.h"
#include "engine/graphics/texture.h"
#include "framework/framework_test.h"
#include "framework/res_name.h"
#include "framework/tag_layer.h"

namespace {

class ResTest : public FrameworkTest {
 protected:
  ResTest() {
    engine::SetContent("t/a.prefab", R"({"at": [1, 2, 3]})");
    engine::SetContent("t/b.prefab", "{}");
    engine::SetContent("t/broken.prefab", "{");
  }

  void Begin(Res::Keys keys) {
    done = false;
    progress.clear();
    Res::loadAddressableRes(
        std::move(keys), [this] { done = true; }, [this](float p) { progress.push_back(p); });
  }
  void Load(Res::Keys keys) {
    Begin(std::move(keys));
    ASSERT_TRUE(RunUntil([this] { return done; }));
  }

  bool done = false;
  std::vector<float> progress;
};

TEST_F(ResTest, AnAssetThatIsNotLoadedIsNamedWhenItIsNeeded) {
  Load({"t/a.prefab"});
  EXPECT_TRUE(Res::Need<Template>("t/a.prefab"));
  EXPECT_THAT([] { Res::Need<Template>("t/b.prefab"); },
              testing::ThrowsMessage<std::runtime_error>(HasSubstr("t/b.prefab is not loaded")));
  EXPECT_THROW(Res::Need<engine::Texture>("t/a.prefab"), std::runtime_error);
  // createObj logs an error and yields null for a key that is not loaded; the exception comes from
  // using that null result.
  EXPECT_THROW(Res::createObj("t/b.prefab")->SetActive(false), std::runtime_error);
  EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("t/b.prefab")));
}

TEST_F(ResTest, ReportsProgressAndThenServesFromTheCache) {
  Load({"t/a.prefab", "no such key", "t/b.prefab", "t/a.prefab"});
  // Finding the keys fills the first half in steps of 0.1. The repeated key counts once, so two
  // files share the rest: 0.5 + 0.5 / 2 = 0.75, then 1. The last 1 goes with completion.
  EXPECT_THAT(progress, ElementsAre(0.1f, 0.2f, 0.3f, 0.4f, 0.5f, 0.75f, 1, 1));
  EXPECT_TRUE(Logged("\"no such key\" is neither a file nor a label"));
  EXPECT_EQ(Res::createObj("t/a.prefab")->Position(), Vec3(1, 2, 3));
  EXPECT_EQ(Res::getRes<engine::Texture>("t/a.prefab"), nullptr);

  Begin({"t/a.prefab", "t/b.prefab"});
  // With both keys cached, completion comes inside the call and no progress is reported.
  EXPECT_TRUE(done);
  EXPECT_THAT(progress, IsEmpty());
  Load({"t/a.prefab", "no such key"});
  EXPECT_THAT(progress, ElementsAre(0.1f, 0.2f, 0.3f, 0.4f, 0.5f, 1));

  Res::ReleaseRes({"t/a.prefab", "no such key"});
  EXPECT_FALSE(Res::CheckRes("t/a.prefab"));
  EXPECT_EQ(Res::createObj("t/a.prefab"), nullptr);
  EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("t/a.prefab")));
}

TEST_F(ResTest, CompletesAlsoWhenNothingIsFoundOrAFileIsBroken) {
  Load({"x", "y"});
  EXPECT_THAT(progress, ElementsAre(1));
  EXPECT_TRUE(Logged("Res【x, y】loaded failed"));
  EXPECT_TRUE(Logged("label :  y"));

  Load({"t/broken.prefab"});
  // A file that cannot be parsed still occupies its key: CheckRes says yes, while getRes has
  // nothing to give.
  EXPECT_TRUE(Res::CheckRes("t/broken.prefab"));
  EXPECT_EQ(Res::getRes<Template>("t/broken.prefab"), nullptr);
  EXPECT_THAT(TakeErrors(), testing::Contains(HasSubstr("t/broken.prefab")));
}

TEST_F(ResTest, AStoppedLoadFillsTheCacheButTellsNobody) {
  Begin({"t/a.prefab"});
  // Five reports mean that the lookup is over but the file is not yet reported, so the stop hits
  // the load between the two.
  ASSERT_TRUE(RunUntil([this] { return progress.size() == 5; }));
  Frames();
  BehaviourSubstitute::instance()->StopAllRoutines();
  Frames(5);
  EXPECT_TRUE(Res::CheckRes("t/a.prefab"));
  EXPECT_EQ(progress.size(), 5);
  EXPECT_FALSE(done);
}

TEST_F(ResTest, ATextureGivesANewSpriteEachTime) {
  (*Res::objDic)["icon"] = std::make_shared<engine::Texture>(4, 2, Color{});
  const auto sprite = Res::getRes<engine::Sprite>("icon");
  EXPECT_EQ(sprite->size, Vec2(4, 2));
  EXPECT_NE(Res::getRes<engine::Sprite>("icon"), sprite);
}

TEST_F(ResTest, ShortNamesFindTheFirstFileOfTheTree) {
  // Both files of a pair end in the searched characters, and the first must win: a file before a
  // subfolder, a before B whatever the case, and P before _, which holds for the capital (0x50 <
  // 0x5F) but not for p (0x70).
  const std::pair<std::string, std::string> firstAndSecond[] = {{"T/地板_q1", "T/破碎地板_q1"},
                                                                {"T/zq2", "T/A/q2"},
                                                                {"t/a/q3", "t/B/q3"},
                                                                {"T/GamePop_q4", "T/Game_q4"}};
  for (const auto& [first, second] : firstAndSecond) {
    for (const std::string& path : {first, second})
      engine::SetContent("Assets/Game/" + path + ".prefab", "{}");
    EXPECT_EQ(ResName::Find(first.substr(first.size() - 2), "prefab"), "Assets/Game/" + first + ".prefab");
  }
  EXPECT_EQ(ResName::Find("q1", "mat"), "");
}

TEST_F(ResTest, LayersHaveTheProjectsNumbers) {
  EXPECT_EQ(TagLayer::layer_UI(), 5);
  EXPECT_EQ(TagLayer::layer_Npc_Interact_No(), 24);
}

}  // namespace

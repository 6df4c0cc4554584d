/*
 * Runs four independent tests: a rewarded advert behind a button, the timing of asset loads,
 * random tiles with a painting brush, and the order of hooks and routines. Long work runs in
 * routines that wait between steps, so the frames go on meanwhile. Results go to the log, except
 * for the load times, which are drawn on the screen, and the floor's pixel counts, which stay in a
 * field.
 */
#include "demo/dev/dev_tests.h"

#include "engine/assets/assets.h"
#include "engine/assets/content.h"
#include "engine/assets/describe.h"
#include "engine/assets/template.h"
#include "engine/debug/debug_gui.h"
#include "engine/graphics/texture.h"
#include "engine/host/screen.h"
#include "engine/painting/paint_brush.h"
#include "framework/vela/tools.h"
#include "sdk/adverts/iaa.h"

namespace {

constexpr char kIcon[] = "house3_露台_露天影院_lv2.png";
constexpr char kIconFolder[] = "Assets/Arts/房间装扮/GreenholdMataUI/Texture/ItemFurniture/";
constexpr char kSkin[] = "高领短袖_裤子_卡其_2.prefab";
constexpr char kSkinFolder[] = "Assets/Arts/装扮皮肤功能/prefabs/部件/";
constexpr float kSecondsBetweenLoads = 0.1f;
// On a screen 1334 high, a line is about 53 high and the font size is 20.
constexpr float kLineShare = 0.04f, kFontShare = 20 / 1334.f;  // of the screen's height

constexpr int kTileCount = 100;
constexpr float kTileReach = 5;
constexpr float kSecondsBetweenCounts = 0.1f, kCountThreshold = 0.1f;

constexpr int kLongRoutineSteps = 4;

void LogPlacement(std::string_view of, const SceneObject& node) {
  Log(of, ".localPosition: ", node.LocalPosition());
  const Quat turn = node.LocalRotation();
  // The scalar part comes last here, so no rotation is logged as 0, 0, 0, 1.
  Log(of, ".localRotation: ", glm::vec4(turn.x, turn.y, turn.z, turn.w));
  Log(of, ".localScale: ", node.LocalScale());
}

}  // namespace

void AdTest::OnWake() {
  Tools::AddButtonEvent(Object(), [this] { StartRoutine(PlayAdvert()); });
}

// The message is chosen after the wait, so nothing is logged until the advert has reported its
// result.
Routine AdTest::PlayAdvert() { Log(co_await IAA::RewardedVideo("") ? "展示广告完成" : "展示广告失败"); }
DESCRIBED(AdTest);

void AddressableTest::OnWake() {
  labelHeight = kLineShare * engine::Screen::Height();
  labels = {"default",
            "Staff_Game",
            "Staff_Model_Skin1",
            "Staff_Model_Skin2",
            "Staff_Model_Skin3",
            "Staff_Icon_Furniture",
            "Staff_Icon_Skin",
            "game",
            "audio",
            "CutGrass",
            "OpenParams",
            "dinosaur"};
  // These are full addresses rather than labels. Both can share the list because TimeLoad looks
  // each entry up with FindAddresses.
  for (const int house : {1, 2, 3})
    labels.push_back(FormatText("Assets/Arts/房间装扮/装扮房间_house{0}.prefab", house));
}

// Loads one group after another, so that the measured times don't overlap. The icon is loaded
// twice, first as a sprite and then as it is, to compare the two.
Routine AddressableTest::TimeAll() {
  co_await NextFrame();
  for (const std::string& label : labels) {
    co_await TimeLoad(label, label);
    co_await NextFrame();
    // Lets go of this group before the next one is timed. The three single loads at the end are
    // not cleared and stay in loaded_.
    loaded_.clear();
  }
  co_await Seconds(kSecondsBetweenLoads);
  co_await TimeLoad(Concat(kIconFolder, kIcon), Concat(kIcon, " Sprite"), true);
  co_await Seconds(kSecondsBetweenLoads);
  co_await TimeLoad(Concat(kIconFolder, kIcon), Concat(kIcon, " Object"));
  co_await Seconds(kSecondsBetweenLoads);
  co_await TimeLoad(Concat(kSkinFolder, kSkin), kSkin);
}

// The strings are taken by value, so the routine owns them while it waits.
Routine AddressableTest::TimeLoad(std::string key, std::string caption, bool asSprite) {
  const double start = Time::Real();
  // All loads of the key are requested before the first wait, so the time is that of the whole
  // group and not a sum of separate loads. If no address is found, both loops are skipped, but a
  // result line is still added.
  std::vector<Task<std::shared_ptr<engine::Asset>>> loads;
  for (const std::string& address : engine::FindAddresses({&key, 1}))
    loads.push_back(engine::LoadAsset(address));
  for (const auto& load : loads) {
    const std::shared_ptr<engine::Asset> asset = co_await load;
    // The conversion to a sprite happens before the clock is read, so its cost is part of the
    // result.
    loaded_.push_back(asSprite ? engine::AssetAs<engine::Sprite>(asset) : asset);
  }
  const float seconds = Time::Real() - start;
  loadingProgressText.push_back(FormatText("{0} take {1}s", caption, seconds));
}

void AddressableTest::OnDebugGui() {
  const Vec2 screen = engine::Screen::Size();
  engine::DebugGui::SetFontSize(ToInt(screen.y * kFontShare));
  // Lines are stacked from the top. The 15 labels and 3 single loads make 18 lines, which take up
  // 72 % of the height.
  for (size_t i = 0; i < loadingProgressText.size(); i++)
    engine::DebugGui::Label({0, labelHeight * i, screen.x, labelHeight}, loadingProgressText[i]);
}
DESCRIBED(AddressableTest);

void Test_SaveAndLoadObjects::Describe(Type<Test_SaveAndLoadObjects>& type) {
  type.Fields<&Test_SaveAndLoadObjects::tileTemplateList, &Test_SaveAndLoadObjects::createButton,
              &Test_SaveAndLoadObjects::saveButton, &Test_SaveAndLoadObjects::loadButton,
              &Test_SaveAndLoadObjects::dirtyFloorTrans, &Test_SaveAndLoadObjects::brushTrans,
              &Test_SaveAndLoadObjects::paintSphere>();
}
DESCRIBED(Test_SaveAndLoadObjects);

void Test_SaveAndLoadObjects::OnStart() {
  Tools::AddButtonEvent(createButton, [this] { CreateTiles(); });
  Tools::AddButtonEvent(saveButton, [this] { SaveTiles(); });
  Tools::AddButtonEvent(loadButton, [this] { LoadTiles(); });
  StartRoutine(CountPixels(engine::MakePaintable(dirtyFloorTrans, "_MainTex", Color())));
  // Without this, the first stroke would start at the origin instead of at the brush.
  lastBrushPos = brushTrans->Position();
}

// Refreshes floorCounts every 0.1 seconds rather than in each frame, and ends when the floor is
// gone.
Routine Test_SaveAndLoadObjects::CountPixels(Ref<engine::Paintable> floor) {
  while (floor) {
    floorCounts = floor->Count(kCountThreshold);
    co_await Seconds(kSecondsBetweenCounts);
  }
}

void Test_SaveAndLoadObjects::OnFrame() {
  const Vec3 place = brushTrans->Position();
  // Paints the whole way since the last frame, so a fast brush leaves no gaps.
  paintSphere->HitLine(lastBrushPos, place);
  lastBrushPos = place;
}

void Test_SaveAndLoadObjects::CreateTiles() {
  // Removes the previous tiles first, so repeated presses don't pile them up.
  DestoryAllTiles();
  for (int i = 0; i < kTileCount; i++) {
    // An empty template list makes at() throw, after the old tiles are already gone.
    const auto& pattern = tileTemplateList.at(Random::Range(0, static_cast<int>(tileTemplateList.size())));
    const Vec3 place{Random::Range(-kTileReach, kTileReach), 0, Random::Range(-kTileReach, kTileReach)};
    tileList.push_back(Copy(pattern, Object(), place));
  }
}

void Test_SaveAndLoadObjects::DestoryAllTiles() {
  // The list is emptied before the first tile is destroyed, so it never holds tiles that are
  // already destroyed. An empty list is fine.
  for (SceneObject* tile : std::exchange(tileList, {})) Destroy(tile);
}

void Test_SaveAndLoadObjects::SaveTiles() {
  for (const Ref<SceneObject>& tile : tileList) {
    Log("tile.name: ", tile->name);
    LogPlacement("tile.transform", *tile);
    Log("tile.transform.childCount: ", tile->ChildCount());
    // Only direct children are logged, not what hangs below them.
    for (const SceneObject* child : tile->Children()) {
      Log("tile.transform.GetChild(i).name", child->name);
      LogPlacement("tile.transform.GetChild(i)", *child);
    }
    Log("---------------------");
  }
}

double TestRoutine::minusTime() const { return Time::UtcMilliseconds() % 1000 - startSec; }

void TestRoutine::OnStart() {
  startSec = Time::UtcMilliseconds() % 1000;
  Note("OnStart");
  // All three routines and OnFrame raise the same timeNum, so the order in which they run decides
  // how many turns each routine takes.
  StartRoutine(CountAfterWaiting("Routine1"));
  StartRoutine(CountBeforeWaiting("Routine2"));
  StartRoutine(CountBeforeWaiting("Routine3"));
}

Routine TestRoutine::CountAfterWaiting(std::string name) {
  // The count goes up only after the wait. Others may raise it meanwhile, so this loop can end
  // after fewer than four turns.
  for (; timeNum < kLongRoutineSteps; timeNum++) {
    Note(name + " waits");
    co_await NextFrame();
    Note(name + " goes on");
  }
  Note(Concat(name, " ends at ", timeNum));
}

Routine TestRoutine::CountBeforeWaiting(std::string name) {
  // The count goes up before the wait, so the first routine to get here makes it 1. Another one
  // that begins later finds the condition false and ends without waiting.
  while (timeNum <= 0) {
    Note(name + " waits");
    timeNum++;
    co_await NextFrame();
    Note(name + " goes on");
  }
  Note(Concat(name, " ends at ", timeNum));
}

void TestRoutine::OnFrame() {
  // Stops counting once OnFrame has logged its last line, so a long run doesn't raise the number
  // forever.
  if (!frameIsDone_) timeNum++;
  NoteHook("OnFrame", frameIsDone_);
}

void TestRoutine::NoteHook(std::string_view hook, bool& isDone) {
  if (isDone) return;
  Note(Concat(hook, " at ", timeNum));
  // The flag is set after logging, so each hook still logs the first count above 1. With counts 1
  // and 2 it logs both, then falls silent.
  isDone = timeNum > 1;
}

void TestRoutine::Note(std::string_view step) const {
  Log("TestRoutine ", step, ": ", minusTime(), " ms, ", Time::Game(), " s");
}
DESCRIBED(TestRoutine);

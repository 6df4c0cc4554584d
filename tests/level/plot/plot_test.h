/*
 * Gives plot tests a builder to feed with layouts, and means to measure what it builds. The
 * fixture links the builder to a level whose step can be set directly. Choose only hands over a
 * layout, so the test has to start the builder itself, while Build runs InitHouse at once. After
 * that, nodes are looked up by path and walking distances are measured on the nav mesh.
 */
#pragma once

#include "engine/assets/assets.h"
#include "engine/assets/content.h"
#include "engine/navigation/navigation.h"
#include "level/main_game_scene.h"
#include "level/plot/house_generactor.h"
#include "level/plot/src_garden_logic.h"
#include "state/scene_common.h"
#include "support/game_test.h"
#include "support/tables.h"

MATCHER_P3(IsAt, x, y, z, "") {
  *result_listener << "which is " << arg.x << ", " << arg.y << ", " << arg.z;
  return Distance(arg, Vec3(x, y, z)) < 0.001f;
}

// Builds plots with the game's own builder. The level itself is disabled and never starts.
class PlotTest : public GameTestBase {
 protected:
  static constexpr int kGarbage = 48;  // pieces on a floor to vacuum

  PlotTest() {
    SetTableCell("新关卡表", 1, "level_drop", kGarbage);
    level = Spawn(R"({"components": [{"type": "MainGameScene", "enabled": false}]})")->Get<MainGameScene>();
    builder = Spawn(R"({"like": "Assets/Greenhold/level/builder.prefab"})")->GetInChildren<HouseGeneractor>();
    level->houseGeneractor = builder;
    level->stepType = EnumGameStepType::割草_草坪;
    SetTemplate("empty", "{}");
  }

  // Creates "test/NAME.prefab".
  static void SetTemplate(std::string_view name, std::string json) {
    engine::SetContent(Concat("test/", name, ".prefab"), std::move(json));
  }

  // Chooses a layout of bare ground, 4 x 4, with the shipped fence. `fields` are added or replaced.
  void Choose(std::string_view fields) {
    // Each call gets an address of its own, so that a layout can't be confused with an earlier one
    // of the same test. `fields` is pasted into the JSON after a comma and must hold at least one
    // member, without braces.
    const std::string address = Concat("test/layout_", layouts_++, ".asset");
    engine::SetContent("test/bare.asset",
                       R"({"type": "LevelConfig", "like": "Assets/Greenhold/base/Layout.asset",
      "groundSize": [4, 0, 4], "template_decorativeHouseObj": "test/empty.prefab"})");
    engine::SetContent(address,
                       Concat(R"({"type": "LevelConfig", "like": "test/bare.asset", )", fields, "}"));
    builder->levelConfig = engine::LoadNow<LevelConfig>(address);
  }

  void Build(std::string_view fields) {
    Choose(fields);
    builder->InitHouse();
  }

  static Src_GardenLogic* OpenGarden() {
    return SceneObject::Create("GardenLogic")->Add<Src_GardenLogic>()->Init();
  }

  SceneObject& At(std::string_view path) const {
    SceneObject* found = builder->Object()->FindChild(path);
    // Throwing names the wrong path in the test's output, where a null pointer would not.
    if (!found) throw std::runtime_error(Concat("no node ", path));
    return *found;
  }
  SceneObject& InGarden(std::string_view path) const { return At(Concat("GardenContainer/", path)); }

  static std::vector<std::string> NamesIn(const SceneObject& parent) {
    std::vector<std::string> names;
    for (const SceneObject* child : parent.Children()) names.push_back(child->name);
    return names;
  }

  // The length of the path; infinite if it doesn't end within 0.1 of the target.
  static float WayBetween(Vec3 from, Vec3 to) {
    engine::NavPath path;
    // A path that was found may still stop short of the target, so its last corner is checked. The
    // target's height is ignored.
    if (!engine::Navigation::FindPath(from, to, path) || Distance(path.corners.back(), Flat(to)) > 0.1f)
      return INFINITY;
    float length = 0;
    for (size_t i = 1; i < path.corners.size(); ++i) length += Distance(path.corners[i - 1], path.corners[i]);
    return length;
  }

  Ref<MainGameScene> level;
  Ref<HouseGeneractor> builder;

 private:
  int layouts_ = 0;
};

#include "level/main_game_scene.h"

#include "engine/assets/describe.h"
#include "state/scene_common.h"

void MainGameScene::Describe(Type<MainGameScene>& type) {
  type.Field("TestModel", &MainGameScene::TestModel);
  type.Field("isOpen_SpecLevel", &MainGameScene::isOpen_SpecLevel);
  type.Field("SpecLevel", &MainGameScene::SpecLevel);
}
DESCRIBED(MainGameScene);

void MainGameScene::OnWake() {
  instance = this;
  SceneCommon::Init();
}
void MainGameScene::OnStart() {}

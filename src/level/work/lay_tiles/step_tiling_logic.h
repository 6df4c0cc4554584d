#pragma once

#include "level/work/base_step_class.h"

class PaperBoxManager;
class Src_TileNew;

// Laying a floor: workers fetch tiles from the box and lay them on the free slots around themselves. In the
// garden's container for this work, the slots are the children of the first child.
class Step_TilingLogic : public BaseStepClass {
 public:
  static void Furnish(HouseGeneractor& builder, SceneObject* container);
  static void ShowDone(SceneObject* container);

  std::vector<Ref<Src_TileNew>> m_tileList;
  int m_currentTiledCount = 0;
  Ref<PaperBoxManager> paperBoxManager;
  Ref<SceneObject> addToolsTriggerObj;
  std::shared_ptr<engine::Material> tile_hand_material;

  int NeedTiledCount() const { return static_cast<int>(m_tileList.size()) - m_currentTiledCount; }
  void ShowTileRender();  // shows every tile and removes its collider
  // Sets `tile_hand_material` to the houses' new tile material, or to a plain one if the houses differ.
  void GetHandTileAndPaperBoxShapeAndMaterial();

  void Init(Src_LevelNode* node, Src_PlayerControl* thePlayer) override;
  void InitConfTools() override;
  void InitYewcroftTools() override;
  void InitRole(Src_BaseRoleControl* role) override;
  float GetProgress() override;
  void UpgradeCapacity() override;
  void UpgradeTools() override;
  void UpgradeRoleAndToolCart() override;
  void SelfOnTriggerEnter(Collider* other, Src_BaseRoleControl* role) override;
  void SelfOnTriggerExit(Collider* other, Src_BaseRoleControl* role) override;
  void SelfFixedUpdate() override;
  void SelfUpdate() override;
  void ArrowUpdate() override;
  void CleanItems() override;
  void GameSuccess() override;

 private:
  void InitPaperInnerTile();
  void MakeHandTile();
  void HideSlots();
  void InitCompanions();
  void CountLaid(const SceneObject* slot, const Src_BaseRoleControl& role);
  Vec3 SlotToPointAt();

  Ref<SceneObject> tileToolObj;        // the box from which tiles are fetched
  Ref<SceneObject> tileTool_PaperBox;  // the pile in it
  Ref<SceneObject> tile_hand_template;
  float tile_hand_height = 0;
  // The routines of the roles that are fetching tiles.
  OrderedMap<Ref<Src_BaseRoleControl>, RoutineHandle> m_curRoleDic;

  Ref<SceneObject> _StreamingLightEffectObj;  // marks the floor while the player carries tiles; may be null
  Ref<SceneObject> targetGuideObj;
  float guideInterval = 0;
  int guideCount = 0;  // the player's visits to the box
};

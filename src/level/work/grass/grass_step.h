#pragma once

#include "level/progress/judge_interaction_use_cell.h"
#include "level/work/carrying_step.h"
#include "level/work/grass/cut_grass_data.h"
#include "state/tables/enums.h"

class CutGrassHandler_Electricity;
class CutGrassHandler_Progress;
class GrassObjGrid;
class GrassTool;
struct CellGrass;

// The base class of steps on lawns, hedges and shrubs. By default, half of the progress is cutting and the
// other half carrying the stacks to the can. A step's Init lays its grids, calls InitCutPlugin and then this
// Init; Step_CutGrassLand shows how.
//
// On devices that can't draw tufts, the grass consists of single objects on a grid; see cell_grass.h.
class GrassStep : public CarryingStep {
 public:
  // By default, Furnish plants a lawn, and ShowDone shows it cut short.
  static void Furnish(HouseGeneractor& builder, SceneObject* lawn);
  static void ShowDone(SceneObject* lawn);

  RoleTable<GrassTool> m_rolePaintDic;  // each worker's tool; not everybody has one
  Ref<CutGrassHandler_Progress> handler_cutGrass;
  Ref<CutGrassHandler_Electricity> handler_electricity;

  const GrassObjGrid* grassObjs() const;  // null unless the grass consists of single objects
  bool IsAllCut() const { return progressPart1 >= kHalf; }

  void Init(Src_LevelNode* node, Src_PlayerControl* thePlayer) override;  // also initialises GoldManager
  float GetProgress() override;
  void SelfUpdate() override;
  void ArrowUpdate() override;
  void CollectSceneObject(SceneObject* stack, Src_BaseRoleControl* role) override;
  void SelfOnTriggerEnter(Collider* other, Src_BaseRoleControl* role) override;
  void GameSuccess() override;
  void CleanAllGrassRenderer() override;

 protected:
  static constexpr char kChargingArea[] = "燃料补充区域";
  static constexpr float kCutEnough = 0.98f;  // cutting this share of the cells counts as cutting all

  struct GrassMask {  // a texture that shows where no grass grows
    const char *texture, *channel, *storageName;
  };

  static void SetOnGrass(const SceneObject* container, std::string_view property, float value);

  // Beginning

  const CellGrass* GrassByCells() const;  // null unless the grass consists of single objects
  void AddGrid(std::shared_ptr<JudgeInteractionUseCell> grid);  // its open cells count towards the progress
  void AddMaskedGrid(const SceneObject* grass, const engine::Material& material, EPlaneModel plane,
                     const GrassMask& mask);
  enum class LawnPieces { First, All };
  void LayLawnGrids(LawnPieces counted);  // works for tufts and for grass that consists of single objects
  void InitCutPlugin(const GrassWork& work, GrassUpDirection up = GrassUpDirection::朝上);
  void CountItemsBy(std::string_view dropPercentKey);  // sets `totalItemCount` from a row of the common table
  void AddStackCarrier(Src_BaseRoleControl* role);     // adds a carrier and a thrower, but no pick-up trigger
  // Friends cut and carry, dogs follow and carry. Returns the friends' handler.
  AIStepHandler* InitCompanions();

  // At work

  virtual void UpdateTools();     // called in every frame, after the progress bar's update
  virtual void ReportCapacity();  // reports how full the player's carrier is
  virtual void Recharge(Src_BaseRoleControl* role, Vec3 station);
  float CutShare() const;
};

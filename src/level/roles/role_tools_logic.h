#pragma once

#include <map>

#include "level/roles/role_tools.h"
#include "state/tables/enums.h"

namespace engine {
class MeshRenderer;
}

// A set of tools. It finds them by name below its object (child 0 is the model, child 1 contains the parts
// that do the work), and gives each tool the model and the size that belong to its upgrade level.
class RoleToolsLogic : public Component, public RoleTools {
 public:
  enum class EMatStatus { None, Normal, Super };
  struct ToolData {  // the colour, model and size that a tool has now
    EMatStatus matState = EMatStatus::None;
    std::string path;
    float value = 0;
  };

  virtual bool IsCart() const { return false; }
  virtual SceneObject* RiderAnchor() const { return nullptr; }  // only a cart has these two
  virtual SceneObject* Hopper() const { return nullptr; }

  virtual void Reset();
  virtual void BindTools();  // finds the parts that are still null; records the sizes the first time
  virtual void InitToolsConf();
  virtual void HideAllObj() { HideTools(); }
  virtual void BindDevTools();
  virtual void BindArtTools();
  virtual void UpgradeTools(EToolsType kind);
  virtual void UpgradeToolsProperties(EToolsType kind, float factor);
  virtual void UpgradeToolsModel(EToolsType kind, const std::string& modelPath, const std::string& bagPath);
  virtual void UpgradeRoleModel() {}
  virtual void UpgradeToolsMat(EToolsType kind);  // makes the tool golden while the super-tool prop runs

  void UpgradeRoleModel(const Template* model);
  void UpgradeToolsTriggerProperties(EToolsType kind, float factor);
  // A copy of the template takes the object's place. Without a template the old one stays.
  static void ChangeModel(Ref<SceneObject>& object, const Template* replacement);
  void ScaleBag(float scaleRatio);  // relative to its size in the template

  // The original measures, from the template.
  Vec3 initHammerScale = kOne, initMopScale = kOne, initVacuumScale = kOne, initScrubberScale = kOne;
  Vec3 initPoolCleanerScale = kOne;  // the scale in the world
  Vec3 initRecycleTrashCheckerScale = kOne, initCleanerCheckerScale = kOne, initCleanerCheckerRadius = kOne;
  float sphereTriggerTransRadius = 0;
  float originFallRadius = 0, initPaintRadius = 0, initPoolRadius = 0;
  Vec3 initPaintSize = kOne, initPoolSize = kOne;
  Vec3 initPaintDirtyWaterScale{}, initPaintPoolDirtyWaterScale{};
  Vec3 initLocalScale = kOne, initLocalBagGroupScale = kOne;
  Vec3 initToolPoolPos{};  // where the pool cleaner's head rests

  // These values depend on the tool's level.
  float initFallRadius = 0;
  float initConfTriggerRadius = 0;  // reach for laying tiles

  bool isBind = false;
  std::map<EToolsType, ToolData> m_curToolDataDic;

  static void Describe(Type<RoleToolsLogic>& type);
  void OnWake() override { AddRecycleTrigger(); }

 protected:
  void RecordSizes();
  void BindPoolCleanerParts();

 private:
  static SceneObject* WorkingEnd(const SceneObject* tool);  // the part that grows with the tool's level
  void BindToolParts();
  void ResetArtFiled();
  SceneObject* HeldTool(EToolsType kind) const;
  std::vector<engine::MeshRenderer*> PaintedParts(EToolsType kind) const;
  void ShowSuperEffect(EToolsType kind, bool shown);
  Routine FollowPoolCleaner(Ref<SceneObject> effect);

  Vec3 subPosPoolCleaner{};  // from the pool cleaner's head to its node "中间点", where the effect is shown
  RoutineHandle superEffectRoutine_;
};

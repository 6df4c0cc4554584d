#pragma once

#include "level/roles/role_tools_logic.h"

// The tool set of the ride-on cart, which carries a large tool for each kind of work indoors. The children of
// its object are the art, the parts that do the work, and the camera that shows the cart when it appears.
class CartToolsLogic : public RoleToolsLogic {
 public:
  Ref<SceneObject> cartObj, cartBodyObj;
  Ref<SceneObject> roleObj;                   // where the rider stands
  Ref<SceneObject> tillingObj, transportObj;  // the racks for tiles and for furniture
  Ref<SceneObject> carHopperObj;
  Ref<SceneObject> Vcam_ToolsCart;
  Ref<SceneObject> adTextObj, remainTimeTextObj;
  Ref<SceneObject> liveParticleObj, particleUpCartObj, particleDownCartObj;

  void InitToolCart();  // shows the cart without a rider
  void ShowCurrentUseTools();

  bool IsCart() const override { return true; }
  SceneObject* RiderAnchor() const override { return roleObj; }
  SceneObject* Hopper() const override { return carHopperObj; }
  void Reset() override;
  void BindTools() override;
  void BindArtTools() override;
  void HideAllObj() override;

  // Each tool has one model and one size. Only the reach for laying tiles grows.
  void UpgradeToolsProperties(EToolsType kind, float factor) override;
  void UpgradeToolsModel(EToolsType kind, const std::string& model, const std::string& bag) override {}
  void UpgradeToolsMat(EToolsType kind) override {}

  static void Describe(Type<CartToolsLogic>& type);

 private:
  bool isMeasured_ = false;
};

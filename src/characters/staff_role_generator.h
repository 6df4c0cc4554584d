#pragma once

#include "framework/engine_names.h"
#include "state/tables/enums.h"

namespace engine {
class Material;
}
struct RoleSkinData;

using PartModel = std::shared_ptr<Template>;

// Replaces a shared default part on one body, for example to give the companion its own colours, or the
// player a cap at work.
struct OwnDefaultPart {
  ESex sex = ESex::男;
  ESkinPart part = ESkinPart::头部;
  bool underTop = false;  // for trousers under a top from the wardrobe, where a bib would show through
  PartModel model;

  static void Describe(Type<OwnDefaultPart>& type);
};

// The body of a role, merged from the part models of its saved skins. Child 0 is the skeleton.
class StaffRoleGenerator : public Component {
 public:
  std::shared_ptr<engine::Material> skinColorMaterial_male, skinColorMaterial_female;
  int id = 0;
  std::string skinColorName = "白";
  ESex sex = ESex::男;
  Ref<SceneObject> root;
  PartModel head, body, hand, leg, foot;       // `hand` is only set in the template
  std::shared_ptr<engine::Material> temp_mat;  // for the pieces that show bare skin
  std::vector<OwnDefaultPart> ownDefaults;

  // With `isShowDisplay`, the player's body and the companion's body swap skins while the player controls
  // the companion.
  void Init(int roleId, bool isShowDisplay, std::string colourName);
  void RefreshRoleSkin();
  void RefreshRoleTempSkin(int roleId, ESex look);  // lasts until the next RefreshRoleSkin; keeps temp_mat
  void RefreshRoleSkin2(const RoleSkinData& skins, ESex look);
  void RefreshSkinData3(PartModel newHead, PartModel top, PartModel trousers, PartModel shoes);
  void ChangeEquipment(int roleId, ESkinPart part, int skinId);  // call it once the skin is saved
  void Bind();
  void Refresh(std::initializer_list<PartModel> parts);

  static void Describe(Type<StaffRoleGenerator>& type);

 private:
  PartModel ModelOf(int skinId, ESkinPart part, ESex look, bool underTop = false) const;

  bool isShowDisplay_ = false;
};

// Builds a body from parts that are set in the template or copied from the player.
class StaffNpcGenerator : public Component {
 public:
  bool isDebug = false;  // also shows every piece by itself, below `temp_parent`
  std::shared_ptr<engine::Material> skinColorMaterial_male, skinColorMaterial_female;
  Ref<SceneObject> root;
  PartModel head, body, leg, foot;
  Ref<SceneObject> temp_parent;

  void Bind();
  void Refresh(std::initializer_list<PartModel> parts);

  void OnWake() override;
  static void Describe(Type<StaffNpcGenerator>& type);
};

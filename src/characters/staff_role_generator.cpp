/*
 * Dresses a character by merging the meshes of its separate parts onto one skeleton.
 * StaffRoleGenerator finds its models through the role's saved skins: ids become models in
 * ModelOf, Bind looks up the skeleton, and Refresh splits the models into pieces and combines
 * them. Init must come first, because it sets the role, the sex and the skin materials that the
 * later steps use. StaffNpcGenerator uses the parts it already holds and picks the skin material
 * for each part separately.
 */
#include "characters/staff_role_generator.h"

#include "characters/u_combine_skinned_mgr.h"
#include "engine/assets/describe.h"
#include "engine/assets/template.h"
#include "framework/tessel/res.h"
#include "state/save/equipment_manager.h"
#include "state/save/item_data_system.h"
#include "state/save/staff_save_data.h"
#include "state/tables/new_config.h"

namespace {
using engine::Material;
using engine::SkinnedMeshRenderer;
using Vela::Skin::SkinPiece;
using Vela::Skin::UCombineSkinnedMgr;

constexpr std::string_view kMaleSkin = "Assets/Arts/装扮皮肤功能/皮肤_通用男.mat";
constexpr std::string_view kFemaleSkin = "Assets/Arts/装扮皮肤功能/皮肤_通用女.mat";
constexpr std::string_view kRoleSkinWord = "肤", kFigureSkinWord = "肤色";  // in the names of skin materials
constexpr int kNothing = RoleSkinData::kNothing;

// Returns child 0, and hides the placeholder in it.
SceneObject* PrepareSkeleton(SceneObject* generator) {
  // Without a child 0, this logs an error and returns null; both Refresh methods then combine
  // nothing.
  SceneObject* skeleton = generator->Child(0);
  if (!skeleton)
    Error("A body needs its skeleton as first child: ", generator->Path());
  else if (SceneObject* placeholder = skeleton->Child(1))
    placeholder->SetActive(false);
  return skeleton;
}

const SkinnedMeshRenderer* RendererOf(const PartModel& part) {
  // Null for an empty part or one without a skinned mesh; both Refresh methods skip it.
  return part ? part->Root()->GetInChildren<SkinnedMeshRenderer>() : nullptr;
}

bool IsSuit(int skinId) {
  // No skin, or an id that isn't in the item table, counts as no suit.
  const 道具表_Entity* item = skinId == kNothing ? nullptr : NewConfig::data_Items().Items.Get(skinId);
  return item && item->subtype == EnumName(ESkinPart::上下装);
}
}  // namespace

void StaffRoleGenerator::Init(int roleId, bool isShowDisplay, std::string colourName) {
  id = roleId;
  sex = StaffSaveData::GetSexById(id);
  skinColorName = std::move(colourName);
  skinColorMaterial_male = Res::getRes<Material>(kMaleSkin);
  skinColorMaterial_female = Res::getRes<Material>(kFemaleSkin);
  // Must be set before RefreshRoleSkin, which reads it to decide whose look to show.
  isShowDisplay_ = isShowDisplay;
  if (sex == ESex::男 || sex == ESex::女) RefreshRoleSkin();
}

void StaffRoleGenerator::RefreshRoleSkin() {
  // With isShowDisplay_, the role may wear the look of another role. The sex must then come from
  // that role too, so that models and skin material match.
  const int shown = isShowDisplay_ ? EquipmentManager::Instance()->GetUsingSkinRoleID(id) : id;
  const ESex look = isShowDisplay_ ? StaffSaveData::GetSexById(shown) : sex;
  temp_mat = look == ESex::男 ? skinColorMaterial_male : skinColorMaterial_female;
  RefreshRoleTempSkin(shown, look);
}

// Leaves temp_mat alone, so the skin material is still the one from the last RefreshRoleSkin.
void StaffRoleGenerator::RefreshRoleTempSkin(int roleId, ESex look) {
  RefreshRoleSkin2(EquipmentManager::Instance()->GetRoleSkinData(roleId), look);
}

void StaffRoleGenerator::RefreshRoleSkin2(const RoleSkinData& skins, ESex look) {
  // The last argument for the trousers tells whether a top is worn, because the default trousers
  // may differ under a top.
  RefreshSkinData3(ModelOf(skins.Hat, ESkinPart::头部, look), ModelOf(skins.Cloth, ESkinPart::上衣, look),
                   ModelOf(skins.Pants, ESkinPart::裤子, look, skins.Cloth != kNothing),
                   ModelOf(skins.Shoes, ESkinPart::鞋子, look));
}

void StaffRoleGenerator::RefreshSkinData3(PartModel newHead, PartModel top, PartModel trousers,
                                          PartModel shoes) {
  // `hand` isn't replaced here, yet Bind merges it with the others.
  head = std::move(newHead);
  body = std::move(top);
  leg = std::move(trousers);
  foot = std::move(shoes);
  Bind();
}

void StaffRoleGenerator::ChangeEquipment(int roleId, ESkinPart part, int skinId) {
  // A suit is taken off as a whole: when a skin replaces one half, the other half gets its default model.
  const RoleSkinData saved = EquipmentManager::Instance()->GetRoleSkinData(roleId);
  // Comes before the tests of `part`, because one suit id supplies the models of both halves.
  if (IsSuit(skinId)) {
    body = ModelOf(skinId, ESkinPart::上衣, sex);
    leg = ModelOf(skinId, ESkinPart::裤子, sex);
  } else if (part == ESkinPart::头部) {
    head = ModelOf(skinId, part, sex);
  } else if (part == ESkinPart::上衣) {
    body = ModelOf(skinId, part, sex);
    // Default trousers are chosen again even if no suit was worn: putting on or taking off a top
    // changes underTop, and so perhaps the model.
    if (saved.Pants == kNothing) leg = ModelOf(kNothing, ESkinPart::裤子, sex, skinId != kNothing);
  } else if (part == ESkinPart::裤子) {
    leg = ModelOf(skinId, part, sex, saved.Cloth != kNothing);
    // Without a saved top, `body` may still hold the upper half of a suit, so it goes back to the
    // default.
    if (saved.Cloth == kNothing) body = ModelOf(kNothing, ESkinPart::上衣, sex);
  } else if (part != ESkinPart::上下装) {
    foot = ModelOf(skinId, part, sex);
  }
  Bind();
}

void StaffRoleGenerator::Bind() {
  root = PrepareSkeleton(Object());
  Refresh({head, body, hand, leg, foot});
}

void StaffRoleGenerator::Refresh(std::initializer_list<PartModel> parts) {
  // Splitting puts temp_mat in place of the skin materials, which are recognised by kRoleSkinWord
  // in their names.
  std::vector<SkinPiece> pieces;
  for (const PartModel& part : parts)
    if (const SkinnedMeshRenderer* renderer = RendererOf(part))
      std::ranges::move(UCombineSkinnedMgr::Split(*renderer, kRoleSkinWord, temp_mat),
                        std::back_inserter(pieces));
  // With nothing to combine, the skeleton keeps what it had.
  if (pieces.empty())
    Warn("没有装备进行合成！！！");
  else if (root)
    UCombineSkinnedMgr::CombineObject2(root, pieces);
}

PartModel StaffRoleGenerator::ModelOf(int skinId, ESkinPart part, ESex look, bool underTop) const {
  // A default of this generator counts only if sex, part and underTop all match, and the first
  // match wins. Callers pass underTop as true only for trousers, so an entry for another part must
  // have it false. Without a match, ItemDataSystem is asked, also for kNothing.
  if (skinId == kNothing)
    for (const OwnDefaultPart& own : ownDefaults)
      if (own.sex == look && own.part == part && own.underTop == underTop) return own.model;
  return ItemDataSystem::GetSkinModel(skinId, part, look);
}

void StaffNpcGenerator::OnWake() {
  // Materials that are already set take precedence. Bind doesn't load them, so they must be there
  // before it is called.
  if (!skinColorMaterial_male) skinColorMaterial_male = Res::getRes<Material>(kMaleSkin);
  if (!skinColorMaterial_female) skinColorMaterial_female = Res::getRes<Material>(kFemaleSkin);
  root = PrepareSkeleton(Object());
  Refresh({head, body, leg, foot});
}

void StaffNpcGenerator::Bind() {
  Log("SkinBind Refresh");
  root = PrepareSkeleton(Object());
  Refresh({head, body, leg, foot});
}

void StaffNpcGenerator::Refresh(std::initializer_list<PartModel> parts) {
  // Removes the debug pieces of the previous run first, so they disappear even if there is no
  // skeleton or isDebug has been turned off.
  DestroyNow(temp_parent.Get());
  if (!root) return;
  if (isDebug) temp_parent = SceneObject::Create("临时合成父节点", Object());

  std::vector<SkinPiece> pieces;
  // Used only in the names of debug objects. Parts without a renderer don't count, so the first
  // part that has one gets 0.
  int number = 0;
  for (const PartModel& part : parts) {
    const SkinnedMeshRenderer* renderer = RendererOf(part);
    if (!renderer) continue;
    // The object's name decides the sex: without 男 in it, the part gets the female material.
    const bool isMale = renderer->Object()->name.find("男") != std::string::npos;
    const auto& skin = isMale ? skinColorMaterial_male : skinColorMaterial_female;
    for (const SkinPiece& piece : UCombineSkinnedMgr::Split(*renderer, kFigureSkinWord, skin)) {
      pieces.push_back(piece);
      if (isDebug)
        UCombineSkinnedMgr::ShowPiece(
            SceneObject::Create(Concat("部件", number, "_", piece.subMesh), temp_parent), root, piece);
    }
    number++;
  }
  UCombineSkinnedMgr::CombineObject2(root, pieces);
}

void OwnDefaultPart::Describe(Type<OwnDefaultPart>& type) {
  type.Fields<&OwnDefaultPart::sex, &OwnDefaultPart::part, &OwnDefaultPart::underTop,
              &OwnDefaultPart::model>();
}
DESCRIBED(OwnDefaultPart);

void StaffRoleGenerator::Describe(Type<StaffRoleGenerator>& type) {
  type.Fields<&StaffRoleGenerator::skinColorMaterial_male, &StaffRoleGenerator::skinColorMaterial_female,
              &StaffRoleGenerator::id, &StaffRoleGenerator::skinColorName, &StaffRoleGenerator::sex,
              &StaffRoleGenerator::root, &StaffRoleGenerator::head, &StaffRoleGenerator::body,
              &StaffRoleGenerator::hand, &StaffRoleGenerator::leg, &StaffRoleGenerator::foot,
              &StaffRoleGenerator::temp_mat, &StaffRoleGenerator::ownDefaults>();
  // Named by hand, because the name differs from that of the member.
  type.Field("_isShowDisplay", &StaffRoleGenerator::isShowDisplay_);
}
DESCRIBED(StaffRoleGenerator);

void StaffNpcGenerator::Describe(Type<StaffNpcGenerator>& type) {
  type.Fields<&StaffNpcGenerator::isDebug, &StaffNpcGenerator::skinColorMaterial_male,
              &StaffNpcGenerator::skinColorMaterial_female, &StaffNpcGenerator::root,
              &StaffNpcGenerator::head, &StaffNpcGenerator::body, &StaffNpcGenerator::leg,
              &StaffNpcGenerator::foot, &StaffNpcGenerator::temp_parent>();
}
DESCRIBED(StaffNpcGenerator);

// Furniture: the slots that new pieces are carried to, and the old pieces that are to be smashed.

#include "engine/assets/template.h"
#include "engine/graphics/renderer.h"
#include "engine/navigation/nav_obstacle.h"
#include "framework/tag_layer.h"
#include "framework/vela/mesh_tool.h"
#include "level/plot/house_generactor.h"
#include "level/plot/pieces.h"
#include "state/instance_manager.h"
#include "state/save/mini_game_task.h"

using namespace construction;
using engine::BoxCollider;

namespace {

constexpr char kHolder[] = "家具";
constexpr char kHint[] = "家具位置提示";
constexpr char kHintTemplate[] = "Assets/Game/ArtAsset/触发区域/家具位置提示.prefab";
constexpr char kReceiver[] = "放家具触发器接收器";

constexpr Vec3 kOnTheFloor{0, 0.01f, 0};
constexpr float kLowestInTheWay = 0.2f;  // anything lower, like a rug, is walked over
constexpr float kRugLift = 0.05f;
constexpr float kHeadroom = 2;  // added to the box's height, so that nobody climbs on it
constexpr float kHintMargin = 0.1f;
constexpr float kHintSignScale = 0.5f;
constexpr float kOldPieceHeight = 0.5f;
constexpr float kOldHintScale = 1.05f;

// Reuses a box that is already there, so repeated calls don't stack colliders.
void SetBox(SceneObject* object, Vec3 size, Vec3 centre) {
  auto* box = object->GetOrAdd<BoxCollider>();
  box->SetSize(size);
  box->SetCentre(centre);
}

// The slot takes over the model's position and rotation, so that its box is parallel to the model.
SceneObject* Wrap(SceneObject* model) {
  // Read before the model leaves its parent, as it is needed for the slot's name and for its place
  // among the siblings.
  const int index = model->Index();
  Vec3 angles = model->LocalEuler();
  SceneObject* slot = CreateNode(Concat("家具_", index), model->Parent(), model->LocalPosition());
  model->SetParent(SceneObject::Create(kHolder, slot), /*keepWorld=*/false);
  model->SetLocalPosition(kZero);
  model->SetLocalEuler(kZero);
  // The caller walks the children by index. If the slot stayed at the end, the next piece would
  // slide into this index and be skipped.
  slot->SetIndex(index);

  // A lone mesh may have a rotation of its own, which moves to the slot too: a model at 30 degrees
  // about y with a mesh at 60 gives a slot at 90 and a mesh at 0.
  if (const auto meshes = slot->GetAllInChildren<engine::MeshRenderer>(); meshes.size() == 1) {
    angles += meshes[0]->Object()->LocalEuler();
    meshes[0]->Object()->SetLocalEuler(kZero);
  }
  slot->SetLocalEuler(angles);
  return slot;
}

// sizeMultiply changes only the footprint, not the height.
void PutInTheWay(SceneObject* holder, const Bounds& measured, Vec3 size, float sizeMultiply) {
  const Vec3 box{size.x * sizeMultiply, measured.Size().y + kHeadroom, size.z * sizeMultiply};
  const Vec3 centre = measured.Centre() + kDown * ((measured.Size().y - size.y) / 2);
  // Raised by half the headroom, so that all of it is added on top. A piece of height 1 centred at
  // 0.5 gets a box of height 3 centred at 1.5, and its bottom stays at 0.
  SetBox(holder, box, centre + kUp * (kHeadroom / 2));
  auto* obstacle = holder->GetOrAdd<engine::NavObstacle>();
  obstacle->SetSize(box);
  obstacle->SetCentre(centre);
  // The box takes over from the detailed mesh colliders.
  for (auto* mesh : holder->GetAllInChildren<engine::MeshCollider>(true)) DestroyNow(mesh);
}

void LayFlat(SceneObject* holder) {
  DestroyNow(holder->Get<BoxCollider>());
  DestroyNow(holder->Get<engine::NavObstacle>());
  holder->SetPosition(holder->Position() + kUp * kRugLift);
}

void PlaceHint(SceneObject* hint, Vec3 centre, Vec3 size) {
  // The hint is square, whichever way the piece is longer: 1.2 by 0.8 gives a side of 1.3.
  hint->SetLocalPlacement(Flat(centre), kNoRotation, Vec3(std::max(size.x, size.z) + kHintMargin));
  if (SceneObject* sign = hint->Child(0)) sign->SetLocalScale(Vec3(kHintSignScale));
  if (hint->Get<BoxCollider>()) SetBox(hint, kOne, kUp / 2.f);

  // A sibling of the hint with the same position and scale, so its unit box covers the same
  // square. Raising that box by half keeps its bottom on the floor.
  SceneObject* receiver = CreateNode(kReceiver, hint->Parent(), hint->LocalPosition());
  receiver->SetLocalScale(hint->LocalScale());
  receiver->SetLayer(TagLayer::layer_TransformFurniture());
  receiver->tag = TagLayer::tag_InRoomPositionTip;
  SetBox(receiver, kOne, kUp / 2.f);
  receiver->Need<BoxCollider>()->SetTrigger(true);  // or workers would get stuck: paths don't avoid it
}

}  // namespace

// Brings each child into the form of a slot with a holder and a hint, then measures the holder to
// choose between an obstacle and something flat. Children that have a holder or a hint already
// keep it.
void HouseGeneractor::SetBoxColliderAndNavObsNew(SceneObject* nodeParent, float sizeMultiply) const {
  for (int i = 0; i < nodeParent->ChildCount(); ++i) {
    SceneObject* slot = nodeParent->NeedChild(i);
    if (!slot->FindChild(kHolder)) slot = Wrap(slot);
    SceneObject* holder = slot->NeedChild(kHolder);
    SceneObject* hint = slot->FindChild(kHint);
    if (!hint) {
      hint = InstanceManager::CreateObj(kHintTemplate, slot, slot->Position());
      hint->name = kHint;
    }

    const Bounds measured = MeshTool::SpownCollider(holder);
    // Brings the measured size into the slot's own units: 2 wide at a world scale of 2 becomes 1.
    const Vec3 size = measured.Size() / slot->WorldScale();
    if (size.y < kLowestInTheWay) {
      LayFlat(holder);
    } else {
      PutInTheWay(holder, measured, size, sizeMultiply);
    }

    // In a mini game the hint is hidden, and no receiver for furniture is created either.
    if (MiniGameTask::IsMiniGameStep()) {
      hint->SetActive(false);
    } else {
      PlaceHint(hint, measured.Centre(), size);
    }
  }
}

// Every piece must have both a model node and a hint. The two get the same box, but the hint is
// drawn 5% larger, so that it shows around the model.
void HouseGeneractor::SetBoxColliderAndNavObsBroke(SceneObject* nodeParent) const {
  for (const SceneObject* piece : nodeParent->Children()) {
    SceneObject* model = piece->NeedChild("家具模型节点");
    SceneObject* hint = piece->NeedChild(kHint);
    const Bounds measured = MeshTool::SpownCollider(model);
    Vec3 size = measured.Size() / piece->WorldScale();
    // At a world scale of 1 the box is 0.5 high. At 0.25 the division gives 2, which is capped at
    // 1.
    size.y = std::min(kOldPieceHeight / piece->WorldScale().y, 1.f);
    // Lowers the centre to keep the bottom in place: a height of 2 centred at 1 becomes 0.5
    // centred at 0.25.
    const Vec3 centre = measured.Centre() + kDown * ((measured.Size().y - size.y) / 2);
    for (SceneObject* boxed : {model, hint}) SetBox(boxed, size, centre);
    hint->SetLocalPlacement(model->LocalPosition(), model->LocalRotation(),
                            model->LocalScale() * kOldHintScale);
  }
}

void HouseGeneractor::CreateNewFurnitureParentTrans(int houseIndex) {
  const auto& furniture = Required(houseConfigs.at(houseIndex)->newFurnitureTemplate, "newFurnitureTemplate");
  const Ref<SceneObject> node = Copy(furniture, Houses[houseIndex]);
  node->SetLocalPosition(kOnTheFloor);
  // Only after the copy hangs in its house, since the sizes are divided by the world scale.
  SetBoxColliderAndNavObsNew(node, 1);
  newFurnitureParentTrans[houseIndex] = node;
}

void HouseGeneractor::CreateOldFurnitureParentTrans(int houseIndex) {
  const auto& furniture =
      Required(houseConfigs.at(houseIndex)->brokeFurnitureTemplate, "brokeFurnitureTemplate");
  const Ref<SceneObject> node = Copy(furniture, Houses[houseIndex]);
  node->SetLocalPosition(kOnTheFloor);
  // The pieces are one level deeper here than in the new furniture, under the template's first
  // child.
  SetBoxColliderAndNavObsBroke(node->NeedChild(0));
  oldFurnitureParentTrans[houseIndex] = node;
}

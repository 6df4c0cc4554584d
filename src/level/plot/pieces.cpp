/*
 * Measures templates, splits lengths into pieces and places copies for the code that builds a
 * plot. A missing or unusable part of the layout ends in an exception that names the layout, so
 * callers can use the results without checking them for null. The direction tables are indexed by
 * HouseSide and must keep its order.
 */
#include "level/plot/pieces.h"

#include <stdexcept>

#include "engine/assets/template.h"
#include "engine/graphics/renderer.h"
#include "engine/navigation/nav_obstacle.h"
#include "engine/physics/collider.h"
#include "level/main_game_scene.h"

namespace construction {

std::string LayoutLacks(std::string_view what) {
  return Concat("the layout ", MainGameScene::instance->levelConfigResName, " needs ", what);
}

void ThrowLayoutError(std::string_view what) { throw std::runtime_error(LayoutLacks(what)); }

engine::Renderer* RendererOf(const SceneObject* object, std::string_view what) {
  auto* renderer = Required(object, what)->GetInChildren<engine::MeshRenderer>(true);
  if (!renderer) ThrowLayoutError(Concat("a mesh in ", what));
  return renderer;
}

Vec3 SizeOf(const std::shared_ptr<Template>& piece, std::string_view what) {
  // Widths end up as divisors, in SplitRun for example, so a piece without one is refused here.
  const Vec3 size = RendererOf(Required(piece, what)->Root(), what)->WorldBounds().Size();
  if (size.x <= 0) ThrowLayoutError(Concat("a width for ", what));
  return size;
}

// Pieces of 2 fill 7.5 as three whole ones and one of 1.5, and 7 as two whole ones and one of 3: a
// rest of up to half a piece is merged into the last piece.
Run SplitRun(float length, float pieceWidth) {
  const int whole = FloorToInt(length / pieceWidth);
  const float rest = length - whole * pieceWidth;
  if (rest / pieceWidth > 0.5f) return {std::max(whole + 1, 0), rest};
  return {std::max(whole, 0), pieceWidth + rest};
}

SceneObject* CreateNode(std::string name, SceneObject* parent, Vec3 localPosition, float yaw) {
  SceneObject* node = SceneObject::Create(std::move(name), parent);
  node->SetLocalPlacement(localPosition, Euler(0, yaw, 0), kOne);
  return node;
}

SceneObject* Place(const std::shared_ptr<Template>& piece, SceneObject* parent, Vec3 localPosition,
                   Vec3 scale, float yaw) {
  const Ref<SceneObject> copy = Copy(piece, parent);
  copy->SetLocalPlacement(localPosition, Euler(0, yaw, 0), scale);
  return copy;
}

const std::shared_ptr<Template>& OneOf(const std::vector<std::shared_ptr<Template>>& kinds,
                                       std::string_view what) {
  if (kinds.empty()) ThrowLayoutError(what);
  // With a single kind no random number is drawn.
  return Required(kinds[kinds.size() == 1 ? 0 : Random::Range(0, static_cast<int>(kinds.size()))], what);
}

Vec3 Outward(HouseSide side) {
  constexpr Vec3 kOutward[] = {{0, 0, -1}, {0, 0, 1}, {-1, 0, 0}, {1, 0, 0}};
  return kOutward[static_cast<int>(side)];
}

float YawOf(HouseSide side) {
  constexpr float kYaw[] = {0, 180, 90, -90};
  return kYaw[static_cast<int>(side)];
}

void Show(SceneObject* object, bool shown) {
  if (object) object->SetActive(shown);
}

void DissolveGrids(SceneObject* floor) {
  if (!floor) return;
  // Iterates over a copy, because the loop body changes the floor's list of children.
  for (SceneObject* grid : std::vector(floor->Children())) {
    // A child with a renderer is a piece itself, and one without children has nothing to hand
    // over.
    if (grid->Get<engine::Renderer>() || grid->ChildCount() == 0) continue;
    while (SceneObject* piece = grid->Child(0)) piece->SetParent(floor);
    DestroyNow(grid);
  }
}

void MakeBoxesObstacles(const SceneObject* root) {
  for (const engine::BoxCollider* box : root->GetAllInChildren<engine::BoxCollider>()) {
    // Reuses an obstacle that is already there, so a second call just updates it.
    auto* obstacle = box->Object()->GetOrAdd<engine::NavObstacle>();
    obstacle->SetSize(box->Size());
    obstacle->SetCentre(box->Centre());
  }
}

}  // namespace construction

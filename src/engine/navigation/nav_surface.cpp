/*
 * Gathers ground triangles from the colliders of an object and those below it, makes a mesh of
 * them and has the registry cut the obstacles out. Later obstacle changes reach the mesh through
 * the registry, but a changed ground collider needs a new Build. The registry keeps a plain
 * pointer, so OnDisable must take the surface out again.
 */
#include "engine/navigation/nav_surface.h"

#include "engine/assets/describe.h"
#include "engine/debug/log.h"
#include "engine/navigation/nav_mesh.h"
#include "engine/navigation/registry.h"
#include "engine/physics/collider.h"
#include "engine/physics/shape.h"
#include "engine/scene/project.h"

namespace engine {

NavSurface::NavSurface() = default;
NavSurface::~NavSurface() = default;

void NavSurface::Build() {
  const int groundLayer = LayerNumber(layer);
  std::vector<Vec3> triangles;
  for (const Collider* collider : Object()->GetAllInChildren<Collider>()) {
    if (!collider->IsEnabled() || collider->IsTrigger() || collider->Object()->Layer() != groundLayer)
      continue;
    if (const std::optional<Collider::Form> form = collider->Measure()) {
      physics::Shape(form->size, form->centre, form->rotation).AppendTriangles(triangles);
    }
  }
  if (triangles.empty())
    Error("NavSurface ", Object()->Path(), ": no ground on layer \"", layer, "\" below it");
  // This replaces an earlier mesh even if there are no triangles. Cuts made in the old one are
  // lost with it, hence the full carve.
  mesh_ = std::make_unique<navigation::NavMesh>(triangles);
  navigation::Registry::Current().CarveWhole(*this);
}

void NavSurface::OnEnable() { navigation::Registry::Current().Add(*this); }
void NavSurface::OnDisable() { navigation::Registry::Current().Remove(*this); }

void NavSurface::Describe(Type<NavSurface>& type) {
  type.Fields<&NavSurface::agentType, &NavSurface::layer>();
}
DESCRIBED(NavSurface);

}  // namespace engine

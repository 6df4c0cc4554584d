#include "engine/physics/solver.h"

#include <BulletCollision/CollisionDispatch/btManifoldResult.h>

#include <ranges>

#include "engine/physics/world.h"

namespace engine::physics {
namespace {

constexpr float kMinMass = 1e-4f;
constexpr float kSleepingTurnPerSpeed = 10;
constexpr float kLongestPush = 0.5f;  // obstacles that move farther in a step have jumped, and push nothing
constexpr float kOverlapDecayPerSecond = 12;
constexpr float kShiftInBody = 0.002f;
constexpr int kPooledPairs = 1024;  // further pairs are allocated on the heap

// Reduces the size of Bullet's pools, which take several megabytes by default.
btDefaultCollisionConstructionInfo SmallPools() {
  btDefaultCollisionConstructionInfo info;
  info.m_defaultMaxPersistentManifoldPoolSize = info.m_defaultMaxCollisionAlgorithmPoolSize = kPooledPairs;
  return info;
}

int BitOf(int layer) { return static_cast<int>(LayerBit(layer)); }

btTransform PlacementOf(const SceneObject& object) {
  return btTransform(ToBullet(object.Rotation()), ToBullet(object.Position()));
}

bool IsNearly(const btTransform& a, const btTransform& b) {
  float difference = a.getOrigin().distance(b.getOrigin());
  for (int row = 0; row < 3; ++row) difference += a.getBasis()[row].distance(b.getBasis()[row]);
  return difference < kShiftInBody;
}

void SetSurface(btRigidBody& body, const PhysicsMaterial& surface) {
  body.setFriction(surface.friction);
  body.setRestitution(surface.bounce);
}

// Gives Bullet the faces of a hull and a box that may touch, so that it clips them against each other.
// Otherwise it finds one contact point per step, which is so imprecise on a box as large as the ground that
// thin hulls sink in.
void KnowFacesOfHullAndBox(const btBroadphasePair& pair) {
  const auto shapeOf = [](const btBroadphaseProxy* proxy) {
    return static_cast<btCollisionObject*>(proxy->m_clientObject)->getCollisionShape();
  };
  btCollisionShape* shapes[] = {shapeOf(pair.m_pProxy0), shapeOf(pair.m_pProxy1)};
  if (std::ranges::count(shapes, CONVEX_POINT_CLOUD_SHAPE_PROXYTYPE, &btCollisionShape::getShapeType) != 1 ||
      std::ranges::count(shapes, BOX_SHAPE_PROXYTYPE, &btCollisionShape::getShapeType) != 1) {
    return;
  }
  for (btCollisionShape* shape : shapes) {
    auto& solid = static_cast<btPolyhedralConvexShape&>(*shape);
    if (!solid.getConvexPolyhedron()) solid.initializePolyhedralFeatures();
  }
}

}  // namespace

void OrderedDispatcher::dispatchAllCollisionPairs(btOverlappingPairCache* cache, const btDispatcherInfo& info,
                                                  btDispatcher*) {
  pairs_.clear();
  for (int i = 0; i < cache->getNumOverlappingPairs(); ++i)
    pairs_.push_back(cache->getOverlappingPairArrayPtr() + i);
  std::ranges::sort(pairs_, std::greater(), [](const btBroadphasePair* pair) {
    return std::pair(pair->m_pProxy0->m_uniqueId, pair->m_pProxy1->m_uniqueId);
  });
  for (btBroadphasePair* pair : pairs_) {
    KnowFacesOfHullAndBox(*pair);
    getNearCallback()(*pair, *this, info);
  }
}

Solver::Solver(const World& world) : world_(world), configuration_(SmallPools()) {
  // Turns off thresholds relative to an object's size: with them, small pieces lose their contacts and sink
  // into the floor.
  dispatcher_.setDispatcherFlags(0);
  dynamics_.setForceUpdateAllAabbs(false);
  dynamics_.getDispatchInfo().m_deterministicOverlappingPairs = true;
  dynamics_.getDispatchInfo().m_enableSatConvex = true;
  dynamics_.getPairCache()->setOverlapFilterCallback(this);
  gDeactivationTime = kSecondsToFallAsleep;
  gCalculateCombinedFrictionCallback = [](const btCollisionObject* a, const btCollisionObject* b) {
    return (a->getFriction() + b->getFriction()) / 2;
  };
  gCalculateCombinedRestitutionCallback = [](const btCollisionObject* a, const btCollisionObject* b) {
    return (a->getRestitution() + b->getRestitution()) / 2;
  };
}

bool Solver::needBroadphaseCollision(btBroadphaseProxy* a, btBroadphaseProxy* b) const {
  const auto isDynamic = [](const btBroadphaseProxy* proxy) {
    return !static_cast<const btCollisionObject*>(proxy->m_clientObject)->isStaticOrKinematicObject();
  };
  return a->m_collisionFilterGroup & b->m_collisionFilterMask &&
         b->m_collisionFilterGroup & a->m_collisionFilterMask && (isDynamic(a) || isDynamic(b));
}

void Solver::Update(Proxy& solid) {
  if (solid.IsDynamic()) {
    Body& body = *solid.body;
    if (!body.simulated) return;
    const btTransform inObject = PlacementOf(*body.component.Object()).inverseTimes(solid.shape.Placement());
    if (!IsNearly(body.objectInBody * inObject, solid.inBody)) Remove(body);
    return;
  }
  // Skips meshes that aren't convex: most bodies would fall through, and be pressed into whatever is below.
  if (solid.shape.Size().kind == ShapeKind::Triangles) return;
  if (!solid.obstacle) return AddObstacle(solid);

  btRigidBody& obstacle = *solid.obstacle;
  const btTransform before = obstacle.getWorldTransform(), now = solid.shape.Placement();
  const bool jumped = before.getOrigin().distance(now.getOrigin()) > kLongestPush;
  obstacle.setInterpolationWorldTransform(jumped ? now : before);
  obstacle.setWorldTransform(now);
  if (obstacle.isKinematicObject()) obstacle.activate(true);
  dynamics_.updateSingleAabb(&obstacle);
}

void Solver::AddObstacle(Proxy& solid) {
  btRigidBody::btRigidBodyConstructionInfo info(0, nullptr, &solid.shape.Geometry());
  info.m_startWorldTransform = solid.shape.Placement();
  solid.obstacle = std::make_unique<btRigidBody>(info);
  SetSurface(*solid.obstacle, solid.collider.Surface());
  // The collider of a kinematic body or a character passes its speed on to the bodies that it pushes.
  if (solid.carrier) solid.obstacle->setCollisionFlags(btCollisionObject::CF_KINEMATIC_OBJECT);
  const LayerRules& rules = world_.rules;
  const LayerMask meets =
      solid.character ? rules.StopsCharacter(solid.layer) : rules.CollidingWith(solid.layer);
  dynamics_.addRigidBody(solid.obstacle.get(), BitOf(solid.layer), static_cast<int>(meets));
  solid.obstacle->forceActivationState(ISLAND_SLEEPING);
}

bool Solver::Update(Body& body) {
  if (!body.simulated) Add(body);
  btRigidBody& simulated = *body.simulated;
  if (std::exchange(body.retuned, false)) Tune(body);

  const SceneObject& object = *body.component.Object();
  const bool wasMoved = std::exchange(body.moved, false);
  if (wasMoved && (object.Position() != body.position || object.Rotation() != body.rotation)) {
    body.position = object.Position();
    body.rotation = object.Rotation();
    simulated.setCenterOfMassTransform(PlacementOf(object) * body.objectInBody.inverse());
    dynamics_.updateSingleAabb(&simulated);
    body.woken = true;
  }
  if (std::exchange(body.woken, false)) {
    // Bullet's locks only stop forces, not velocities that the game sets.
    const int locks = body.component.Locks();
    simulated.setLinearVelocity(ToBullet(body.velocity * FreeAxes(locks, kLockPositionX)));
    simulated.setAngularVelocity(ToBullet(body.angularVelocity * FreeAxes(locks, kLockRotationX)));
    simulated.activate(true);
  }
  return simulated.isActive();
}

void Solver::Add(Body& body) {
  const SceneObject& object = *body.component.Object();
  auto solids = body.members | std::views::filter([](const Proxy* member) { return !member->trigger; });
  const Proxy* first = solids.empty() ? nullptr : solids.front();
  const bool single = std::ranges::distance(solids) == 1;

  // The body's origin is its centre of mass: the centre of its colliders.
  btTransform frame = single ? first->shape.Placement() : PlacementOf(object);
  if (first && !single) {
    btDbvtVolume box = first->shape.Box();
    for (const Proxy* solid : solids) Merge(box, solid->shape.Box(), box);
    frame.setOrigin(box.Center());
  }
  if (!single) body.compound = std::make_unique<btCompoundShape>(/*enableDynamicAabbTree=*/false);
  for (Proxy* solid : solids) {
    solid->inBody = frame.inverseTimes(solid->shape.Placement());
    if (!single) body.compound->addChildShape(solid->inBody, &solid->shape.Geometry());
  }
  body.objectInBody = frame.inverseTimes(PlacementOf(object));
  body.position = object.Position();
  body.rotation = object.Rotation();

  btRigidBody::btRigidBodyConstructionInfo info(1, nullptr,
                                                single ? &first->shape.Geometry() : body.compound.get());
  info.m_startWorldTransform = frame;
  body.simulated = std::make_unique<btRigidBody>(info);
  body.simulated->setFlags(BT_DISABLE_WORLD_GRAVITY);
  if (first) SetSurface(*body.simulated, first->collider.Surface());
  dynamics_.addRigidBody(body.simulated.get(), first ? BitOf(first->layer) : 0,
                         first ? static_cast<int>(world_.rules.CollidingWith(first->layer)) : 0);
  body.retuned = body.woken = true;
}

void Solver::Tune(Body& body) const {
  const RigidBody& settings = body.component;
  btRigidBody& simulated = *body.simulated;
  const float mass = std::max(settings.Mass(), kMinMass);
  btVector3 inertia(mass, mass, mass);
  if (!body.compound || body.compound->getNumChildShapes() > 0) {
    simulated.getCollisionShape()->calculateLocalInertia(mass, inertia);
  }
  simulated.setMassProps(mass, inertia);
  simulated.updateInertiaTensor();
  simulated.setLinearFactor(ToBullet(FreeAxes(settings.Locks(), kLockPositionX)));
  simulated.setAngularFactor(ToBullet(FreeAxes(settings.Locks(), kLockRotationX)));
  simulated.setGravity(ToBullet(settings.UsesGravity() ? world_.gravity : kZero));
  simulated.setDamping(1 - std::exp(-settings.Drag()), 1 - std::exp(-settings.AngularDrag()));
  const float sleepingSpeed = std::sqrt(2 * std::max(world_.sleepThreshold, 0.0f));
  simulated.setSleepingThresholds(sleepingSpeed, kSleepingTurnPerSpeed * sleepingSpeed);
}

void Solver::Remove(Proxy& solid) {
  if (!solid.obstacle) return;
  dynamics_.removeRigidBody(solid.obstacle.get());
  solid.obstacle.reset();
}

void Solver::Remove(Body& body) {
  if (!body.simulated) return;
  dynamics_.removeRigidBody(body.simulated.get());
  body.simulated.reset();
  body.compound.reset();
}

void Solver::Step(float seconds, int iterations) {
  dynamics_.getSolverInfo().m_numIterations = iterations;
  // How far overlapping bodies are moved apart depends on the length of the step. Otherwise, with long steps,
  // a piece would fall asleep while still half in the floor.
  dynamics_.getSolverInfo().m_erp2 = 1 - std::exp(-kOverlapDecayPerSecond * seconds);
  dynamics_.stepSimulation(seconds, 0);  // 0: exactly one step of this length
}

void Solver::ReadBack(Body& body) {
  const btRigidBody& simulated = *body.simulated;
  body.velocity = FromBullet(simulated.getLinearVelocity());
  body.angularVelocity = FromBullet(simulated.getAngularVelocity());

  // If the body can't turn, its position along locked axes stays exactly the same.
  SceneObject& object = *body.component.Object();
  const int locks = body.component.Locks();
  const btTransform placement = simulated.getWorldTransform() * body.objectInBody;
  const bool turns = (locks & kLockRotation) != kLockRotation;
  const Vec3 free = turns ? kOne : FreeAxes(locks, kLockPositionX);
  object.SetPosition(FromBullet(placement.getOrigin()) * free + object.Position() * (kOne - free));
  if (turns) object.SetRotation(glm::normalize(FromBullet(placement.getRotation())));
  body.position = object.Position();
  body.rotation = object.Rotation();
}

}  // namespace engine::physics

/*
 * Builds small physics scenes out of single calls. Node() places an object, Box() gives it a
 * collider, and the other builders add a trigger, a body, an obstacle or a nav surface to that.
 * Each returns the component that a test is most likely to use next; its Object() leads back to
 * the scene object. Slab() and Lawn() have their tops at 0, so that heights in a test count from
 * the ground.
 */
#pragma once

#include <gtest/gtest.h>

#include "engine/navigation/nav_obstacle.h"
#include "engine/navigation/nav_surface.h"
#include "engine/physics/character_capsule.h"
#include "engine/physics/physics.h"
#include "engine/physics/rigid_body.h"
#include "framework/engine_names.h"

// Simple objects to build physics scenes from.
namespace props {

// `at` is relative to the parent, and the same as the world position only without one or under a
// parent at the origin.
inline SceneObject* Node(std::string name, Vec3 at, SceneObject* parent = nullptr) {
  SceneObject* object = SceneObject::Create(std::move(name), parent);
  object->SetLocalPosition(at);
  return object;
}

inline engine::BoxCollider* Box(std::string name, Vec3 at, Vec3 size = kOne, SceneObject* parent = nullptr) {
  auto* box = Node(std::move(name), at, parent)->Add<engine::BoxCollider>();
  box->SetSize(size);
  return box;
}

inline engine::BoxCollider* Trigger(std::string name, Vec3 at, Vec3 size = kOne,
                                    SceneObject* parent = nullptr) {
  engine::BoxCollider* box = Box(std::move(name), at, size, parent);
  box->SetTrigger(true);
  return box;
}

inline engine::BoxCollider* Slab() { return Box("slab", {0, -0.5f, 0}, {40, 1, 40}); }  // its top is at 0

inline engine::RigidBody* DynamicBox(std::string name, Vec3 at, Vec3 size = kOne) {
  return Box(std::move(name), at, size)->Add<engine::RigidBody>();
}

inline engine::CharacterCapsule* Character(std::string name, Vec3 at) {
  SceneObject* object = Node(std::move(name), at);
  object->SetLayer(engine::LayerNumber("Player"));
  auto* capsule = object->Add<engine::CharacterCapsule>();
  capsule->SetRadius(0.2f);
  capsule->SetHeight(1.6f);
  // Half the height, so the capsule reaches from 0 to 1.6 above the object, and `at` is the place
  // of the feet.
  capsule->SetCentre({0, 0.8f, 0});
  return capsule;
}

// Creates a lawn of 20 x 20 with its top at 0. Its nav mesh isn't built yet.
inline engine::NavSurface* Lawn(SceneObject* parent = nullptr) {
  // The centre lies half the thickness below 0: -0.05 + 0.1 / 2 = 0.
  SceneObject* plane = Box("lawn", {0, -0.05f, 0}, {20, 0.1f, 20}, parent)->Object();
  plane->SetLayer(engine::LayerNumber("Nav_Plane"));
  return plane->Add<engine::NavSurface>();
}

// Creates a solid wall, which is cut out of the nav mesh.
inline engine::NavObstacle* Wall(Vec3 at, Vec3 size, SceneObject* parent = nullptr) {
  return Box("wall", at, size, parent)->Add<engine::NavObstacle>();
}

// Returns a function that holds copies of both arguments. On failure it names the found and the
// wanted place, which a bare comparison wouldn't.
inline auto IsNear(Vec3 wanted, float within = 1e-3f) {
  return [=](Vec3 found) {
    return Distance(found, wanted) <= within
               ? testing::AssertionSuccess()
               : testing::AssertionFailure() << Concat(found, " is not at ", wanted);
  };
}

}  // namespace props

// Variadic, because the commas in a braced vector would split it into several macro arguments.
// `found` has no such help and must be free of bare commas.
#define EXPECT_AT(found, ...) EXPECT_TRUE(props::IsNear(__VA_ARGS__)(found))

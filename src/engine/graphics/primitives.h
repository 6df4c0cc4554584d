#pragma once

namespace engine {

class SceneObject;

SceneObject* CreatePlane(SceneObject* parent = nullptr);  // "Plane": 10 x 10, facing up
SceneObject* CreateCube(SceneObject* parent = nullptr);   // "Cube": 1 x 1 x 1, with a box collider

}  // namespace engine

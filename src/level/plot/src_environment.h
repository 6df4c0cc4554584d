// Makes things between the camera and the player see-through.
#pragma once

#include "framework/engine_names.h"

namespace engine {
class Material;
class Renderer;
}  // namespace engine
class Src_PlayerControl;

// Swaps the materials of registered renderers. It is on the level's builder.
class Src_Environment : public Component {
 public:
  using Renderers = std::vector<engine::Renderer*>;

  std::shared_ptr<engine::Material> transMat;
  bool isTransparency = false;

  void Once();   // call it after the build; forgets renderers and walls that are gone
  void Clear();  // forgets the renderers, not the walls

  void AddToTransparentList(const Renderers& meshRenderers);
  void RemoveFromTransparetList(const Renderers& meshRenderers);
  void AddIntersectWalls(int houseIndex, const std::vector<SceneObject*>& walls);

  void Transparency();  // all registered renderers
  void Opaque();
  void Transparency(int houseIndex);  // one house's walls
  void Opaque(int houseIndex);
  void Transparency(const SceneObject* object);  // all below it; Opaque only restores registered renderers
  void Opaque(const SceneObject* object);

  static void Describe(Type<Src_Environment>& type);

 private:
  template <class T>
  struct Saved {
    Ref<T> what;
    std::shared_ptr<engine::Material> own;
  };
  struct House {
    std::vector<Saved<SceneObject>> walls;
    bool isTransparency = false;
  };

  using SavedRenderers = std::vector<Saved<engine::Renderer>>;

  SavedRenderers::iterator Find(const engine::Renderer* renderer);
  void ShowAll(bool seeThrough);
  void ShowHouse(int houseIndex, bool seeThrough);

  SavedRenderers renderers_;
  OrderedMap<int, House> houses_;
};

// Added to a gate. While the player is behind it, all registered renderers are see-through.
class Src_TransparentDoor : public Component {
 public:
  void OnStart() override;
  void OnTriggerExit(Collider* other) override;

 private:
  Ref<Src_Environment> environment_;
  Ref<Src_PlayerControl> player_;
};

// Turns each of its children see-through while the player is behind that child.
class Src_TransparentObj : public Component {
 public:
  void OnStart() override;
  void OnLateFrame() override;

 private:
  struct Child {
    Ref<SceneObject> object;
    bool isTransparent = false;
  };

  Ref<Src_Environment> environment_;
  Ref<SceneObject> player_;
  std::vector<Child> children_;
};

// Turns a single renderer see-through when an animation clip or a view asks for it.
class TranslucentObject : public Component {
 public:
  std::shared_ptr<engine::Material> TranslucentMaterial;

  void SetTranslucent();
  void SetOriginMaterial();

  static void Describe(Type<TranslucentObject>& type);
  void OnWake() override;

 private:
  Ref<engine::Renderer> renderer_;
  std::vector<std::shared_ptr<engine::Material>> originMaterialList_;
  bool isHide_ = false;
};

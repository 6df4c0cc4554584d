#pragma once

#include "level/roles/carrier.h"

class PaperBoxManager;
class Src_BaseRoleControl;
class Src_TileNew;
class Step_TilingLogic;
namespace engine {
class AudioClip;
}

// Added to a worker's object. The pile of tiles that the worker fetches from the box and lays on the floor.
class HandObjManager : public Carrier {
 public:
  void Init(Src_BaseRoleControl* worker, SceneObject* paperBox, Step_TilingLogic* tilingStep);

  Routine GetHandedObject();  // fetches batches until the hands are full or the box is empty
  void GetOneTile();          // fetches one batch
  void GetTileFromOther();    // adds tiles if the quick-supply skill is in use; ignores the capacity
  // Call it in each physics step. Returns the slot that a tile flies to, or null.
  SceneObject* PutHandedObjectToFloor();
  static void ChangeEmissionColor(SceneObject* tile);  // makes the tile light up and fade

  void InitTilesToRole();
  void InitTilesToCart();
  Vec3 GetLayoutPosition(int index) const;  // a tile's position on the cart's bed

  void Clear() override;  // forgets the tiles, but doesn't destroy them
  void RefreshRoleHeadInfo() override;
  bool IsFull() const override { return HandedObjectCount() >= maxCapacity(); }
  int HeldCount() const override { return HandedObjectCount(); }
  int HandedObjectCount() const { return static_cast<int>(HandedObject.size()); }
  int RemainingCount() const;
  float maxCapacity() const;
  bool IsInRoom() const;

  std::vector<Ref<SceneObject>> HandedObject;  // the lowest first
  Ref<SceneObject> handed_object_template;
  float handedObjectHeight = 0;  // each tile raises the pile by half of this
  Ref<PaperBoxManager> paperBoxManager;
  float tilingRadius = 1.5f;
  int singleLayerCapacity = 10;
  ELayType layType = ELayType::SingleVertical;

  void OnFrame() override { t += Time::FrameSeconds(); }

 private:
  SceneObject* HandPoint() const;
  Vec3 PlaceOf(int index) const;
  int Spare(int wanted) const;
  SceneObject* AddHiddenTile();
  void InitStaticLayoutTile();
  Src_TileNew* NearestFreeSlot();
  void Throw(SceneObject* tile, Src_TileNew* slot);
  void Land(Src_TileNew* slot);
  void PlaySound(const std::shared_ptr<engine::AudioClip>& clip);

  Ref<Src_BaseRoleControl> role;
  Ref<SceneObject> paperBoxTrans;
  Ref<Step_TilingLogic> step;

  float totalGetTileTime = 3;
  float getTileToHandTime = 0.15f;
  Vec2 m_handTileRotateRange{-30, 30};
  float tileToGroundSpeed = 200;  // tiles per second
  int m_tileCountToParticle = 5;

  int tileCountPerTimeGetted = 10;
  std::vector<Ref<SceneObject>> tempHandTilesParentList;  // the batches in flight
  float t = 0;                                            // seconds since the last sound
  float m_tileFlyTimer = 0;
  std::vector<Collider*> m_currentTiledTileList;  // only valid inside NearestFreeSlot
  int m_needParticleCount = 0;
  Vec3 m_startPos{}, tile_size{};
  int bedRows_ = 1;
};

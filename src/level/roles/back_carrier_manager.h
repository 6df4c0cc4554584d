#pragma once

#include "level/roles/piece_carrier.h"

// The stack of pieces on a worker's back, which is thrown into a drop point row by row. Added to the
// worker's object.
class BackCarrierManager : public PieceCarrier {
 public:
  static constexpr float kLayerHeight = 0.1f;

  void Init(Src_BaseRoleControl* worker, SceneObject* dropPoint);  // call it again to change the drop point

  bool IsFull() const override;
  virtual bool IsDiamondAudio() const { return false; }
  // An upDistance of exactly kLayerHeight stacks the pieces in layers, any other in a column. With a
  // finalScale other than 1 the piece shrinks on its way and isn't kept.
  virtual void AddToBackCarrier(SceneObject* piece, float upDistance, float finalScale);
  virtual float PullToTrushCan(SceneObject* garbageCan);  // returns its duration; 0 if nothing is thrown
  void CleanGarbage();                                    // destroys what is carried
  void Clear() override;                                  // forgets the pieces without destroying them

  float maxCapacity() const;

  void InitCrashTilesToRole();
  void InitCrashTilesToCart() { InitCrashTilesToRole(); }
  void InitStaticLayoutCrashTiles(bool isSwitch);

  int singleLayerCapacity = 10;  // pieces in a layer, and in a thrown row
  bool isShovelFull = false;
  bool isShovelHasCollect = false;
  bool IsPull = false;  // a throw is under way
  Ref<SceneObject> pull_target_trans;
  ELayType layType = ELayType::SingleVertical;
  float jumpT = 0.1f;  // seconds that a thrown row flies
  Vec3 tile_size{0.6f, 0.1f, 0.6f};

 protected:
  static void Stow(SceneObject* piece, SceneObject* anchor);

 private:
  void ShowRack() const;
  void PlayWorkSound(bool thrown) const;
  Vec3 PlaceOfLast(float upDistance) const;
  void FlyWithTrail(SceneObject* piece, Vec3 place);
  void Shrink(SceneObject* piece, float finalScale);
  void Move(SceneObject* piece, Vec3 place, Vec3 angles) const;
  void Jump();

  std::vector<Ref<SceneObject>> savedFragmentArray;  // the pieces being thrown, row after row
  int savedIndex = 0;                                // the row to throw next
};

// Diamonds are held in the hands, without limit, and handed over one by one.
class BackCarrierManager_Diamond : public BackCarrierManager {
 public:
  bool IsFull() const override { return false; }
  bool IsDiamondAudio() const override { return true; }
  void AddToBackCarrier(SceneObject* piece, float upDistance, float finalScale) override;  // uses only piece
  float PullToTrushCan(SceneObject* garbageCan) override;

 private:
  Routine HandOver();

  RoutineHandle handOver_;
};

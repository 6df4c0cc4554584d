#pragma once

#include "level/roles/piece_carrier.h"

// The stack of pieces that a worker carries and throws, row by row, into a drop point. On the worker's
// object.
class BackCarrierManager : public PieceCarrier {
 public:
  void Init(Src_BaseRoleControl* worker, SceneObject* dropPoint);  // again to change the drop point

  bool IsFull() const override;
  virtual bool IsDiamondAudio() const { return false; }
  // An upDistance of exactly 0.1 stacks in layers. With a finalScale other than 1 the piece is not kept.
  virtual void AddToBackCarrier(SceneObject* piece, float upDistance, float finalScale);
  virtual float PullToTrushCan(SceneObject* garbageCan);  // seconds that the throw lasts; 0 without one
  void CleanGarbage();                                    // destroys what is carried
  void Clear() override;                                  // only forgets it

  float maxCapacity() const;

  void InitCrashTilesToRole();
  void InitCrashTilesToCart() { InitCrashTilesToRole(); }
  void InitStaticLayoutCrashTiles(bool isSwitch);

  int singleLayerCapacity = 10;  // also the width of a thrown row
  bool isShovelFull = false;
  bool isShovelHasCollect = false;
  bool IsPull = false;  // a throw is under way
  Ref<SceneObject> pull_target_trans;
  ELayType layType = ELayType::SingleVertical;
  float jumpT = 0.1f;  // a thrown row's flight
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
  void AddToBackCarrier(SceneObject* piece, float upDistance, float finalScale) override;
  float PullToTrushCan(SceneObject* garbageCan) override;

 private:
  Routine HandOver();

  RoutineHandle handOver_;
};

#pragma once

#include "level/roles/piece_carrier.h"

enum class EMoveType {
  Snake,   // the bags follow the worker's path
  Static,  // unused: bags in the cart's hopper
};

// Sucks pieces into a worker's vacuum cleaner and fills bags, which trail behind the worker until they are
// thrown into the can.
class GarbageBagManager : public PieceCarrier {
 public:
  void Init(std::shared_ptr<Template> bagTemplate, SceneObject* can, Src_BaseRoleControl* worker);

  void AddToGarbageBag(SceneObject* piece, float piecesPerBag, bool isPlayer);
  float PullGarbage();    // returns roughly how many seconds it takes; 0 without a bag
  void CleanGarbage();    // destroys the bags
  void Clear() override;  // forgets the bags, but destroys those waiting to be thrown
  bool IsFull() const override;

  void InitGarbageBagToRole();  // call it after getting on or off the cart
  void InitGarbageBagToCart() { InitGarbageBagToRole(); }
  void InitStaticLayoutGarbage();
  void FindMouth();  // call it again when the vacuum cleaner was replaced

  float capacity() const;  // in pieces
  int garbageBagMaxCount() const { return CeilToInt(ShareOf(capacity(), garbageBagCapacity)); }
  int GarbageBagCount() const { return static_cast<int>(garbageBag_list.size()); }
  std::string GarbageBagInfo() const;  // the load and the capacity, such as "7/32"
  float Trail_Lenth() const;
  Vec3 Trail_Pos(float distance) const;  // the point `distance` back along the path; zero beyond its end

  int garbageBagCapacity = 100;
  float shrinkTime = 0.5f;  // seconds in which a piece is sucked in
  bool IsPull = false;      // whether bags were thrown in this level
  EMoveType moveType = EMoveType::Snake;
  std::vector<Ref<SceneObject>> garbageBag_list;  // the bag nearest to the worker is first
  Ref<SceneObject> cleaner_trans;                 // the vacuum's mouth
  Ref<SceneObject> trush_can;
  float distanceToTrashCan = 2;

  void OnFrame() override;

 protected:
  void SpawnGarbageBag();

 private:
  struct PathPoint {
    Vec3 position;
    float length;  // the distance from the previous point
  };

  Routine Shrink(Ref<SceneObject> piece);
  float TrailDistanceOf(int bag) const;
  void SavePath();
  void GarbageMove();
  void Jump(SceneObject* bag, float flightSeconds);

  std::shared_ptr<Template> garbageBag_pfb;
  Ref<SceneObject> garbageBagParent;
  Vec3 garbageBag_size{}, player_size{};
  std::vector<PathPoint> path_;                    // the oldest first; the last one moves with the worker
  float garbageBag_pos = 5;                        // how far behind the worker the newest bag is
  std::vector<Ref<SceneObject>> savedGarbageList;  // waiting for their turn to be thrown
};

// Counts dust instead of pieces.
class DustBagManager : public GarbageBagManager {
 public:
  void CollectDust(int amount);  // `amount` is the new total
  void PourOutDust();
  bool IsFull() const override { return capacity() <= CollectedDustCount; }

  int CollectedDustCount = 0;
};

#pragma once

#include "level/roles/piece_carrier.h"

enum class EMoveType {
  Snake,   // the bags follow the worker's path
  Static,  // they lie in the cart's hopper
};

// Sucks pieces into a worker's vacuum, and fills bags that trail behind him until they jump into the can.
class GarbageBagManager : public PieceCarrier {
 public:
  void Init(std::shared_ptr<Template> bagTemplate, SceneObject* can, Src_BaseRoleControl* worker);

  void AddToGarbageBag(SceneObject* piece, float piecesPerBag, bool isPlayer);
  float PullGarbage();    // seconds that the throw lasts; 0 without a bag
  void CleanGarbage();    // the bags vanish
  void Clear() override;  // only forgets them; those of a throw that haven't left yet vanish
  bool IsFull() const override;

  void InitGarbageBagToRole();  // after getting on or off the cart
  void InitGarbageBagToCart() { InitGarbageBagToRole(); }
  void InitStaticLayoutGarbage();
  void FindMouth();  // again when the vacuum is a new one

  float capacity() const;  // in pieces
  int garbageBagMaxCount() const { return CeilToInt(ShareOf(capacity(), garbageBagCapacity)); }
  int GarbageBagCount() const { return static_cast<int>(garbageBag_list.size()); }
  std::string GarbageBagInfo() const;  // "7/32"
  float Trail_Lenth() const;
  Vec3 Trail_Pos(float distance) const;  // so far back along the path; zero beyond its end

  int garbageBagCapacity = 100;
  float shrinkTime = 0.5f;  // in which a piece is sucked in
  bool IsPull = false;      // has thrown in this level
  EMoveType moveType = EMoveType::Snake;
  std::vector<Ref<SceneObject>> garbageBag_list;  // the nearest first
  Ref<SceneObject> cleaner_trans;                 // the vacuum's mouth
  Ref<SceneObject> trush_can;
  float distanceToTrashCan = 2;

  void OnFrame() override;

 protected:
  void SpawnGarbageBag();

 private:
  struct PathPoint {
    Vec3 position;
    float length;  // from the point before
  };

  Routine Shrink(Ref<SceneObject> piece);
  float TrailDistanceOf(int bag) const;
  void SavePath();
  void GarbageMove();
  void Jump(SceneObject* bag, float flightSeconds);

  std::shared_ptr<Template> garbageBag_pfb;
  Ref<SceneObject> garbageBagParent;
  Vec3 garbageBag_size{}, player_size{};
  std::vector<PathPoint> path_;                    // the oldest first; the last one goes with him
  float garbageBag_pos = 5;                        // how far back the newest bag is
  std::vector<Ref<SceneObject>> savedGarbageList;  // thrown, and waiting for their turn
};

// Counts dust instead of pieces.
class DustBagManager : public GarbageBagManager {
 public:
  void CollectDust(int amount);  // all that he holds by now
  void PourOutDust();
  bool IsFull() const override { return capacity() <= CollectedDustCount; }

  int CollectedDustCount = 0;
};

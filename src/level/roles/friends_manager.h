#pragma once

#include "framework/vela/singleton.h"

class Src_PlayerControl;
enum class ERelationship;

// Brings the friend and the dogs from the staff house into the player's party.
class FriendsManager : public SingleTemplate<FriendsManager> {
 public:
  std::vector<Ref<Src_PlayerControl>> friendList;  // friends first, then pets

  void Init();  // call it once the player and the garden exist
  void CreateFriendList();
  Src_PlayerControl* CreateFriend(int id);  // null for an unknown id
  void InitFriendsSpeedAndCapacity();
  void Clear() {}  // companions are destroyed with the scene

 private:
  void Join(int id, ERelationship relationship);
};

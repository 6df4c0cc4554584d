#pragma once

#include "framework/vela/singleton.h"

class Src_PlayerControl;
enum class ERelationship;

// Brings the friend and the dogs from the staff house into the player's party.
class FriendsManager : public SingleTemplate<FriendsManager> {
 public:
  std::vector<Ref<Src_PlayerControl>> friendList;  // friends first, then pets

  void Init();  // once the player and the garden are there
  void CreateFriendList();
  Src_PlayerControl* CreateFriend(int id);  // none for an id that is nobody's
  void InitFriendsSpeedAndCapacity();
  void Clear() {}  // they go with the scene

 private:
  void Join(int id, ERelationship relationship);
};

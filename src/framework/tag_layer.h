/*
 * Gives code one place for the names of tags and layers. Tags are plain text, fixed at compile
 * time. Layers go through Cached, which asks the engine for the number by name and keeps it, so
 * that later calls only read an array.
 */
#pragma once

#include <string_view>

// The tags and layers of content/project.json.
class TagLayer {
 public:
  // Nothing here compares the tags with the project, so a tag renamed there has to be renamed here
  // by hand.
  static constexpr char tag_Untagged[] = "Untagged";
  static constexpr char tag_Respawn[] = "Respawn";
  static constexpr char tag_Finish[] = "Finish";
  static constexpr char tag_EditorOnly[] = "EditorOnly";
  static constexpr char tag_MainCamera[] = "MainCamera";
  static constexpr char tag_Player[] = "Player";
  static constexpr char tag_GameController[] = "GameController";
  static constexpr char tag_Door[] = "Door";
  static constexpr char tag_Paint[] = "Paint";
  static constexpr char tag_ThrowPowder[] = "ThrowPowder";
  static constexpr char tag_Bucket[] = "Bucket";
  static constexpr char tag_Road[] = "Road";
  static constexpr char tag_Tile[] = "Tile";
  static constexpr char tag_ToolTile[] = "ToolTile";
  static constexpr char tag_DustCollider[] = "DustCollider";
  static constexpr char tag_TrafficLight[] = "TrafficLight";
  static constexpr char tag_Building3[] = "Building3";
  static constexpr char tag_WorldSpaceButton[] = "WorldSpaceButton";
  static constexpr char tag_CoinsGatherPoint[] = "CoinsGatherPoint";
  static constexpr char tag_InRoomPositionTip[] = "InRoomPositionTip";
  static constexpr char tag_OutRoomPositionTip[] = "OutRoomPositionTip";
  static constexpr char tag_PlayerSphereTrigger[] = "PlayerSphereTrigger";
  static constexpr char tag_Furniture[] = "Furniture";

  // Layer numbers; -1 when the project has no such layer.
  static int layer_Default() { return Cached(0, "Default"); }
  // The first argument is a place in the cache, not the layer's number: slot 1 may hold any number
  // that the project gives "TransparentFX".
  static int layer_TransparentFX() { return Cached(1, "TransparentFX"); }
  static int layer_IgnoreRaycast() { return Cached(2, "IgnoreRaycast"); }
  static int layer_Nav_Plane() { return Cached(3, "Nav_Plane"); }
  static int layer_Water() { return Cached(4, "Water"); }
  static int layer_UI() { return Cached(5, "UI"); }
  static int layer_Player() { return Cached(6, "Player"); }
  static int layer_TargetPaint() { return Cached(7, "TargetPaint"); }
  static int layer_UI_3D() { return Cached(8, "UI_3D"); }
  static int layer_AreaChecker() { return Cached(9, "AreaChecker"); }
  static int layer_DirtyPlane() { return Cached(10, "DirtyPlane"); }
  static int layer_PHY_Stand_Tile() { return Cached(11, "PHY_Stand_Tile"); }
  static int layer_PHY_RoomFloor() { return Cached(12, "PHY_RoomFloor"); }
  static int layer_PHY_RoomWall() { return Cached(13, "PHY_RoomWall"); }
  static int layer_PHY_Tile() { return Cached(14, "PHY_Tile"); }
  static int layer_PHY_TileTool() { return Cached(15, "PHY_TileTool"); }
  static int layer_PHY_Player_Interact() { return Cached(16, "PHY_Player_Interact"); }
  static int layer_PHY_Player_Interact_No() { return Cached(17, "PHY_Player_Interact_No"); }
  static int layer_CutGrassGround() { return Cached(18, "CutGrassGround"); }
  static int layer_CutGrass_WallLimitCollider() { return Cached(19, "CutGrass_WallLimitCollider"); }
  static int layer_ObstacleForPlayer() { return Cached(20, "ObstacleForPlayer"); }
  static int layer_PHY_Tile_SelfInteracted() { return Cached(21, "PHY_Tile_SelfInteracted"); }
  static int layer_TransformFurniture() { return Cached(22, "TransformFurniture"); }
  static int layer_State_Lock() { return Cached(23, "State_Lock"); }
  // The slots run from 0 to 24 without a gap, and the cache has 32 places, so a new layer can take
  // 25 and the last possible slot is 31.
  static int layer_Npc_Interact_No() { return Cached(24, "Npc_Interact_No"); }

 private:
  // `name` is read only while the slot is still unknown. Two layers with the same slot would
  // therefore both get the number of whichever was asked for first. Check the result for -1 before
  // shifting by it to build a mask, as a negative shift is undefined.
  static int Cached(int slot, std::string_view name);
};

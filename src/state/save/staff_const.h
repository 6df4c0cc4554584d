// Names in the staff house's save file. Changing one breaks stored data.
#pragma once

namespace StaffConst {

// The document behind StaffSaveData::File(). The skin album keeps its reward stage there too,
// under its own key.
inline constexpr char File_StaffSaveData[] = "StaffSaveData";

// If a value's format changes, it gets a new key, so that old saves aren't misread.
inline constexpr char Key_Staff_Coins[] = "Key_Staff_Coins";
inline constexpr char Key_Staff_UsingFurniture[] = "Key_Staff_UsingFurniture";
// Maps each furniture group to the states of its variants. At start-up, a locked first variant is
// unlocked.
inline constexpr char Key_Staff_UsingFurniture_2[] = "Key_Staff_UsingFurniture_2";
// A map of counts, each from 0 to 1,000,000,000.
inline constexpr char Key_Staff_Furniture_Costed_Value[] = "Key_Staff_Furniture_Costed_Value";
// A single count, whereas Key_Staff_Exp2 holds a map of counts. The formats differ, so the two
// can't share a key.
inline constexpr char Key_Staff_Exp[] = "Key_Staff_Exp";
inline constexpr char Key_Staff_Exp2[] = "Key_Staff_Exp2";
// Exactly two numbers, the story's id and its state; {1, 0} at the start.
inline constexpr char Key_Staff_Current_Story[] = "Key_Staff_Current_Story";
inline constexpr char Key_Staff_Current_Position[] = "Key_Staff_Current_Position";
// Role ids from 1 to 100, without duplicates when added through UnlockRoleFriends.
inline constexpr char Key_Staff_Role_Friends[] = "Key_Staff_Role_Friends";
inline constexpr char Key_Staff_GiftBox_Position[] = "Key_Staff_GiftBox_Position";
// Maps a gift's id to its position.
inline constexpr char Key_Staff_GiftBox_Position2[] = "Key_Staff_GiftBox_Position2";
// Becomes true when house coins are first received and stays true after they are spent.
inline constexpr char Key_Staff_Having_Coins[] = "Key_Staff_Having_Coins";
// Compared with the newest house at the first request in a run, to tell whether the player has
// moved.
inline constexpr char Key_Staff_Current_House_Id[] = "Key_Staff_Current_House_Id";
// In the order of unlocking. The search for the newest house starts at the end, so the order
// matters.
inline constexpr char Key_Staff_Unlock_House_List[] = "Key_Staff_Unlock_House_List";
inline constexpr char Key_Staff_Completed_Task_List[] = "Key_Staff_Completed_Task_List";
inline constexpr char Key_Staff_Current_Task_Data[] = "Key_Staff_Current_Task_Data";
inline constexpr char Key_Staff_First_Open_Task[] = "Key_Staff_First_Open_Task";
// UTC seconds as decimal text, set when the start-up check unlocks the skin exchange.
inline constexpr char Key_Staff_Activity_Skin_Refresh_Time[] = "Key_Staff_Activity_Skin_Refresh_Time";
inline constexpr char Key_Staff_Activity_Skin_Part_Quality[] = "Key_Staff_Activity_Skin_Part_Quality";
inline constexpr char Key_Staff_Activity_Skin_Id[] = "Key_Staff_Activity_Skin_Id";
inline constexpr char Key_Staff_Activity_Skin_Id2[] = "Key_Staff_Activity_Skin_Id2";
inline constexpr char Key_Staff_Activity_Skin_Red_Point[] = "Key_Staff_Activity_Skin_Red_Point";
inline constexpr char Key_Staff_Activity_Skin_Refresh_Count[] = "Key_Staff_Activity_Skin_Refresh_Count";
inline constexpr char Key_Staff_Activity_Skin_Free_State[] = "Key_Staff_Activity_Skin_Free_State";
// Maps the names in EFunction to flags. A feature without an entry is locked.
inline constexpr char Key_Staff_Function_Unlock[] = "Key_Staff_Function_Unlock";
inline constexpr char Key_Staff_GameShop_Slot_Data[] = "Key_Staff_GameShop_Slot_Data";
inline constexpr char Key_Staff_GameShop_Slot_Data_New[] = "Key_Staff_GameShop_Slot_Data_New";
inline constexpr char Key_Staff_GameShop_LastRefresh_Time[] = "Key_Staff_GameShop_LastRefresh_Time";
inline constexpr char Key_Staff_Special_Order_Unlock[] = "Key_Staff_Special_Order_Unlock";
// UTC seconds as decimal text. Unlocking the orders sets it to a moment in the past.
inline constexpr char Key_Staff_Special_Order_LastRefresh_Time[] = "Key_Staff_Special_Order_LastRefresh_Time";
inline constexpr char Key_Staff_Special_Order_RV_Watched[] = "Key_Staff_Special_Order_RV_Watched";
inline constexpr char Key_Staff_Special_Order_AddSeconds[] = "Key_Staff_Special_Order_AddSeconds";
// Starts at 1 and is changed in steps of one.
inline constexpr char Key_Staff_Special_Order_Level[] = "Key_Staff_Special_Order_Level";
inline constexpr char Key_Staff_OpenShopAfterUnlock_Bool[] = "Key_Staff_OpenShopAfterUnlock_Bool";
inline constexpr char Key_Staff_ShopFreshRedDot_Bool[] = "Key_Staff_ShopFreshRedDot_Bool";
inline constexpr char Key_Staff_FreeExtraGift_Bool[] = "Key_Staff_FreeExtraGift_Bool";
inline constexpr char Key_Staff_OpenMultiBenefitMoneyAfterUnlock_Bool[] =
    "Key_Staff_OpenMultiBenefitMoneyAfterUnlock_Bool";

}  // namespace StaffConst

// The features that tasks and stories unlock.
namespace EFunction {

// These strings are keys of the map saved under Key_Staff_Function_Unlock, and the unlocking task
// is looked up by them as well. Renaming one would lose the flag in existing saves.
inline constexpr char 女友系统[] = "女友系统";
inline constexpr char 皮肤兑换系统[] = "皮肤兑换系统";
inline constexpr char 宠物系统[] = "宠物系统";
inline constexpr char 活动关卡系统[] = "活动关卡系统";
inline constexpr char 商城系统[] = "商城系统";
inline constexpr char 广告券系统[] = "广告券系统";
inline constexpr char 钞票翻倍增益系统[] = "钞票翻倍增益系统";

}  // namespace EFunction

#pragma once

#include "framework/engine_names.h"
#include "state/tables/enums.h"

namespace engine {
class Material;
}
struct 新关卡表_Entity;

struct GameSceneLaunchData {
  EnumGameStepType stepType = EnumGameStepType::None;
  std::string houseResName;
  std::string initFloorResName;
  std::vector<std::string> floorResNameArray;
};

// State that scenes share, and the current level's position in the world. Nothing here is saved.
class GlobalData {
 public:
  static void Init();           // sets up all saved state; the tables must be loaded
  static void InitLevelData();  // finds where the current level and the previous one are on the map
  static void InitPreviousData();
  static void SetGlobalData(int level);  // takes a row of 新关卡表, not a day
  static void RelivePreData();

  // Returns the row of 新关卡表 for the day `level`. After the last row, the rows from "circulate_level" on
  // repeat.
  static int GetLevelNo(int level);
  static int GetPreviousLevel();                             // yesterday's row; 0 on day 1
  static const 新关卡表_Entity* GetFirstLevelId(int house);  // in the current city; may be null
  static int GetTotalLevelCount(int house);
  static bool IsFirstPlayStep(int lv);
  static int GetSwimmingPoolLevelId(std::string_view house_name);  // -1 without a pool

  static bool OpenSkin();
  static bool OpenMiniGame();
  static bool OpenRoleTools();
  static bool OpenOfflineEarnings();

  static std::string GetRoleToolsPath(EToolsType toolType);  // RoleToolsModelPath if the tool has no model
  static std::string GetCurrencyIconPath(ECurrencyType currencyType);
  // Finds the address of a file below Assets/Game/ by its short name. Returns an empty text if there is none.
  static const std::string& GetResPathFromResName(std::string_view name, std::string_view extension);
  static const std::string& GetTemplatePath(std::string_view name);
  static std::shared_ptr<Template> GetTemplate(std::string_view name);  // null unless it is loaded
  static std::shared_ptr<engine::Material> GetMaterial(std::string_view name);

  // The kind of work that is being played. MainGameScene and PlayManager have references to it.
  static inline PerRun<EnumGameStepType> currentStepType;

  static inline PerRun<int> totalStepCount;
  static inline PerRun<int> totalHouseCount{1};
  static inline PerRun<int> current_step_index{1};  // counted from 1 in each house
  static inline PerRun<int> current_house;
  static inline PerRun<int> current_city{1};
  static inline PerRun<int> current_level{1};

  static inline PerRun<bool> isFromWorldScene;    // a level was entered from the house or the map
  static inline PerRun<bool> isFromGameScene;     // a level has ended in this run
  static inline PerRun<bool> isFromLoadingScene;  // true until the house or the map first starts

  static inline PerRun<int> previous_level{1};
  static inline PerRun<int> previous_step_index;
  static inline PerRun<int> previous_house;
  static inline PerRun<int> previous_city{1};
  static inline PerRun<int> previous_totalHouseCount{1};

  static inline PerRun<bool> IsMapEnd;  // the level opens a new city, and the player has not moved there yet
  static inline PerRun<bool> isSkipAD;
  static inline PerRun<std::optional<GameSceneLaunchData>> gameSceneLaunchData;

  static constexpr char tile_triangle[] = "地板_三角";
  static constexpr char breaked_tile_triangle[] = "破碎地板_三角";
  static constexpr char tile_hand[] = "地板_手上";
  static constexpr char tile_hand_mat[] = "铺设_地板_通用";

  static constexpr char OutRoomToolsPath[] = "Assets/Game/ArtAsset/室外道具/";
  static constexpr char TriggerAreaPath[] = "Assets/Game/ArtAsset/触发区域/";
  static constexpr char InRoomFurniturePath[] = "Assets/Game/ArtAsset/室内摆放家具/";
  static constexpr char InRoomBrokeFurniturePath[] = "Assets/Game/ArtAsset/室内破坏家具/";
  static constexpr char CommonPath[] = "Assets/Game/ArtAsset/通用资源/";
  static constexpr char RoleToolsModelPath[] = "Assets/Game/ArtAsset/人物工具/";
  static constexpr char CartToolsModelPath[] = "Assets/Game/Role/";
  static constexpr char ManSkinIconPath[] = "Assets/Arts/UI/Texture/icon/icon_skin/";
  static constexpr char MapStepIconPath[] = "Assets/Arts/UI/Texture/icon/icon_map/";
  static constexpr char MapBuildIconPath[] = "Assets/Arts/UI/Texture/icon/icon_特殊建筑/";
  static constexpr char MapIconPath[] = "Assets/Arts/UI/Texture/icon/icon_city_new/";
  static constexpr char RoleToolsIconPath[] = "Assets/Arts/UI/Texture/icon/icon_tool/";
  static constexpr char MapTemplatePath[] = "Assets/Game/Map/";
  static constexpr char HouseModelPath[] = "Assets/Game/ArtAsset/房间_关卡/";
  static constexpr char ItemsBuffPath[] = "Assets/Game/ArtAsset/道具/";
  static constexpr char RoleModelPath[] = "Assets/Game/Role/";
  static constexpr char RoleModelSkinPath[] = "Assets/Game/ArtAsset/人物皮肤/";
  static constexpr char MiniGameAssetPath[] = "Assets/Arts/UI/Texture/minigame/";
  static constexpr char PropsIconPath[] = "Assets/Arts/UI/Texture/icon/icon_侧边/";
  static constexpr char SkillBuffIconPath[] = "Assets/Arts/房间装扮/GreenholdMataUI/Texture/ItemSkill/";
  static constexpr char SkillBuff3DPath[] = "Assets/Game/ArtAsset/技能道具/";
};

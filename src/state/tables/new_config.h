/*
 * Gives the game typed, static access to the data files that are assigned to one scene component.
 * NewConfig inherits the pointers of DesignerData, so that content can fill them, and keeps a
 * second DesignerData that is shared by the static accessors. The first component to wake copies
 * its pointers into that shared one. Each accessor passes its pointer through Loaded, which turns
 * a null into an exception, so callers get a reference and need no check of their own.
 */
#pragma once

#include "framework/engine_names.h"
#include "state/tables/settings.h"
#include "state/tables/tables.h"
#include "state/tables/游戏音效表.h"

// The data files that are set in SceneCommon's template.
struct DesignerData {
  // A new table needs three edits: a pointer here, an entry in NewConfig::Describe and an accessor
  // in NewConfig. Without the entry, nothing here would fill the pointer, and the accessor would
  // throw.
  std::shared_ptr<随机道具表> excel_Prop;
  std::shared_ptr<步骤对应倍率表> excel_Step;
  std::shared_ptr<工具表> excel_Tools;
  std::shared_ptr<工具升级花费表> excel_Tools_Cost;
  std::shared_ptr<广告皮肤表> excel_Skin_AD;
  std::shared_ptr<属性倍率表> excel_Base_New;
  std::shared_ptr<通用表> excel_Common;
  std::shared_ptr<新关卡表> excel_Level;
  std::shared_ptr<员工属性表> excel_Hire;
  std::shared_ptr<混色配置表> excel_MiniGame;
  std::shared_ptr<功能开放表> excel_Controller;
  std::shared_ptr<道具表> excel_Items;
  std::shared_ptr<道具皮肤表> excel_ItemSkins;
  std::shared_ptr<道具礼包表> excel_ItemGifts;
  std::shared_ptr<皮肤图鉴表> excel_SkinCollections;
  std::shared_ptr<游戏音效表> append_GamePlayAudios;
  // Settings records such as this one have default values, but those apply only inside a record
  // that exists. If the file itself is not set, the pointer is null and reading it throws, as for
  // a table of rows.
  std::shared_ptr<技能道具配置> skillBuffConfig;
  std::shared_ptr<通用配置> commonConfig;
  std::shared_ptr<广告点名称配置> rvNameConfig;
  std::shared_ptr<活动关卡表> activityLevel;
  std::shared_ptr<任务表> excel_taskAchieve;
  std::shared_ptr<商城表> excel_gameShop;
  std::shared_ptr<音量衰减距离配置> audioDisConfig;
  std::shared_ptr<Shop商店配置> shopConfig;
  std::shared_ptr<皮肤兑换表> skinExchangeConfig;
  std::shared_ptr<低端机表> lowDeviceConfig;
};

// Holds the designers' tables and settings for the whole run. Reading one throws until this component has
// woken.
//
//   NewConfig::data_Level().Level.At(GameData::CurrLevelNo()).drop
//   NewConfig::CommonValue("throw_time")
class NewConfig : public Component, public DesignerData {
 public:
  // The first component that woke. The accessors do not use it; they read published_.
  static inline Ref<NewConfig> instance;

  // The reference lives as long as the pointer in published_ holds the table. Nothing in this
  // class replaces that pointer after the first wake.
  static const 随机道具表& data_Prop() { return Loaded(published_->excel_Prop); }
  static const 步骤对应倍率表& data_Step() { return Loaded(published_->excel_Step); }
  static const 工具表& data_Tools() { return Loaded(published_->excel_Tools); }
  static const 工具升级花费表& data_Tools_Cost() { return Loaded(published_->excel_Tools_Cost); }
  static const 广告皮肤表& data_Skin_AD() { return Loaded(published_->excel_Skin_AD); }
  static const 属性倍率表& data_Base_New() { return Loaded(published_->excel_Base_New); }
  static const 通用表& data_Common() { return Loaded(published_->excel_Common); }
  static const 新关卡表& data_Level() { return Loaded(published_->excel_Level); }
  static const 员工属性表& data_Hire() { return Loaded(published_->excel_Hire); }
  static const 混色配置表& data_MiniGame() { return Loaded(published_->excel_MiniGame); }
  static const 功能开放表& data_Controller() { return Loaded(published_->excel_Controller); }
  static const 道具表& data_Items() { return Loaded(published_->excel_Items); }
  static const 道具皮肤表& data_ItemSkins() { return Loaded(published_->excel_ItemSkins); }
  static const 道具礼包表& data_ItemGifts() { return Loaded(published_->excel_ItemGifts); }
  static const 皮肤图鉴表& data_SkinCollections() { return Loaded(published_->excel_SkinCollections); }
  static const 游戏音效表& data_GamePlayAudios() { return Loaded(published_->append_GamePlayAudios); }
  static const 技能道具配置& data_SkillBuffConfig() { return Loaded(published_->skillBuffConfig); }
  static const 通用配置& data_commonConfig() { return Loaded(published_->commonConfig); }
  static const 广告点名称配置& data_rvNameConfig() { return Loaded(published_->rvNameConfig); }
  static const 活动关卡表& data_activityLevel() { return Loaded(published_->activityLevel); }
  static const 任务表& data_taskAchieve() { return Loaded(published_->excel_taskAchieve); }
  static const 商城表& data_gameShop() { return Loaded(published_->excel_gameShop); }
  static const 音量衰减距离配置& data_audioDisConfig() { return Loaded(published_->audioDisConfig); }
  static const Shop商店配置& data_shopConfig() { return Loaded(published_->shopConfig); }
  static const 皮肤兑换表& data_skinExchangeConfig() { return Loaded(published_->skinExchangeConfig); }
  static const 低端机表& data_lowDeviceConfig() { return Loaded(published_->lowDeviceConfig); }

  // Becomes true when the first component wakes. It does not vouch for single tables: one whose
  // pointer was left empty still throws when it is read.
  static bool IsLoaded() { return !isOriginal_; }
  static float CommonValue(std::string_view key);  // from 通用表; throws when the key has no row

  // Returns the id of the first task that unlocks the feature, or the largest int if none does.
  static int GetSystemUnlockTaskId(std::string_view key);
  // Appends the chain of tasks that starts at `entryId`. Throws if a task is missing or the chain never ends.
  static void SetTaskIdListByLockSort(std::vector<int>& list, int entryId);

  static void Describe(Type<NewConfig>& type);
  void OnWake() override;

 private:
  template <class T>
  static const T& Loaded(const std::shared_ptr<T>& asset) {
    // A component that has not woken and a file that was never assigned look the same here: both
    // are a null pointer and give the same message.
    if (!asset) ThrowNotLoaded(typeid(T));
    return *asset;
  }
  // Not a template: Loaded passes the typeid of the table's class, which lets the message name it.
  [[noreturn]] static void ThrowNotLoaded(const std::type_info& type);

  // Shared by all components, which is how a later one learns in OnWake that it is a duplicate.
  static inline PerRun<bool> isOriginal_{true};
  // Holds its own shared pointers and not a reference to the component, so the tables outlive the
  // object that brought them.
  static inline PerRun<DesignerData> published_;
};

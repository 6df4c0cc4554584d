/*
 * Holds one fixed, ordered table of the program's types, which GameTypes() hands out as a
 * read-only view. Types with an unqualified name are entered through TYPE; those in a namespace
 * are entered as the address of engine::TypeOf with their full name. The namespace blocks at the
 * top declare these qualified types so that the table can name them. To add a type, choose the
 * place of its row with care, since the order matters, and declare the type above if it lives in a
 * namespace.
 */
#include "app/types.h"

namespace Tessel {
// A forward declaration is enough to name a type as a template argument, which is how the table
// uses it. A misspelt name or a wrong namespace still compiles at this point, because it simply
// declares another type, so compare a new entry with the type's definition.
class AliveDuration;
class SrcOnObj_ColliderEvent;
// Declared with struct, unlike the classes around it. The language accepts either keyword, but
// Microsoft's compiler encodes the difference in symbol names, so a keyword that doesn't match the
// definition can break linking there. Keep the two in step.
struct AudioMixer;
struct AudioMixerGroup;
}  // namespace Tessel
namespace Vela::Event {
// The order of these declarations has no effect; only the order of the rows does. The blocks here
// are grouped by namespace, whereas the table is grouped by part of the game, so neighbours here
// may be far apart there.
class EventBehaviour;
}
namespace Vela::Drag {
// The ten types of this block form one unbroken run in the table, in the same order as here. A row
// inserted among them moves the later ones back by one turn.
class Vela_DragData;
class Vela_DragScaleData;
class Vela_BaseDragObj;
class Vela_MoveDragObj;
class Vela_MoveScaleDragObj;
class Vela_ScrollDragObj;
// Belongs to Vela::Drag although its name speaks of clicking, so its row must be qualified with
// Drag and not with Click.
class Src_ClickMoveObj;
class Vela_TouchScreenMoveData;
class Vela_TouchScreenMoveObj;
class Src_TouchMoveRotate;
}  // namespace Vela::Drag
namespace Vela::Click {
// The two Click rows follow directly after the Drag rows and come before DragScroll, which has no
// namespace and is entered through TYPE.
class Vela_ClickData;
class Vela_BaseClickObj;
}  // namespace Vela::Click
namespace Vela::Skin {
// Both Skin types have their rows among the demos near the end of the table, so the types of the
// game itself take their turn before them.
class Main;
class Src_SkinBind;
}  // namespace Vela::Skin
namespace Vela::Staff {
// The rows of this namespace are in the reverse order of the declarations: StaffView_TaskText
// stands with the challenges, well before StaffDebugger, which stands with the staff house.
class StaffDebugger;
// The other StaffView_ types in the table are entered by their bare names through TYPE. This one
// has a namespace, so its row is written out in full.
class StaffView_TaskText;
}  // namespace Vela::Staff
namespace Cloudmere {
// The first row of the SDK part, so it takes its turn before the debugging displays and the other
// SDK types.
class RemoteConfig;
// Its row comes after those of the nested DebugCanvas namespace, although it is declared before
// them here.
class DebuggingUI;
class SidebarGuide;
class WxSubscribeButton;
namespace DebugCanvas {
// The class has the same name as the namespace around it, so its full name is
// Cloudmere::DebugCanvas::DebugCanvas. One DebugCanvas fewer would name the namespace, which can't
// be a template argument for a type.
class DebugCanvas;
class RewardedVideoAdDebugDisplay;
class InterstitialAdDebugDisplay;
class BannerAdDebugDisplay;
class CustomAdDebugDisplay;
class CustomAdPlaceholder;
}  // namespace DebugCanvas
namespace Demo {
// The twenty types of this namespace fill the end of the table in the order in which they are
// declared here. A row added after them gets the very last turn.
class TestManager;
class MenuItem;
// Names as general as Panel, Modal or MenuItem are kept apart from equal names elsewhere only by
// the namespace, so always write it out in a row.
class Panel;
class InfoRow;
class ControlRow;
class ControlButton;
class Modal;
class LoadingModal;
class ImageModal;
// Not the same type as AddressableTest, which has a row of its own earlier in the demo part.
class AddressableAssetTest;
class AnalyticsTest;
class CloudStorageTest;
class GravityEngineTest;
class IaaTest;
class IaaTrackingTest;
class MiscTest;
class SubscribeMessageTest;
class SystemInfoTest;
class RankingTest;
class SdkTest;
}  // namespace Demo
}  // namespace Cloudmere

// LaunchComs creates components, and EventSystem calls receivers, in the order of this table.
static const std::vector<engine::TypeRow> kRows = {
    // Framework
    TYPE(Entrance),
    &engine::TypeOf<Tessel::AliveDuration>,
    &engine::TypeOf<Tessel::SrcOnObj_ColliderEvent>,
    &engine::TypeOf<Tessel::AudioMixer>,
    &engine::TypeOf<Tessel::AudioMixerGroup>,
    &engine::TypeOf<Vela::Event::EventBehaviour>,
    TYPE(AddOverlayCamera),
    TYPE(BillBoard),
    TYPE(DestroyAfterTime),
    TYPE(DestroyBeforeGameStart),
    TYPE(TouchCamaraAsync),
    TYPE(OnceParticlePlayed),
    TYPE(IconRenderer),
    TYPE(Src_GM),
    TYPE(InputSystemSwitcher),
    TYPE(GameBuffHandler),
    TYPE(FpsText),

    // Dragging and clicking
    &engine::TypeOf<Vela::Drag::Vela_DragData>,
    &engine::TypeOf<Vela::Drag::Vela_DragScaleData>,
    &engine::TypeOf<Vela::Drag::Vela_BaseDragObj>,
    &engine::TypeOf<Vela::Drag::Vela_MoveDragObj>,
    &engine::TypeOf<Vela::Drag::Vela_MoveScaleDragObj>,
    &engine::TypeOf<Vela::Drag::Vela_ScrollDragObj>,
    &engine::TypeOf<Vela::Drag::Src_ClickMoveObj>,
    &engine::TypeOf<Vela::Drag::Vela_TouchScreenMoveData>,
    &engine::TypeOf<Vela::Drag::Vela_TouchScreenMoveObj>,
    &engine::TypeOf<Vela::Drag::Src_TouchMoveRotate>,
    &engine::TypeOf<Vela::Click::Vela_ClickData>,
    &engine::TypeOf<Vela::Click::Vela_BaseClickObj>,
    TYPE(DragScroll),

    // State and scene flow
    TYPE(LoadingScene),
    TYPE(BackgroundUIMove),
    TYPE(SceneCommon),
    TYPE(WorldSceneEntry),
    TYPE(WorldSceneManager),
    TYPE(NewConfig),
    TYPE(GameConfig),
    TYPE(ABTestSetting),
    TYPE(FeedBackManager),
    TYPE(VibrateManager),
    TYPE(AdManager),
    TYPE(GameRes),
    TYPE(Employee),
    TYPE(游戏音效表),
    TYPE(通用配置),
    TYPE(技能道具配置),
    TYPE(广告点名称配置),
    TYPE(音量衰减距离配置),
    TYPE(Shop商店配置),
    TYPE(Meta配置),
    TYPE(MetaHouse配置),
    TYPE(礼包配置),
    TYPE(特殊关卡广告配置),
    TYPE(AssetPathSO),

    // World map and colour game
    TYPE(World_MapNode),
    TYPE(World_PlayerNode),
    TYPE(WorldCarManager),
    TYPE(WorldRoom),
    TYPE(MapDrag),
    TYPE(View_WorldUI),
    TYPE(World_RoomUI),
    TYPE(World_CityUI),
    TYPE(World_ProgressBarUI),
    TYPE(World_MiniGameUI),
    TYPE(World_Guide),
    TYPE(View_ToolsUI),
    TYPE(View_OffLineUI),
    TYPE(View_SkinShow),
    TYPE(SkinItem),
    TYPE(View_CurrencyExchange),
    TYPE(MiniGameManager),
    TYPE(MiniGame_PaintFurniture),
    TYPE(MiniGame_ColorMix),
    TYPE(View_ColorMix),

    // Level
    TYPE(MainGameScene),
    TYPE(Src_PlayerControl),
    TYPE(RoleToolsLogic),
    TYPE(CartToolsLogic),
    TYPE(RoleToolsData),
    TYPE(CanFill),
    TYPE(GroundTool),
    TYPE(ToolBumper),
    TYPE(Src_VirtualCameraNode),
    TYPE(Src_CameraFollowRoleMove),
    TYPE(AnimationEvent),
    TYPE(AnimationEvent_Dino),
    TYPE(LoopingAudioPlayer),
    TYPE(CrashTileFragment),
    TYPE(TileBreakerCollider),
    TYPE(BrokenTile),
    TYPE(CleanCar),
    TYPE(GetTrashBagTrigger),
    TYPE(GlassesOnRoomWaitCrash),
    TYPE(InRoomTrigger),
    TYPE(PlayManager),
    TYPE(GoldManager),
    TYPE(LayerManager),
    TYPE(CheckGameStartGuide),
    TYPE(TempGameData),
    TYPE(WriteTempGameData),
    TYPE(OpenParams_Common),
    TYPE(PauseGameCom_AwakeAndDestroy),
    TYPE(PauseGameCom_EnableAndDisable),
    TYPE(Src_Environment),
    TYPE(Src_TransparentDoor),
    TYPE(Src_TransparentObj),
    TYPE(TranslucentObject),
    TYPE(Src_AreaChecker),
    TYPE(BendBoneSurface),
    TYPE(MoveWithBone),
    TYPE(JudgeCellType),

    // Construction
    TYPE(LevelConfig),
    TYPE(HouseConfig),
    TYPE(HouseOutsideConfig),
    TYPE(OpenParams_PeripheralTriggerArea),
    TYPE(SpecLevelConfig),
    TYPE(OpenParams_SpecLevel),
    TYPE(Dinosaur),
    TYPE(ParkPicture),
    TYPE(View_SpecLevel_GameplayTips),
    TYPE(View_SpecLevel_TimeOut2),
    TYPE(View_SpecLevel_Finished),
    TYPE(HouseGeneractor),
    TYPE(SwimmingPoolGeneractor),
    TYPE(Src_LevelNode),
    TYPE(Src_SwimmingPoolObj),
    TYPE(PoolCamera),

    // Work steps
    TYPE(OpenParams_CutGrass),
    TYPE(OpenParams_NotGrass),
    TYPE(DustyFloor),
    TYPE(GrassInteractionCamera),
    TYPE(View_Common_Greenhold),
    TYPE(View_Wall_Greenhold),
    TYPE(GrassMowingTool),
    TYPE(MowingMarkers),
    TYPE(FurnitureHint),
    TYPE(Src_PaintContinuityDecal),
    TYPE(Src_PaintCounter),
    TYPE(Src_TargetPaint),
    TYPE(MaskFurnitureTrigger),

    // Grass that no step uses, and the build for promotional videos
    TYPE(Grass),
    TYPE(CutGrassHandler_CS),
    TYPE(CutGrassHandler_AutoCutLeftGrass),
    TYPE(CutGrassHandler_Cash),
    TYPE(CutGrassHandler_Performance),
    TYPE(CutGrassHandler_ShaderToTexture),
    TYPE(TestVideoManager),
    TYPE(View_VideoUI),

    // Companions, props, skills and challenges
    TYPE(GameTaskHandler),
    TYPE(OpenParams_GameTask),
    TYPE(View_GameTaskPopup),
    TYPE(View_GameTaskChallengeFail),
    TYPE(View_SleepMan),
    &engine::TypeOf<Vela::Staff::StaffView_TaskText>,
    TYPE(GamePropHandler),
    TYPE(OpenParams_SkillBuff),
    TYPE(OpenParams_GameProp),
    TYPE(View_SkillBuffUnlock),
    TYPE(View_SkillBuffPopup),
    TYPE(PropBuffManager),
    TYPE(SurpriseBoxAutoPosition),
    TYPE(SkillBuffManager),
    TYPE(UI_SkillSideBtn),
    TYPE(UI_SkillSidePool),
    TYPE(View_PopupUI),

    // Interface
    TYPE(View_GoldAndDiamondUI),
    TYPE(View_Transitions),
    TYPE(View_ToolTipUI),
    TYPE(World_StepUI),
    TYPE(ScreenClaim),
    TYPE(WindowShade),
    TYPE(UI_LoadingCanvas),
    TYPE(PopFeedbackCom),
    TYPE(View_GameUI),
    TYPE(View_CompletedUI),
    TYPE(UI_Settings),
    TYPE(SideButtonItem),
    TYPE(View_PropsUI),
    TYPE(View_UpgradeUI),
    TYPE(UpgradeRow),

    // Staff house
    TYPE(StaffAIBase),
    TYPE(StaffMoveController),
    TYPE(ElbowRoom),
    TYPE(StaffAIRandomMove),
    TYPE(StaffFriendCtr),
    TYPE(StaffManager),
    TYPE(StaffDoor),
    TYPE(StaffDoorTrigger),
    TYPE(StaffNotCanOperate),
    TYPE(StaffClickEventPenetration),
    TYPE(StaffEnvironment),
    TYPE(TestObj),
    TYPE(Fly3DToUI),
    TYPE(StaffExcelConfig),
    TYPE(StaffGlobalData),
    TYPE(StaffResPath_SO),
    TYPE(StaffTouchJoystick),
    TYPE(StaffAnimatorController),
    TYPE(StaffRoleLogic),
    TYPE(StaffAIMove),
    TYPE(StaffView_MainUI),
    TYPE(StaffUI_ButtonDownProp),
    TYPE(StaffUI_LeftUpPanel),
    TYPE(StaffUI_SidePanel),
    TYPE(StaffUI_TopProgressBar),
    TYPE(StaffUI_TaskButton),
    TYPE(StaffUI_SpecialOrderButton),
    TYPE(StaffUI_SpecialOrderPanel),
    TYPE(StaffUI_AchieveTaskRewardNode),
    TYPE(StaffView_FurnitureChoose),
    TYPE(StaffView_HouseSelect),
    TYPE(StaffUI_Gift),
    TYPE(StaffView_GameShop),
    TYPE(StaffView_MultiBenifitMoney),
    TYPE(StaffView_PetsMenu),
    TYPE(StaffView_PhotoPop),
    TYPE(StaffView_SkipVideoAdsTips),
    TYPE(StaffPetCtr),
    TYPE(StaffPetRandomAction),
    TYPE(OpenParams_GameGlobalBuff),
    &engine::TypeOf<Vela::Staff::StaffDebugger>,
    TYPE(StaffUI_FurnitureNode),
    TYPE(StaffUI_FurnitureNode2),

    // Race and farm
    TYPE(RaceEventBehaviour),
    TYPE(WaterPlantBehaviour),
    TYPE(BuyNoAdFurnBehaviour),
    TYPE(SceneAnimalBehaviour),
    TYPE(OpenParams_MetaVenueAnimal),
    TYPE(ScrAniEventReceiver),
    TYPE(OpenParams_MetaRaceEvent),
    TYPE(RaceManRandomMove),
    TYPE(StaffView_RaceEvent_Start),
    TYPE(StaffView_RaceEvent_MiniGame),
    TYPE(StaffView_RaceEvent_MiniGame_Finish),
    TYPE(StaffView_RaceEvent_Details),
    TYPE(StaffView_RaceEvent_GiftReward),
    TYPE(StaffItem_RaceEvent_SkinItem),

    // Wardrobe
    TYPE(StaffChangeSkinStage),
    TYPE(StaffView_ChangeSkin),
    TYPE(StaffUI_ItemPopup),
    TYPE(StaffUI_SkinNode),
    TYPE(SkinCardList),
    TYPE(SkinPicture),
    TYPE(StaffView_SkinManualPanel),
    TYPE(StaffView_Activity_SkinExchange),
    TYPE(StaffUI_SkinExchangeBtn),
    TYPE(StaffUI_SkinCardLoop),
    TYPE(StaffUI_ItemSwapCard),
    TYPE(CurrencyBarWish),
    TYPE(SwitchButton),
    TYPE(PageView),
    TYPE(StaffRoleGenerator),
    TYPE(StaffNpcGenerator),

    // Stories
    TYPE(StaffView_AchieveTask),
    TYPE(Staff_AchieveTaskEvent),
    TYPE(StaffStoryManager),
    TYPE(StaffStoryConfig),
    TYPE(RoadBarrier),
    TYPE(StaffView_Dialog),
    TYPE(StaffView_Guide),
    TYPE(StaffStory_1),
    TYPE(StaffStory_2),
    TYPE(StaffStory_3),
    TYPE(StaffStory_4),
    TYPE(StaffStory_5),
    TYPE(StaffStory_AdoptOnePet),
    TYPE(StaffStory_GetAdsCoupon),
    TYPE(StaffStory_SpecialLevel),
    TYPE(StaffStory_MultiBenifitMoney),
    TYPE(StaffStory_UnlockGameShop),
    TYPE(StaffStory_UnlockSkinMix),
    TYPE(StaffStory_ReadyToHouse2),
    TYPE(StaffStory_ReadyToHouse3),
    TYPE(StaffStory_ReadyToHouse4),
    TYPE(StaffStory_FirstEnterHouse2),
    TYPE(StaffStory_FirstEnterHouse3),
    TYPE(StaffStory_FirstEnterHouse4),

    // SDK
    &engine::TypeOf<Cloudmere::RemoteConfig>,
    &engine::TypeOf<Cloudmere::DebugCanvas::DebugCanvas>,
    &engine::TypeOf<Cloudmere::DebugCanvas::RewardedVideoAdDebugDisplay>,
    &engine::TypeOf<Cloudmere::DebugCanvas::InterstitialAdDebugDisplay>,
    &engine::TypeOf<Cloudmere::DebugCanvas::BannerAdDebugDisplay>,
    &engine::TypeOf<Cloudmere::DebugCanvas::CustomAdDebugDisplay>,
    &engine::TypeOf<Cloudmere::DebugCanvas::CustomAdPlaceholder>,
    &engine::TypeOf<Cloudmere::DebuggingUI>,
    &engine::TypeOf<Cloudmere::SidebarGuide>,
    &engine::TypeOf<Cloudmere::WxSubscribeButton>,
    TYPE(FerrowSDKListener),
    TYPE(FerrowFullScreen),
    TYPE(FerrowInterstitialAd),
    TYPE(FerrowMessageFlowAd),
    TYPE(MiniGameTool),
    TYPE(MiniGameButtonController),
    TYPE(OperationPanelController),
    TYPE(AdaptMenuButton),
    TYPE(GameNoticeCanvas),
    TYPE(Spinner),
    TYPE(Feedback),
    TYPE(FeedbackButton),
    TYPE(FeedbackType),
    TYPE(FeedbackContent),
    TYPE(Toast),
    TYPE(ToastContent),

    // Demos
    TYPE(LookStroller),
    TYPE(LookMower),
    TYPE(LookHud),
    TYPE(AdTest),
    TYPE(AddressableTest),
    TYPE(Test_SaveAndLoadObjects),
    TYPE(TestRoutine),
    TYPE(LawnEffectsDemo),
    TYPE(DogCharacterController),
    TYPE(NonPlayableDemo),
    TYPE(TreeSwinger),
    TYPE(CamController),
    TYPE(CamHolder),
    TYPE(FreeLookCamera),
    TYPE(GroundController),
    TYPE(DinoControll),
    &engine::TypeOf<Vela::Skin::Main>,
    &engine::TypeOf<Vela::Skin::Src_SkinBind>,
    &engine::TypeOf<Cloudmere::Demo::TestManager>,
    &engine::TypeOf<Cloudmere::Demo::MenuItem>,
    &engine::TypeOf<Cloudmere::Demo::Panel>,
    &engine::TypeOf<Cloudmere::Demo::InfoRow>,
    &engine::TypeOf<Cloudmere::Demo::ControlRow>,
    &engine::TypeOf<Cloudmere::Demo::ControlButton>,
    &engine::TypeOf<Cloudmere::Demo::Modal>,
    &engine::TypeOf<Cloudmere::Demo::LoadingModal>,
    &engine::TypeOf<Cloudmere::Demo::ImageModal>,
    &engine::TypeOf<Cloudmere::Demo::AddressableAssetTest>,
    &engine::TypeOf<Cloudmere::Demo::AnalyticsTest>,
    &engine::TypeOf<Cloudmere::Demo::CloudStorageTest>,
    &engine::TypeOf<Cloudmere::Demo::GravityEngineTest>,
    &engine::TypeOf<Cloudmere::Demo::IaaTest>,
    &engine::TypeOf<Cloudmere::Demo::IaaTrackingTest>,
    &engine::TypeOf<Cloudmere::Demo::MiscTest>,
    &engine::TypeOf<Cloudmere::Demo::SubscribeMessageTest>,
    &engine::TypeOf<Cloudmere::Demo::SystemInfoTest>,
    &engine::TypeOf<Cloudmere::Demo::RankingTest>,
    &engine::TypeOf<Cloudmere::Demo::SdkTest>,

};

// Returns a view of the table without copying it. The table is const and has static storage, so
// the view stays valid while the program runs, and callers may keep it. The vector is filled
// during static initialisation, whose order between source files isn't fixed, so don't call this
// from another file's static initialiser. An index into the view isn't a lasting identifier for a
// type: it changes whenever a row is added or removed further up.
std::span<const engine::TypeRow> GameTypes() { return kRows; }

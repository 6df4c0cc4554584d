/*
 * Fills a window's ready-made cells with the skins, in the order of the unlock list, and dresses a
 * figure in the worn one. A cell and its skin share one index, and each SkinItem works out from
 * the saved points and unlocks which icons, marks and clicks it offers. A tap on an unlocked skin
 * goes through SkinItem::Select, which has the window move the mark and swap the figure, and then
 * saves the choice. Figures load asynchronously, so wantedSkin_ records which one is still
 * awaited.
 */
#include "world_map/view_skin_show.h"

#include "engine/assets/describe.h"
#include "engine/graphics/texture.h"
#include "engine/interface/button.h"
#include "engine/interface/image.h"
#include "framework/tag_layer.h"
#include "framework/tessel/res.h"
#include "framework/vela/tools.h"
#include "state/ad_manager.h"
#include "state/addressable_manager.h"
#include "state/feed_back_manager.h"
#include "state/global_data.h"
#include "state/save/game_data.h"
#include "state/tables/new_config.h"
#include "world_map/view_world_ui.h"

namespace {

constexpr int kSkinWithoutAdvert = 2;

const 广告皮肤表_Entity& Skin(int id) { return NewConfig::data_Skin_AD().Skin_AD.At(id); }

}  // namespace

void View_SkinShow::Describe(Type<View_SkinShow>& type) {
  type.Fields<&View_SkinShow::skinItemsRoot, &View_SkinShow::hideView, &View_SkinShow::skinModelRoot>();
  type.Calls<&View_SkinShow::Close>();
}
DESCRIBED(View_SkinShow);

void View_SkinShow::OnEnable() {
  GameData::ResetUnlockSkinSort();
  FreshManModel(GameData::CurrUseSkinId());
  Tools::AddButtonEvent(hideView, [this] { Close(); });
  const auto skins = std::ssize(GameData::SkinUnlockProgressSortList());
  for (int i = 0; i < skinItemsRoot->ChildCount(); ++i) {
    SceneObject* cell = skinItemsRoot->NeedChild(i);
    cell->SetActive(i < skins);
    // Only cells with a skin are kept, so skinItems[i] belongs to entry i of the list.
    if (i < skins) skinItems.emplace_back(cell->Need<SkinItem>());
  }
  FreshAllItem();
}

void View_SkinShow::OnDisable() {
  Tools::RemoveButton(hideView);
  // OnEnable appends to this list, so without clearing it a second opening would hold each cell
  // twice.
  skinItems.clear();
}

void View_SkinShow::Close() {
  NeedInParents<View_WorldUI>()->ShowSkinShowUI(false);
  FeedBackManager::Instance()->ClickBtn();
}

void View_SkinShow::FreshManModel(int id) {
  // The old figure goes at once, and the null left behind tells the loading callback that the
  // place is free.
  Destroy(std::exchange(manModel, nullptr));
  wantedSkin_ = id;
  const std::string key = Concat(GlobalData::RoleModelSkinPath, Skin(id).name, ".prefab");
  Res::loadAddressableRes({key}, [self = Ref(this), id, key] {
    // If skin 3 and then 5 are chosen before 3 has loaded, wantedSkin_ is 5 and the callback for 3
    // returns. The test of manModel covers the same skin asked for twice: the second callback
    // finds the figure in place.
    if (!self || self->wantedSkin_ != id || self->manModel) return;  // another skin was chosen while loading
    self->manModel = Res::createObj(key, self->skinModelRoot);
    if (self->manModel) SetLayerUI(self->manModel);
  });
  AddressableManager::Instance()->AddHouseDependentRes(key);
}

void View_SkinShow::SetLayerUI(SceneObject* node) {
  // Hiding this node hides everything below it, so its children need no layer.
  if (node->name == "spine") return node->SetActive(false);
  node->SetLayer(TagLayer::layer_UI());
  for (SceneObject* child : node->Children()) SetLayerUI(child);
}

void View_SkinShow::FreshAllItem() {
  for (int c = 0; c < std::ssize(skinItems); ++c) skinItems[c]->SkinItemInit(c);
}

void View_SkinShow::FreshSelectItem(int p_Id, int currId, int c_id) {
  // The old index can lie past the end: Select's search yields the list's size if the worn skin is
  // not in it.
  if (p_Id < std::ssize(skinItems)) skinItems.at(p_Id)->CurrSelect->SetActive(false);
  skinItems.at(c_id)->CurrSelect->SetActive(true);
  FreshManModel(currId);
}

void SkinItem::Describe(Type<SkinItem>& type) {
  type.Fields<&SkinItem::ItemBtn, &SkinItem::SkinIcon1, &SkinItem::SkinIcon2, &SkinItem::AdLock,
              &SkinItem::AdLoad_Obj, &SkinItem::DiamondLock, &SkinItem::LevelLock, &SkinItem::CurrSelect>();
}
DESCRIBED(SkinItem);

void SkinItem::SkinItemInit(int c_id) {
  const std::vector<int> order = GameData::SkinUnlockProgressSortList();
  const int id = order.at(c_id);
  const auto icon = Res::Need<engine::Sprite>(Concat(GlobalData::ManSkinIconPath, Skin(id).name, ".png"));
  SkinIcon1->SetSprite(icon);
  SkinIcon2->SetSprite(icon);
  for (const Ref<SceneObject>& mark : {AdLoad_Obj, DiamondLock, LevelLock}) mark->SetActive(false);
  CurrSelect->SetActive(id == GameData::CurrUseSkinId());

  totalPoint = 0;
  // Costs add up along the list: with 10, 20 and 30, the third skin needs 60 points.
  for (int i = 0; i <= c_id; ++i) totalPoint += Skin(order[i]).cost;
  const bool isReached = GameData::CurrSkinUnlockPoint() >= totalPoint;
  // Has to run before isUnlocked is read, so that the skin already shows as unlocked in this pass.
  if (id == kSkinWithoutAdvert && isReached && !GameData::GetSkinUnlockById(id)) GameData::UnlockSkinById(id);
  const bool isUnlocked = GameData::GetSkinUnlockById(id);
  // Too few points show the dark icon, enough points without an unlock show the advert lock, and
  // an unlocked skin shows neither.
  SkinIcon2->Object()->SetActive(!isUnlocked && !isReached);
  AdLock->SetActive(!isUnlocked && isReached);

  // A cell can be set up again, so handlers from the last time are removed first.
  Tools::RemoveAllButtonEvent(ItemBtn);
  AdManager::AdLoadHandler->Remove(this);
  Tools::AddButtonEvent(ItemBtn, [this, id, c_id] { Select(id, c_id); }, Tools::Transition::None);
  ItemBtn->Need<engine::Button>()->SetInteractable(isUnlocked || isReached);
  // Only a cell with the advert lock needs to follow whether an advert is ready.
  if (!AdLock->IsActiveSelf()) return;
  AdLoadCbk(AdManager::IsRewardReady);
  AdManager::AdLoadHandler->Add(this, [this](bool hasAd) { AdLoadCbk(hasAd); });
}

void SkinItem::Select(int id, int c_id) {
  const int worn = GameData::CurrUseSkinId();
  if (id == worn || !GameData::GetSkinUnlockById(id)) return;
  FeedBackManager::Instance()->ClickBtn();
  const std::vector<int> order = GameData::SkinUnlockProgressSortList();
  const auto wornIndex = static_cast<int>(std::ranges::find(order, worn) - order.begin());
  NeedInParents<View_SkinShow>()->FreshSelectItem(wornIndex, id, c_id);
  GameData::SaveCurrUseSkinId(id);
}

void SkinItem::OnDisable() {
  // The handler captured a plain pointer to this cell, so it must not outlast the cell's active
  // time.
  AdManager::AdLoadHandler->Remove(this);
  Tools::RemoveButton(ItemBtn);
}

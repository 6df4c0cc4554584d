#pragma once

#include "framework/engine_names.h"

namespace engine {
class Image;
}

// One entry in the list of skins.
class SkinItem : public Component {
 public:
  // `c_id` is the skin's index in the list. Also unlocks the one skin that needs no advert, once the player
  // has the points for it.
  void SkinItemInit(int c_id);
  void AdLoadCbk(bool hasAd) { AdLoad_Obj->SetActive(!hasAd); }

  Ref<SceneObject> ItemBtn;
  Ref<engine::Image> SkinIcon1, SkinIcon2;  // the second darkens the first until the skin can be unlocked
  Ref<SceneObject> AdLock, AdLoad_Obj, DiamondLock, LevelLock;
  Ref<SceneObject> CurrSelect;
  float totalPoint = 0;  // the cost of this skin and all before it

  static void Describe(Type<SkinItem>& type);
  void OnDisable() override;

 private:
  void Select(int id, int c_id);
};

// The window in which the player chooses a skin. A figure wears the chosen one.
class View_SkinShow : public Component {
 public:
  void FreshManModel(int id);
  void FreshAllItem();
  void FreshSelectItem(int p_Id, int currId, int c_id);  // the old skin's index, the new skin's id and index
  static void SetLayerUI(SceneObject* node);
  void Close();

  Ref<SceneObject> skinItemsRoot;
  Ref<SceneObject> hideView;
  Ref<SceneObject> skinModelRoot;
  std::vector<Ref<SkinItem>> skinItems;
  Ref<SceneObject> manModel;

  static void Describe(Type<View_SkinShow>& type);
  void OnEnable() override;
  void OnDisable() override;

 private:
  int wantedSkin_ = 0;
};

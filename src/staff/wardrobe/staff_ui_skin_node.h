#pragma once

#include <functional>
#include <optional>

#include "framework/engine_names.h"

namespace engine {
class GridLayout;
class Rectangle;
class ScrollView;
class Text;
}  // namespace engine

class SkinPicture;

// The card of one copy of a skin (Assets/Greenhold/wardrobe/skin_card.prefab). In the wardrobe a tap opens
// the details; elsewhere it runs the action given to SetClickCallback.
class StaffUI_SkinNode : public Component {
 public:
  Ref<SkinPicture> picture;
  Ref<SceneObject> img_bg_normal;  // the card's button
  Ref<SceneObject> icon_selected, fx_smoke, obj_wear, obj_mask, obj_new;
  Ref<engine::Text> txt_name;
  int skinId = -1;
  int sort = 0;  // its index in the list

  StaffUI_SkinNode* Init(int id, bool showName = false, bool playShowEffect = false, bool isEquipped = false,
                         bool isNewSkin = false);
  StaffUI_SkinNode* SetSort(int index);
  StaffUI_SkinNode* SetClickCallback(std::function<void()> action);  // an equipped skin then ignores taps
  void Refresh(int curPreviewIndex, int index);  // highlights the card if it has this skin id and index
  void RefreshSelect2(bool isShow, bool isEquiped);
  void HideTextName();

  static void Describe(Type<StaffUI_SkinNode>& type);
  void OnWake() override;

 private:
  void OnClick();

  bool _isEquipped = false;
  std::optional<std::function<void()>> onClick_;
};

// A scrolling grid of skin cards. A card is created when its row first comes into view, because a player
// may own hundreds of skins. Cards are reused, and new ones are copies of the first.
class SkinCardList : public Component {
 public:
  Ref<engine::ScrollView> scrollRect_Component;
  Ref<engine::Rectangle> scrollArea;
  Ref<engine::GridLayout> listContent;
  Ref<SceneObject> emptyNote;

  std::vector<Ref<StaffUI_SkinNode>> skinNodes;  // the cards that have been in view, in order

  // Scrolls back to the top. `fill` is called for each card when it comes into view. The index is in the
  // card's `sort`.
  void ShowCards(int count, std::function<void(StaffUI_SkinNode& card)> fill);

  static void Describe(Type<SkinCardList>& type);
  void OnLateFrame() override { ShowRowsInView(); }

 private:
  void RefreshScollAreaData();
  void ShowRowsInView();

  int count_ = 0;
  std::function<void(StaffUI_SkinNode& card)> fill_;
};

#pragma once

#include "engine/interface/pointer.h"
#include "framework/engine_names.h"
#include "state/save/item_data_system.h"

namespace engine {
class Animator;
class Image;
class Text;
}  // namespace engine

class SkinPicture;

// A card of the exchange's carousel. The nearer it comes to the front, the larger and brighter it is.
class StaffUI_ItemSwapCard : public Component {
 public:
  float cardEdgeX = 165;  // distance from the middle at which the card is smallest
  int skinId = -1;
  ESkinPart part = ESkinPart::头部;

  void Init(int id, ESkinPart ofPart, const OrderedMap<int, StackableItem>& inventory);
  bool IsSelected() const { return isSelected; }
  bool IsBehind() const { return Object()->LocalPosition().z != 0; }
  void ResetCardState(float visibility);
  void UpdateItem();      // call it after moving the card
  void UpdateSkinList();  // makes this card's skin the reward of the exchange
  void ShowSkinProperty();

  static void Describe(Type<StaffUI_ItemSwapCard>& type);

 private:
  void StateUpdate(float visibility);

  Ref<SkinPicture> picture;
  Ref<SceneObject> tipsOwned;
  Ref<SceneObject> button_mark;  // only on the front card, which half covers the others
  Ref<engine::Text> ownedText;
  Ref<engine::Image> mask;
  Ref<engine::Animator> ani;
  bool isSelected = false;
};

// A carousel with the four rewards of an offer, which the player turns with a finger. The cards move past in
// front (z 0) and return behind (z 1). The prefab contains them in the order back, left, right, front.
class StaffUI_SkinCardLoop : public Component, public engine::PointerHandler {
 public:
  static constexpr int itemCount = 4;

  Ref<SceneObject> itemRoot;
  Ref<SceneObject> point;  // the page dots; child 0 of each is its light
  float autoMoveTime = 0.2f;
  float dragSpeed = 0.3f;

  int Init(int skinExchangeId, ESkinPart skinPart);  // returns the reward of that part, and puts it in front
  Ref<StaffUI_ItemSwapCard> FrontCard() const;
  void MoveItems(float shift);  // positive is to the right

  bool Handles(engine::PointerEventKind kind) const override {
    return kind == engine::PointerEventKind::Down;
  }
  void OnPointer(const engine::PointerEvent& event) override;
  static void Describe(Type<StaffUI_SkinCardLoop>& type);
  void OnFrame() override;

 private:
  float FingerX() const;
  void LightDots();
  Routine MoveToMiddle();

  std::vector<Ref<StaffUI_ItemSwapCard>> cards;
  std::vector<Vec3> itemLocalPos;
  float itemEdgeX = 0;  // the x at which a card moves between front and back
  bool isPress = false;
  float curPos = 0;
  RoutineHandle glide_;
};

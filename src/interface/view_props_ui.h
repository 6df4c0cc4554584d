#pragma once

#include "level_extras/prop_buff_manager.h"

// The offer of a prop that the player has walked into.
class View_PropsUI : public Component {
 public:
  void Init(EItemsType kind) { _itemsType = kind; }

  void GetPropEffect() {  // the player accepts
    PropBuffManager::Instance()->HidePropsUI(_itemsType);
    PropBuffManager::Instance()->PropsAction(_itemsType, false);
  }

 private:
  EItemsType _itemsType = EItemsType::None;
};

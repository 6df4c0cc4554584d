#pragma once

#include <functional>
#include <memory>

#include "framework/engine_names.h"
#include "state/tables/enums.h"

namespace engine {
class Text;
}

// Shows a gain: icons fly to the currency bar, and a second later the counter counts up. It only changes the
// display; the caller must add the gain to the save.
class GoldEffectNew {
 public:
  // Parent and text default to the currency bar's own. The callback runs when the counter starts moving. The
  // effect is a routine of the text, so hiding the text ends it. If the text is hidden already, the counter
  // changes at once, without icons.
  static std::shared_ptr<GoldEffectNew> Create(ECurrencyType currencyType, float amount,
                                               SceneObject* parentUI = nullptr, engine::Text* text = nullptr,
                                               std::function<void()> callback = {});

  // Where the icons come from, as a world position on the canvas. Call it right after Create.
  GoldEffectNew* SetStartPos(Vec3 position) {
    _startPos = position;
    return this;
  }

 private:
  static Routine Play(std::shared_ptr<GoldEffectNew> effect, ECurrencyType currencyType,
                      Ref<SceneObject> original);
  void MoveCounter(ECurrencyType currencyType);

  Ref<engine::Text> _txtCurrency;
  float _addCurrency = 0;
  Ref<SceneObject> _parentUI;
  std::function<void()> _cbk;
  Vec3 _startPos{};
};

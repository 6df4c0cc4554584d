#pragma once

#include <functional>

#include "framework/engine_names.h"
#include "state/tables/enums.h"

namespace engine {
class Button;
class Image;
class Text;
}  // namespace engine

struct SExchangeData {
  ECurrencyType currencyType{};
  int amount = 0;
};

// Trades an amount of one currency for an amount of another. Unless `isReallyCost`, only the counters change
// (see CurrencyTools::RefreshLocalData).
class View_CurrencyExchange : public Component {
 public:
  using Callback = std::function<void()>;  // called when the reward reaches its counter; may be empty

  static void Create(SExchangeData reward, SExchangeData cost, bool isReallyCost, Callback callback);
  static bool CanExchange(ECurrencyType currencyType, int costAmount, bool isReallyCost);
  static void SetIcon(ECurrencyType currencyType, Ref<engine::Image> image);

  void Init(SExchangeData reward, SExchangeData cost, bool isReallyCost, Callback callback);
  void OnClickExchange(SExchangeData reward, SExchangeData cost, bool isReallyCost, Callback callback);
  void OnClickClose();

  Ref<engine::Image> icon_target, icon_cost, icon_not_enough_cost;
  Ref<engine::Text> text_targetAmount, text_costAmount, text_not_enough_costAmount;
  Ref<engine::Button> btn_exchange, btn_close;
  Ref<SceneObject> btn_not_exchange, btn_mask;

  static void Describe(Type<View_CurrencyExchange>& type);
  void OnWake() override;
};

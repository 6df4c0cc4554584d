#pragma once

#include <memory>

#include "framework/engine_names.h"

namespace engine {
class Sprite;
}

class PopEffectStatic {
 public:
  // A stream of icons from one element of the interface to another. Without a sprite they are stars.
  static void AddFlyToEffect(SceneObject* startTs, SceneObject* targetTs,
                             std::shared_ptr<engine::Sprite> sprite, float flyNumPerSec, float duration);
};

enum class PopType { 缩放_从小到大 };
DESCRIBED_ENUM(PopType, 缩放_从小到大)

// Lets its object pop up whenever it is shown.
class PopFeedbackCom : public Component {
 public:
  static void Describe(Type<PopFeedbackCom>& type);

  void OnEnable() override;

  PopType popType = PopType::缩放_从小到大;

 private:
  Ref<SceneObject> _popFeedbackObj;
};

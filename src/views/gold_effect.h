#pragma once

#include <functional>
#include <memory>
#include <vector>

#include "framework/engine_names.h"

namespace engine {
class Text;
}

// Single icons that fly across a container of the interface. Points are in the container's own units. The
// flights run on the framework's routine host, so the caller need not keep the effect.
class GoldEffect {
 public:
  using Action = std::function<void()>;
  using Handle = std::shared_ptr<GoldEffect>;

  // Short forms: `multiTimes` icons appear around the origin and fly to `obj` or the container. The action
  // never runs.
  static Handle Create(SceneObject* container, Action action, float multiTimes = 1);
  static Handle CreateToObject(SceneObject* container, Vec3 origin, SceneObject* obj, Action action,
                               float multiTimes = 1);

  // Long forms: ten times as many icons spread out and fly to an element. Then the action runs.
  static Handle Create(SceneObject* container, Vec3 origin, SceneObject* destination, Action action,
                       float multiTimes = 1);
  static Handle CreateDiamonds(SceneObject* container, Vec3 origin, SceneObject* destination, Action action,
                               float multiTimes = 1);

  // For the long forms: the text counts up as the icons land.
  void setTxtGoldCom(engine::Text* text, float startGold, float endGold);
  void setTxtGoldCom1(engine::Text* text, float startGold, float endGold) {
    setTxtGoldCom(text, startGold, endGold);
  }

  static void Clear();  // destroys every icon that is still flying

 private:
  static Handle Make(SceneObject* container, Vec3 origin, Action action, float multiTimes);
  static Handle MakeLong(const char* iconPath, SceneObject* container, Vec3 origin, SceneObject* destination,
                         Action action, float multiTimes);
  static Routine ScatterIcons(Handle effect);
  static Routine SpreadIcons(Handle effect, const char* iconPath);
  static Routine FlyNextFrame(Handle effect, Ref<SceneObject> icon);
  static Routine Spread(Handle effect, Ref<SceneObject> icon);
  static Routine Fly(Handle effect, Ref<SceneObject> icon);
  static Routine CountUp(Handle effect);
  SceneObject* AddIcon(const char* iconPath, Vec3 position);
  int FlyingCount();
  Vec3 CanvasPointOf(const SceneObject* object) const;

  Ref<SceneObject> _containerTs;
  Vec3 _originPos{};
  Vec3 _destinationPos{};
  Action _action;
  Ref<engine::Text> _txtGold;
  float _startGold = 0;
  float _endGold = 0;
  float _multiTimes = 1;
  bool _hasReach = false;
  Ref<SceneObject> _obj;
  std::vector<Ref<SceneObject>> objList;
  bool isLongForm_ = false;
};

#pragma once

#include <any>
#include <functional>
#include <memory>
#include <string>

#include "framework/engine_names.h"

namespace Tessel {

// Controls a view from outside; opened by `UI::addView<Mediator>(data)`. Only one of each class is open at a
// time, and it lives until it is disposed.
class UIMediatorBase : public std::enable_shared_from_this<UIMediatorBase> {
 public:
  explicit UIMediatorBase(std::string viewName) : _viewName(std::move(viewName)) {}
  virtual ~UIMediatorBase() = default;

  void init(std::any viewData);
  void dispose();  // may destroy this mediator

  template <class T>
  const T* getData() const {
    return std::any_cast<T>(&_viewData);
  }

  virtual void loadRes(std::function<void()> afterLoadFunc) { afterLoadFunc(); }
  virtual void beginLogic() = 0;

  Ref<SceneObject> viewObj;

 private:
  std::string _viewName;
  std::any _viewData;
};

class UIViewBase {};

}  // namespace Tessel

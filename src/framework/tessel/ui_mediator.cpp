/*
 * Keeps one mediator per concrete class in a map, and creates its view once its resources are
 * loaded.
 */
#include "framework/tessel/ui_mediator.h"

#include <map>
#include <typeindex>

#include "framework/tessel/res.h"
#include "framework/tessel/ui.h"

namespace Tessel {
namespace {
PerRun<std::map<std::type_index, std::shared_ptr<UIMediatorBase>>> dic;  // the open mediators
}

void UIMediatorBase::init(std::any viewData) {
  _viewData = std::move(viewData);
  // If the class is already open, the new mediator goes no further and the open one keeps its
  // data.
  if (!dic->try_emplace(typeid(*this), shared_from_this()).second) return;
  loadRes([weak = weak_from_this()] {
    const std::shared_ptr<UIMediatorBase> self = weak.lock();
    if (!self) return;
    self->viewObj = Res::createObj(self->_viewName, UI::container());
    self->beginLogic();
  });
}

void UIMediatorBase::dispose() {
  Destroy(viewObj);
  dic->erase(typeid(*this));
}

}  // namespace Tessel

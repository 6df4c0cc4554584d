#pragma once

#include <vector>

#include "engine/interface/pointer.h"
#include "framework/delegate.h"
#include "framework/engine_names.h"

namespace engine {
class Button;
class ScrollView;
class Text;
}  // namespace engine

using MyIntEvent = DelegateChain<int>;

// Makes the horizontal scroll view on this object snap to pages. Each child of the content is a page.
class PageView : public Component, public engine::PointerHandler {
 public:
  static inline Ref<PageView> pageViewIn;  // the one that woke last

  float speed = 2;
  Ref<engine::Text> curPage;  // may be null
  MyIntEvent FanYe;           // call it with a page to go there
  Ref<SceneObject> PageList;  // the parent of the pages
  Ref<engine::Button> LeftButton, RightButton;
  std::vector<Ref<SceneObject>> PagePoints;  // only the current page's point is visible

  int CurrentPage() const { return curIndex; }
  void pageTo(int index);  // ignores pages that don't exist
  void OnLeftButton() { pageTo(curIndex - 1); }
  void OnRightButton();
  void RefreshPagePoints();

  bool Handles(engine::PointerEventKind kind) const override;
  void OnPointer(const engine::PointerEvent& event) override;

  static void Describe(Type<PageView>& type);
  void OnWake() override;
  void OnStart() override;
  void OnFrame() override;

 private:
  void ShowPageNumber();

  Ref<engine::ScrollView> rect;
  float targethorizontal = 0;
  std::vector<float> posList;  // the scroll position of each page, 0 to 1
  bool isDrag = true;          // starts true, so that nothing moves until a page is chosen
  float startTime = 0;         // seconds since the view began to snap
  int curIndex = 0;
};

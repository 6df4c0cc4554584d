/*
 * Makes a scroll view glide to whole pages. The buttons, the FanYe event and the end of a drag all
 * lead to pageTo, which stores a target position; OnFrame then moves the view towards it a little
 * each frame. OnStart has to fill posList first, because pageTo rejects every index while the list
 * is empty.
 */
#include "views/page_view.h"

#include "engine/assets/describe.h"
#include "engine/interface/button.h"
#include "engine/interface/scroll_view.h"
#include "engine/interface/text.h"

using engine::PointerEventKind;

void PageView::Describe(Type<PageView>& type) {
  type.Fields<&PageView::speed, &PageView::curPage, &PageView::PageList, &PageView::LeftButton,
              &PageView::RightButton, &PageView::PagePoints>();
}
DESCRIBED(PageView);

void PageView::OnWake() {
  pageViewIn = this;
  if (LeftButton) LeftButton->AddListener([this] { OnLeftButton(); });
  if (RightButton) RightButton->AddListener([this] { OnRightButton(); });
}

void PageView::OnStart() {
  rect = Get<engine::ScrollView>();
  engine::Rectangle* content =
      rect->content ? rect->content.Get() : Object()->NeedChild(0)->Need<engine::Rectangle>();
  const float pageWidth = Need<engine::Rectangle>()->Size().x;
  // Scroll positions are fractions of the hidden width, not of the whole content. Three pages of
  // 100 in a content of 300 leave a range of 200, so they lie at 0, 0.5 and 1. If nothing is
  // hidden, each page gets 0, which avoids a division by zero.
  const float range = content->Size().x - pageWidth;
  for (int page = 0; page < content->Object()->ChildCount(); page++) {
    posList.push_back(range > 0 ? pageWidth * page / range : 0);
  }
  ShowPageNumber();
  FanYe += {this, &PageView::pageTo};
  RefreshPagePoints();
}

void PageView::OnFrame() {
  if (isDrag) return;
  startTime += Time::FrameSeconds();
  const Vec2 position = rect->NormalizedPosition();
  // The blend starts from the present position, not from where the glide began, so the view covers
  // most of the way early. At speed 2 the factor reaches 1 after half a second.
  const float x = Lerp(position.x, targethorizontal, startTime * speed);
  if (x != position.x) rect->SetNormalizedPosition({x, position.y});
}

bool PageView::Handles(PointerEventKind kind) const {
  return kind == PointerEventKind::BeginDrag || kind == PointerEventKind::EndDrag;
}

void PageView::OnPointer(const engine::PointerEvent& event) {
  if (event.kind == PointerEventKind::BeginDrag) {
    Log("----开始拖动");
    isDrag = true;
    return;
  }
  Log("拖动结束");
  const float x = rect->NormalizedPosition().x;
  // On a tie the earlier page wins: 0.25 between pages at 0 and 0.5 goes back to 0.
  const auto nearest = std::ranges::min_element(posList, {}, [x](float page) { return std::abs(page - x); });
  pageTo(static_cast<int>(nearest - posList.begin()));
}

void PageView::pageTo(int index) {
  // OnLeftButton relies on this check, as it passes -1 on the first page.
  if (index < 0 || index >= std::ssize(posList)) return;
  curIndex = index;
  targethorizontal = posList[index];
  isDrag = false;
  startTime = 0;
  rect->StopMovement();
  ShowPageNumber();
  RefreshPagePoints();
}

void PageView::OnRightButton() {
  if (curIndex < PageList->ChildCount() - 1) pageTo(curIndex + 1);
}

void PageView::ShowPageNumber() {
  if (curPage) curPage->SetText(Concat("当前页码：", curIndex));
}

void PageView::RefreshPagePoints() {
  // Runs over the points, not the pages, so points beyond the last page are simply hidden.
  for (int page = 0; page < std::ssize(PagePoints); page++) PagePoints[page]->SetActive(page == curIndex);
}

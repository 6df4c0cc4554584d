/*
 * Shows a text by playing an animation on the content object, and hides that object when the
 * content runs its list of handlers.
 */
#include "sdk/web/toast.h"

#include "engine/animation/animator.h"
#include "engine/assets/describe.h"
#include "engine/interface/text.h"

void Toast::Show(std::string_view msg) {
  // Ends a toast that is still on show before the next one starts.
  Hide();
  content->Object()->SetActive(true);
  content->Need<engine::Animator>()->Play("Toast");
  toastMsg->SetText(msg);
}

void Toast::OnWake() {
  hideToken_ = content->_Hide.Add([this] { Hide(); });
  Hide();
}

void Toast::OnDestroy() {
  if (content) content->_Hide.Remove(hideToken_);
}

void Toast::Describe(Type<Toast>& type) { type.Fields<&Toast::content, &Toast::toastMsg>(); }
DESCRIBED(Toast);

void ToastContent::Describe(Type<ToastContent>& type) { type.Calls<&ToastContent::Hide>(); }
DESCRIBED(ToastContent);

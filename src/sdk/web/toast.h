#pragma once

#include <string_view>

#include "framework/engine_names.h"
#include "sdk/handler_list.h"

namespace engine {
class Text;
}

// The visible part of a toast. The state "Toast" of its animator ends with the event "Hide".
class ToastContent : public Component {
 public:
  void Hide() { _Hide.Run(); }

  Cloudmere::HandlerList<> _Hide;

  static void Describe(Type<ToastContent>& type);
};

// A short message of the feedback form.
class Toast : public Component {
 public:
  void Show(std::string_view msg);
  void Hide() { content->Object()->SetActive(false); }

  Ref<ToastContent> content;
  Ref<engine::Text> toastMsg;

  static void Describe(Type<Toast>& type);

 private:
  void OnWake() override;
  void OnDestroy() override;

  int hideToken_ = 0;
};

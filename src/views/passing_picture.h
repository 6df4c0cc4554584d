#pragma once

#include <string>

#include "framework/engine_names.h"

// On an image that shows one large picture after the other. Each is given back when the next one comes or the
// image goes: together they would fill the graphics chip.
class PassingPicture : public Component {
 public:
  void Show(const std::string& path);  // the image is hidden until it has loaded

  void OnDestroy() override;

 private:
  std::string path_;
};

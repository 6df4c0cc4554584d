#pragma once

#include <string>

#include "framework/engine_names.h"

// For an image that shows large pictures one after another. Each is released when the next one appears or the
// image is destroyed: together they would fill the graphics memory.
class PassingPicture : public Component {
 public:
  void Show(const std::string& path);  // the image is hidden until it has loaded

  void OnDestroy() override;

 private:
  std::string path_;
};

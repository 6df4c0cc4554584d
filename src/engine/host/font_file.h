#pragma once

namespace engine {

// The system's font with Chinese characters, from the package fonts-wqy-microhei.
inline constexpr const char* kFontFile = "/usr/share/fonts/truetype/wqy/wqy-microhei.ttc";

}  // namespace engine

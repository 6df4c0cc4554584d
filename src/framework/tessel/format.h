// Short texts for large counts, and clock texts.
#pragma once

#include <cstdint>
#include <string>

namespace Tessel {

class Format {
 public:
  // "999", "1.2k", "12.5m" ... "18.4ab"; 1999 is "1.9k".
  static std::string numToKMB(uint64_t num);
  static std::string numToKMB(int num);

  static std::string ConvertFloatToTimeString_MS(float sec);   // "75:03"
  static std::string ConvertFloatToTimeString_HMS(float sec);  // "01:15:03"
};

class CommonTools {
 public:
  static std::string ConvertTime(int time);  // seconds as "mm:ss"
};

}  // namespace Tessel

using Tessel::CommonTools;
using Tessel::Format;

#pragma once

#include <optional>
#include <string>

#include "engine/assets/describe.h"
#include "framework/engine_names.h"

namespace Cloudmere {

// The reply format of the storage service and the game service.
struct ApiResponse {
  int errCode = 0;  // 0 is success
  std::optional<std::string> errMsg;

  static void Describe(Type<ApiResponse>& type) {
    type.Fields<&ApiResponse::errCode, &ApiResponse::errMsg>();
  }
};

template <class T>
struct LoadResponse : ApiResponse {
  std::optional<T> data;

  static void Describe(Type<LoadResponse>& type) {
    type.template Extends<ApiResponse>();
    type.template Fields<&LoadResponse::data>();
  }
};

}  // namespace Cloudmere

#pragma once

#include <exception>
#include <string>
#include <string_view>

namespace Cloudmere {

// What the log may show of an address, a request or a reply, be it sound JSON or not: no token and no session
// key, and only the end of an open id or a contact number.
std::string Masked(std::string_view text);
std::string Masked(const std::exception& jsonFailure);  // without the piece of the text that it quotes

void MaskFromNowOn(std::string secret);  // wherever it stands, since a server may quote it

}  // namespace Cloudmere

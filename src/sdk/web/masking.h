#pragma once

#include <exception>
#include <string>
#include <string_view>

namespace Cloudmere {

// What the log may show of a line, whatever addresses, requests and replies stand in it, sound JSON or not:
// no token and no session key, only the end of an open id or a contact number, and no endless text.
std::string Masked(std::string_view line);

// Wherever they stand, since a server may quote them.
void MaskFromNowOn(const std::string& id);   // but for its end
void HideFromNowOn(const std::string& key);  // all of it

std::string WithoutQuote(const std::exception& jsonFailure);  // a piece of the text could be any secret

}  // namespace Cloudmere

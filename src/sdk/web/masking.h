#pragma once

#include <exception>
#include <string>
#include <string_view>

namespace Cloudmere {

// The line as the log may show it, whatever addresses, requests or replies it contains, valid JSON or not:
// without tokens and session keys, with only the end of open ids and contact numbers, and cut if it is very
// long.
std::string Masked(std::string_view line);

// Masked everywhere from now on, since a server may quote them.
void MaskFromNowOn(const std::string& id);   // except for its end
void HideFromNowOn(const std::string& key);  // completely

std::string WithoutQuote(const std::exception& jsonFailure);  // the quoted text could contain a secret

}  // namespace Cloudmere

#pragma once

#include <exception>
#include <string>
#include <string_view>

namespace Cloudmere {

// Makes a line safe to log: hides tokens and session keys, shows only the end of open ids and contact
// numbers, and cuts off very long lines. JSON in the line needn't be valid.
std::string Masked(std::string_view line);

// From now on, Masked finds these secrets anywhere in a line, because a server may quote them.
void MaskFromNowOn(const std::string& id);   // still shows its end
void HideFromNowOn(const std::string& key);  // hides it completely

std::string WithoutQuote(const std::exception& jsonFailure);  // the quoted text could contain a secret

}  // namespace Cloudmere

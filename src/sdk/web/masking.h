#pragma once

#include <exception>
#include <string>
#include <string_view>

namespace Cloudmere {

// Makes a line safe to log: hides tokens and session keys, shows only the end of open ids and contact
// numbers, and cuts off very long lines. JSON in the line needn't be valid.
std::string Masked(std::string_view line);

// From now on, Masked finds these secrets anywhere in a line, because a server may quote them.
void MaskFromNowOn(const std::string& id);   // only its last characters are shown
void HideFromNowOn(const std::string& key);  // nothing of it is shown

// The error's message without the text that it quotes, which could contain a secret.
std::string WithoutQuote(const std::exception& jsonFailure);

}  // namespace Cloudmere

#pragma once

#include "base/Format.h"

#include <string>
#include <vector>

namespace Zelk {

// The texts in the player's language.
class ILocalizationManager {
public:
    virtual ~ILocalizationManager() = default;
    // The id itself where there is no such text, which is logged unless noError.
    virtual std::string getLocalizedText(const std::string& textId, bool noError = false) = 0;
    // Puts the arguments where the text has {0}, {1} …
    virtual std::string getLocalizedTextWithArgs(const std::string& textId,
                                                 const std::vector<base::FormatArgument>& args) = 0;
};

}  // namespace Zelk

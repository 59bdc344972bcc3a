#pragma once

#include "base/Format.h"
#include "core/device/PlatformUtil.h"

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
    virtual bool ContainsLocalizableText(const std::string& textId) { return getLocalizedText(textId, true) != textId; }

    // The player's choice. Whoever sets it restarts the game, which loads that language's texts.
    virtual SystemLanguage getCurrentLanguage() const { return SystemLanguage::English; }
    virtual void setCurrentLanguage(SystemLanguage) {}
    // "Images/banner.png" becomes "banner_FR.png" on a French device, whatever the player has chosen.
    virtual std::string GetLocalizedFilename(const std::string& fileName) const { return fileName; }
};

}  // namespace Zelk

#pragma once

#include "base/OrderedMap.h"
#include "core/device/PlatformUtil.h"
#include "core/device/Preferences.h"

namespace Zelk {

// Which language the game speaks: the player's choice, or else the device's.
class LanguageHelper {
public:
    // The languages to choose from and their codes, in the order in which they are offered.
    static const base::OrderedMap<SystemLanguage, std::string>& GetAGLanguages();

    // The code for the servers; empty for a language without one, and for Polish.
    static std::string GetISOCodeFromSystemLanguage(SystemLanguage language);
    static std::string GetISOCodeFromSystemLanguage(const Preferences& preferences);
    // The code of the language that is shown: English where there is no other.
    static std::string GetISOCodeFromSystemLanguageEx(const Preferences& preferences);

    static std::string GetTextConfigName(const std::string& languageIsoCode) {
        return "FBTextConfig-" + languageIsoCode;
    }
    static std::string GetSystemLanguageTextConfigName(const Preferences& preferences) {
        return GetTextConfigName(GetISOCodeFromSystemLanguageEx(preferences));
    }

    static constexpr const char* CurrentLanguageKey = "CurrentLanguage";
};

}  // namespace Zelk

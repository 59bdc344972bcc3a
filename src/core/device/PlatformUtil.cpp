/*
 * Keeps one set of facts for the whole process. The first use fills it from the environment and
 * uname; after that every reader gets the same object, so what SetFacts puts there holds from then
 * on.
 */
#include "core/device/PlatformUtil.h"

#include <sys/utsname.h>

#include <algorithm>
#include <cstdlib>

namespace Zelk {

namespace {

SystemLanguage LanguageOf(const std::string& locale) {
    // The first prefix that fits wins, so zh_TW must stand before zh: "zh_TW.UTF-8" is
    // ChineseTraditional, "zh_CN.UTF-8" ChineseSimplified. A locale such as "C" fits none and is
    // Unknown.
    static const std::pair<const char*, SystemLanguage> languages[] = {
        {"en", SystemLanguage::English},
        {"fr", SystemLanguage::French},
        {"es", SystemLanguage::Spanish},
        {"de", SystemLanguage::German},
        {"pt", SystemLanguage::Portuguese},
        {"zh_TW", SystemLanguage::ChineseTraditional},
        {"zh", SystemLanguage::ChineseSimplified},
        {"it", SystemLanguage::Italian},
        {"ru", SystemLanguage::Russian},
        {"uk", SystemLanguage::Ukrainian},
        {"ja", SystemLanguage::Japanese},
        {"ko", SystemLanguage::Korean},
        {"pl", SystemLanguage::Polish},
    };
    for (auto& [prefix, language] : languages) {
        if (locale.starts_with(prefix)) return language;
    }
    return SystemLanguage::Unknown;
}

// "fr_CA.UTF-8"
std::string Locale() {
    // In the order of precedence that POSIX gives them. One that is set but empty counts as not
    // set.
    for (const char* name : {"LC_ALL", "LC_MESSAGES", "LANG"}) {
        const char* value = std::getenv(name);
        if (value && *value) return value;
    }
    return "en_US";
}

PlatformFacts ReadDesktop() {
    PlatformFacts facts;
    std::string locale = Locale();
    facts.language = LanguageOf(locale);
    // "fr_CA.UTF-8" gives "CA". "fr" or "C" has no country, and the code stays empty.
    if (locale.size() >= 5 && locale[2] == '_') facts.countryCode = locale.substr(3, 2);
    facts.deviceModel = "Desktop";
    if (utsname system; uname(&system) == 0) facts.operatingSystem = std::string(system.sysname) + " " + system.release;
    facts.appIdentifier = "mossgate";
    facts.appVersion = "1.0.0";
    facts.buildCode = 1;
    return facts;
}

}  // namespace

std::string PlatformFacts::PlatformVersion() const {
    constexpr std::string_view lead = "Android OS ";
    const size_t found = operatingSystem.find(lead);
    if (found == std::string::npos) return operatingSystem;
    // "Android OS 13 / API-33" leaves "13 / API-33" here, which is cut at the first character that
    // is neither digit nor full stop: "13".
    const std::string rest = operatingSystem.substr(found + lead.size());
    return rest.substr(0, rest.find_first_not_of("0123456789."));
}

bool PlatformFacts::IsPackageInstalled(std::string_view packageName) const {
    // Otherwise an empty name would match an appIdentifier that is not set.
    if (packageName.empty()) return false;
    return packageName == appIdentifier || std::ranges::find(installedPackages, packageName) != installedPackages.end();
}

PlatformFacts& PlatformUtil::Current() {
    static PlatformFacts facts = ReadDesktop();
    return facts;
}

}  // namespace Zelk

/*
 * Turns the stored language choice, or the device's language where none is stored, into a short
 * code. One table holds the codes on offer. The server code is looked up in it, with exceptions
 * for Polish and Chinese, and the Ex variant goes back to the table when that code is empty.
 */
#include "core/text/LanguageHelper.h"

namespace Zelk {

const base::OrderedMap<SystemLanguage, std::string>& LanguageHelper::GetAGLanguages() {
    using enum SystemLanguage;
    static const base::OrderedMap<SystemLanguage, std::string> languages{
        {English, "EN"},  {French, "FR"},     {Spanish, "ES"},
        {German, "DE"},   {Portuguese, "PT"}, {ChineseSimplified, "ZHS"},
        {Italian, "IT"},  {Russian, "RU"},    {Ukrainian, "UA"},
        {Japanese, "JA"}, {Korean, "KO"},     {Polish, "PL"}};
    return languages;
}

std::string LanguageHelper::GetISOCodeFromSystemLanguage(SystemLanguage language) {
    using enum SystemLanguage;
    if (language == Polish) return "";
    // The table has only ChineseSimplified, so without this line the other two would get an empty
    // code.
    if (language == Chinese || language == ChineseTraditional) return "ZHS";
    auto* code = GetAGLanguages().Find(language);
    return code ? *code : "";
}

std::string LanguageHelper::GetISOCodeFromSystemLanguage(const Preferences& preferences) {
    auto chosen = SystemLanguage(preferences.GetInt(CurrentLanguageKey, int(SystemLanguage::Unknown)));
    return GetISOCodeFromSystemLanguage(chosen == SystemLanguage::Unknown ? PlatformUtil::Facts().language : chosen);
}

std::string LanguageHelper::GetISOCodeFromSystemLanguageEx(const Preferences& preferences) {
    std::string code = GetISOCodeFromSystemLanguage(preferences);
    if (!code.empty()) return code;
    auto chosen = SystemLanguage(preferences.GetInt(CurrentLanguageKey));
    // A stored choice of Polish ends here: its server code is empty, yet the table gives "PL".
    auto* offered = GetAGLanguages().Find(chosen == SystemLanguage{} ? PlatformUtil::Facts().language : chosen);
    return offered ? *offered : "EN";
}

}  // namespace Zelk

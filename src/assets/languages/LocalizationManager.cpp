/*
 * Looks up the game's sentences by id in the text table of the language stored in the preferences,
 * and fills numbered places in them. The language is kept nowhere else: the setter writes it
 * there, and Find reads it anew at each lookup to choose the table. Both text methods start from
 * Find and fall back to the id itself, so a missing text shows as its id. InitializeByContext must
 * have run before, since the lookups need the config and the preferences.
 */
#include "assets/languages/LocalizationManager.h"

#include "config/tables/System.h"
#include "core/context/Services.h"
#include "core/text/LanguageHelper.h"
#include "core/text/TextUtility.h"

#include <list>

namespace Zelk {

SERVICE(LocalizationManager, ILocalizationManager);

// One more than the highest number in braces.
static size_t ArgumentsWanted(const std::string& text) {
    // "{0} of {2}" gives 3, and a text without numbered braces gives 0. The search goes on two
    // characters after a brace, so the second one of "{{" is not taken for the start of a place.
    size_t wanted = 0;
    for (size_t at = text.find('{'); at != text.npos; at = text.find('{', at + 2)) {
        if (std::isdigit(static_cast<unsigned char>(text[at + 1])))
            wanted = std::max(wanted, size_t(std::atoi(&text[at + 1])) + 1);
    }
    return wanted;
}

// Numbers in a sentence look like those that stand alone. `words` keeps them.
static std::vector<base::FormatArgument> WithGroupedDigits(std::vector<base::FormatArgument> args,
                                                           std::list<std::string>& words) {
    // 999 stays a number, while 1000 and -1000 become words. A list leaves its strings where they
    // are as it grows, so arguments that were replaced earlier stay valid.
    for (auto& argument : args) {
        const auto* number = std::get_if<int64_t>(&argument);
        if (number && std::abs(*number) >= 1000) argument = words.emplace_back(ToCurrency(*number));
    }
    return args;
}

void LocalizationManager::InitializeByContext(IContext& context) {
    _config = context.Resolve<IConfig>();
    _preferences = context.Resolve<Preferences>();
    // Only a device without a stored choice takes over the platform's language; a later change of
    // that one alters nothing here.
    if (!_preferences->HasKey(LanguageHelper::CurrentLanguageKey)) setCurrentLanguage(PlatformUtil::Facts().language);
}

SystemLanguage LocalizationManager::getCurrentLanguage() const {
    return SystemLanguage(_preferences->GetInt(LanguageHelper::CurrentLanguageKey, int(SystemLanguage::English)));
}

void LocalizationManager::setCurrentLanguage(SystemLanguage language) {
    _preferences->SetInt(LanguageHelper::CurrentLanguageKey, int(language));
}

std::string LocalizationManager::GetLocalizedFilename(const std::string& fileName) const {
    // The platform's language decides here, not the stored choice. With the code "DE", "title.png"
    // becomes "title_DE.png".
    const std::string code = LanguageHelper::GetISOCodeFromSystemLanguage(PlatformUtil::Facts().language);
    if (code.empty() || code == "EN") return fileName;
    const std::filesystem::path file = fileName;
    return file.stem().string() + "_" + code + file.extension().string();
}

const std::string* LocalizationManager::Find(const std::string& textId, bool noError) const {
    // An empty id counts as no text and is not logged, whatever `noError` says.
    if (textId.empty()) return nullptr;
    auto texts = _config->GetTable<TextConfig>(LanguageHelper::GetSystemLanguageTextConfigName(*_preferences));
    if (!texts.empty()) _texts = texts;  // between the choice of a language and the restart the old one serves
    auto row = _texts.Get(textId);
    if (row) return &row->Text;  // the table holds it
    if (!noError) base::LogError("LocalizationManager: TextId \"{}\" not found. Configuration missing.", textId);
    return nullptr;
}

std::string LocalizationManager::getLocalizedText(const std::string& textId, bool noError) {
    const std::string* text = Find(textId, noError);
    // An id of nothing but blanks comes back as it is, even if the table has a row for it.
    return text && textId.find_first_not_of(" \t\n") != textId.npos ? *text : textId;
}

std::string LocalizationManager::getLocalizedTextWithArgs(const std::string& textId,
                                                          const std::vector<base::FormatArgument>& args) {
    const std::string* text = Find(textId, false);
    if (!text) return textId;
    std::list<std::string> words;
    // A text that wants more than it gets is returned with its braces: "{0} of {1}" wants 2, so
    // one argument is too few. Surplus arguments do no harm. `words` has to live until FormatText
    // is through.
    if (ArgumentsWanted(*text) <= args.size()) return base::FormatText(*text, WithGroupedDigits(args, words));
    base::LogError("LocalizationManager: Format exception for '{}': an argument is missing", textId);
    return *text;
}

}  // namespace Zelk

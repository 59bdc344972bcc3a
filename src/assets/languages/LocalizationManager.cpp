#include "assets/languages/LocalizationManager.h"

#include "config/tables/System.h"
#include "core/context/Services.h"
#include "core/text/LanguageHelper.h"

namespace Zelk {

SERVICE(LocalizationManager, ILocalizationManager);

void LocalizationManager::InitializeByContext(IContext& context) {
    _config = context.Resolve<IConfig>();
    _preferences = context.Resolve<Preferences>();
}

const std::string* LocalizationManager::Find(const std::string& textId, bool noError) const {
    if (textId.empty()) return nullptr;
    auto texts = _config->GetTable<TextConfig>(LanguageHelper::GetSystemLanguageTextConfigName(*_preferences));
    auto row = texts.Get(textId);
    if (row) return &row->Text;  // the table holds it
    if (!noError) base::LogError("LocalizationManager: TextId \"{}\" not found. Configuration missing.", textId);
    return nullptr;
}

std::string LocalizationManager::getLocalizedText(const std::string& textId, bool noError) {
    const std::string* text = Find(textId, noError);
    return text ? *text : textId;
}

std::string LocalizationManager::getLocalizedTextWithArgs(const std::string& textId,
                                                          const std::vector<base::FormatArgument>& args) {
    const std::string* text = Find(textId, false);
    return text ? base::FormatText(*text, args) : textId;
}

}  // namespace Zelk

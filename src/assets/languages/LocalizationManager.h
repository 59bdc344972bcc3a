/*
 * Declares the service behind ILocalizationManager, whose text lookups all go through the private
 * Find and so share one table.
 */
#pragma once

#include "config/IConfig.h"
#include "config/tables/System.h"
#include "core/context/IContext.h"
#include "core/device/Preferences.h"
#include "core/text/ILocalizationManager.h"

namespace Zelk {

class LocalizationManager : public base::Service, public ILocalizationManager, public IContextInitializable {
public:
    void InitializeByContext(IContext& context) override;

    std::string getLocalizedText(const std::string& textId, bool noError = false) override;
    std::string getLocalizedTextWithArgs(const std::string& textId,
                                         const std::vector<base::FormatArgument>& args) override;
    bool ContainsLocalizableText(const std::string& textId) override { return Find(textId, true); }

    SystemLanguage getCurrentLanguage() const override;
    void setCurrentLanguage(SystemLanguage language) override;
    std::string GetLocalizedFilename(const std::string& fileName) const override;

private:
    // Null for an empty or unknown id. The result points into `_texts`, so use it before the next
    // call, which may replace that table.
    const std::string* Find(const std::string& textId, bool noError) const;

    base::Ref<IConfig> _config;
    base::Ref<Preferences> _preferences;
    // The last table that was not empty; mutable because the const Find renews it.
    mutable ConfigDict<TextConfig> _texts;
};

}  // namespace Zelk

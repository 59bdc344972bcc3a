#include "core/context/GameHooks.h"
#include "core/text/ILocalizationManager.h"
#include "core/text/LanguageHelper.h"
#include "engine/app/PlayScript.h"

// The step "language DE" for "mossgate --do". It shows after the next "restart" or "from".
namespace Zelk {

static void AddLanguageStep(IContext& context) {
    engine::PlayScript::Add("language", [localization = context.Resolve<ILocalizationManager>()](auto&, auto& code) {
        for (const auto& [language, itsCode] : LanguageHelper::GetAGLanguages()) {
            if (itsCode == code) return localization->setCurrentLanguage(language);
        }
        throw base::BadData("there is no such language");
    });
}
GAME_HOOK(PlayerReady, Features, AddLanguageStep);

}  // namespace Zelk

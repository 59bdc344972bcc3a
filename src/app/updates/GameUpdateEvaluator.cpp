/*
 * Compares the installed version with the table of updates at the start and asks the player to
 * update if it is behind. ValidateGameUpdate waits for the tables, lets Evaluate decide without
 * any UI, and then shows a message. An offered update holds the start until the player answers, a
 * forced one for good.
 */
#include "app/updates/GameUpdateEvaluator.h"

#include "backend/rpc/GameServerCalls.h"
#include "config/tables/System.h"
#include "core/context/GameHooks.h"
#include "core/device/AppVersion.h"
#include "core/device/IUrlOpener.h"
#include "core/device/PlatformUtil.h"
#include "ui/modals/GenericModalFactory.h"
#include "ui/screens/IScreensManager.h"

#include <cstring>

namespace Zelk {

namespace {

void UpdateApp(IUrlOpener& opener, const GameUpdateConfig& row) {
    if (!opener.OpenUrl(row.Updateurl)) base::LogError("no config was selected for update, bypassing..");
}

// Never ends while an update is forced, so the game stays on its loading screen.
base::Async<> ValidateGameUpdate(IncrementalContext& game) {
    // Judged any earlier, the version would be measured without the rows that the server sends.
    co_await game.Resolve<GameServerCalls>()->UntilTablesHaveCome();
    const PlatformFacts& facts = PlatformUtil::Facts();
    const auto due = GameUpdateEvaluator::Evaluate(game.Resolve<IConfig>()->Get<GameUpdateConfig>(), facts.platform,
                                                   facts.appVersion);
    if (due.update == GameUpdateEvaluator::Update::None) co_return;

    while (game.Resolve<IScreensManager>()->IsTransitionInProgress()) co_await base::NextFrame();
    // Shared with the button's handler, which may be called or kept after this step has gone; the
    // row and the opener are held by the handler for the same reason.
    const auto answered = std::make_shared<bool>(false);
    const auto onButton = [answered, row = due.newest, opener = game.Resolve<IUrlOpener>()](GenericModalButton button) {
        *answered = true;
        // Any button counts as an answer, but only Ok leads to the update.
        if (button == GenericModalButton::Ok) UpdateApp(*opener, *row);
    };
    const auto texts = game.Resolve<ILocalizationManager>();
    const auto modals = game.Resolve<GenericModalFactory>();
    const std::string title = texts->getLocalizedText("GENERIC_UPDATE_TITLE");
    const bool isForced = due.update == GameUpdateEvaluator::Update::Forced;
    // A text named in the table goes before the built-in one, which serves when the table leaves
    // the id empty.
    const auto message = [&](const std::string& textId, const char* usual) {
        return texts->getLocalizedText(textId.empty() ? usual : textId);
    };
    if (isForced) {
        modals->ShowWithOkButton(title, message(due.newest->ForceUpdateMessage, "UPDATE_FORCED_MESSAGE"), onButton,
                                 false);
    } else {
        modals->ShowWithOkCloseButton(title, message(due.newest->SimpleUpdateMessage, "UPDATE_SIMPLE_MESSAGE"),
                                      onButton);
    }
    while (isForced || !*answered) co_await base::NextFrame();
}

}  // namespace

START_STEP("GameUpdateValidatorCommand", ValidateGameUpdate);

// For a row with last version 1.5 and minimum 1.2, an installed 1.1 is forced, 1.3 is offered the
// update, and 1.5 gets None. Without a usable row for the platform the result is None and newest
// stays null.
GameUpdateEvaluator GameUpdateEvaluator::Evaluate(const ConfigDict<GameUpdateConfig>& rows, std::string_view platform,
                                                  std::string_view installedVersion) {
    GameUpdateEvaluator result;
    std::optional<AppVersion> newest, newestRequiring, required;
    for (const auto& [uid, row] : rows) {
        // A row belongs to the platform if its uid contains the platform's name, in upper or lower
        // case.
        if (!strcasestr(uid.c_str(), std::string(platform).c_str())) continue;
        // What is demanded must exist.
        const auto current = AppVersion::Parse(row->LastVersion.empty() ? row->MinRequiredVersion : row->LastVersion);
        if (!current) continue;
        // An empty optional is less than any version, so the first usable row is always taken.
        // Among equal versions the later row wins.
        if (current >= newest) {
            newest = current;
            result.newest = row;
        }
        const auto minimum =
            row->MinRequiredVersion.empty() ? std::nullopt : AppVersion::Parse(row->MinRequiredVersion);
        // The minimum comes from the newest row that has one, not from the highest minimum. With
        // 1.4 requiring 1.3 and 1.5 requiring 1.2, the result is 1.2; if 1.5 required nothing, it
        // would be 1.3.
        if (minimum && current >= newestRequiring) {
            newestRequiring = current;
            required = minimum;
        }
    }
    const auto installed = AppVersion::Parse(installedVersion);
    // An installed version that cannot be read would be less than everything and force an update,
    // hence the test. Forced is checked second so that it overrides Offered.
    if (installed && installed < newest) result.update = Update::Offered;
    if (installed && installed < required) result.update = Update::Forced;
    return result;
}

}  // namespace Zelk

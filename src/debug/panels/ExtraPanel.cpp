/*
 * Draws a panel of mixed debugging tools: a link to open, dialogs to copy, leagues, recording, an
 * event override and requests to the server. ShowExtraPanel adds the rows from top to bottom and
 * leaves two of them to helpers. Rows take their current values while the panel is drawn, and the
 * callbacks keep the context or the services they need and act on a press. The league row depends
 * on the event chosen in the row above it.
 */
#include "backend/rpc/GameServerCalls.h"
#include "config/tables/Dialogs.h"
#include "config/tables/Levels.h"
#include "core/device/Preferences.h"
#include "debug/panels/DebugPanelController.h"
#include "engine/app/Application.h"
#include "engine/app/Clipboard.h"
#include "events/core/GameEventManager.h"
#include "level/LevelsOrderingManager.h"
#include "level/debug/DebugMatch3Settings.h"
#include "player/IAccountManager.h"
#include "player/IPlayerManager.h"
#include "player/Player.h"
#include "services/sharing/IDeepLinkNotifier.h"
#include "store/baskets/IAPBasket.h"

#include <fmt/ranges.h>

#include <algorithm>

namespace Zelk {

namespace {

// What is said in the levels, for translators: a line for each phrase, in the order in which players hear them.
void CopyDialogs(IContext& context) {
    struct Line {
        float levelOrder;
        std::string levelUid, text;
    };
    const auto config = context.Resolve<IConfig>();
    const auto texts = context.Resolve<ILocalizationManager>();
    const auto levels = context.Resolve<LevelsOrderingManager>();
    std::vector<Line> lines;
    for (const auto& [uid, narrative] : config->Get<LevelNarrativeConfig>()) {
        const auto dialog = config->Get<NarrativeDialogConfig>(narrative->Dialog);
        if (!dialog) {
            // One missing dialog is logged and passed over, so that the rest can still be copied.
            base::LogError("Couldn't find dialog with uid: {}", narrative->Dialog);
            continue;
        }
        for (const auto& phrase : dialog->Dialog) {
            // The sort order and uid of the level travel beside the finished text, because the
            // lines are sorted only after all of them are gathered. The text itself holds the
            // dialog, the level, the text key and its translation, parted by semicolons.
            lines.push_back({levels->GetLevelSortOrder(narrative->LevelUid), narrative->LevelUid,
                             fmt::format("narrative;{};{};{};{}", dialog->Uid, narrative->LevelUid, phrase.Text,
                                         texts->getLocalizedText(phrase.Text))});
        }
    }
    // Phrases of one level compare equal, so it takes a stable sort to leave them as their dialog
    // has them. The uid keeps two levels with the same order from mixing their lines.
    std::ranges::stable_sort(lines, {}, [](const Line& line) { return std::tie(line.levelOrder, line.levelUid); });
    std::string all;
    for (const Line& line : lines) all += (all.empty() ? "" : "\n") + line.text;
    engine::Clipboard::SetText(all);
    base::LogInfo("Copied to clipboard");
}

void AddRecordingSwitch(DebugPanelController& panel) {
    IContext& context = panel.Services();
    // Label and action share this one reading: a button that says "Enable" writes true, even if
    // the setting has changed since the panel was drawn.
    const bool isRecording = DebugMatch3Settings::IsDebugRecording(context);
    panel.Row().Button(isRecording ? "Disable Match3 Video Recording" : "Enable Match3 Video Recording",
                       [&context, isRecording] { DebugMatch3Settings::SetDebugRecording(context, !isRecording); });
}

// Only noted on the device, for tools that look it up there: the game itself does not ask.
void AddEventOverride(DebugPanelController& panel) {
    const auto preferences = panel.Service<Preferences>();
    const auto events = panel.Service<GameEventManager>();
    const std::vector<std::string> words{"", "-none-", "koala", "league", "oscar", "lantern"};
    // The choice works with positions in the list, so "league" is 3, and the callback turns the
    // position back into the word.
    panel.Row("Event override")
        .Choice(words, int(std::ranges::find(words, events->GetOverrideGameEvent()) - words.begin()),
                [preferences, events, words](int word) {
                    events->SetOverrideGameEvent(words[size_t(word)]);
                    preferences->Save();
                });
}

void ShowExtraPanel(DebugPanelController& panel) {
    IContext& context = panel.Services();
    // The buttons get a copy of this handle and read it on the press, so what counts is the text
    // in the field at that moment.
    const TypedText link = panel.Row("Link").Field("vantormossgate://gift?uid=welcome");
    panel.Row()
        .Button("Open the link", [&context, link] { context.Resolve<IDeepLinkNotifier>()->NotifyUrl(*link); })
        .Button("Copy the dialogs", [&context] { CopyDialogs(context); });

    const auto players = panel.Service<IPlayerManager>();
    // A function and not a stored proxy, so that each use starts from the player's data as it is
    // then, also in a callback that runs much later.
    const auto leagues = [players] { return GameEventStateProxy(players->Player()->PlayerDO()); };
    std::vector<std::string> competitions, names;
    for (const auto& [uid, row] : panel.Service<IConfig>()->Get<GameEventConfig>()) competitions.push_back(uid);
    for (const League league : {League::Silver, League::Golden, League::Fire}) names.push_back(base::ToText(league));
    // A negative index means that no event is chosen. The league row is then left out, and the
    // list is not indexed.
    if (const int event = panel.Row("Event").Choice(competitions); event >= 0) {
        const std::string uid = competitions[size_t(event)];
        // The position in the row is cast to League and back, so the names must stand in the order
        // of the enum, with Silver as 0, Golden as 1 and Fire as 2.
        panel.Row("League in it")
            .Choice(names, int(leagues().GetCurrentLeague(uid)), [leagues, players, uid](int league) {
                leagues().SetCurrentLeague(uid, League(league));
                players->Save();
            });
    }

    AddRecordingSwitch(panel);
    AddEventOverride(panel);
    // The flag is a static in memory: the switch changes it for the running game and saves
    // nothing.
    panel.Row("Basket days of five minutes").Switch(IAPBasket::Debug, [](bool on) { IAPBasket::Debug = on; });
    panel.Row()
        .Button("Fetch the tables",
                [&context] {
                    // Both requests are sent in this order, and nothing here waits for the tables
                    // before the login goes out.
                    context.Resolve<GameServerCalls>()->SendLoadConfigsCommand();
                    context.Resolve<IAccountManager>()->SendLoginCommand(false);
                })
        .Button("Low memory", [] { engine::Application::LowMemory.Guarded(); });
}

}  // namespace

DEBUG_PANEL("extra", ShowExtraPanel);

}  // namespace Zelk

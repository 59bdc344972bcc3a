/*
 * Shows the butler's win streak in the start window of a level. The two level additions differ in
 * isRetry, so at most one of them puts up its view for a visit. Both go through ShowButlerView,
 * which asks whether the butler is available, makes the view from a template and fills it once;
 * the view doesn't follow later changes of the streak.
 */
#include "engine/scene/Template.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "level/hooks/LevelAdditions.h"
#include "store/butler/ButlerGiftManager.h"
#include "ui/screens/IScreensManager.h"
#include "ui/widgets/progress/ProgressBar.h"
#include "ui/widgets/texts/LocalizedText.h"

namespace Zelk {

// The streak in the start window: in place of the rewards, or below the window before a retry.
class ButlerGiftEventPanelView : public engine::Component {
public:
    DESCRIBED;

    void Setup(base::Ref<ButlerGiftManager> butler) {
        const int streak = butler->CurrentStreak(), longest = butler->MaxStreak();
        // Without a longest streak the bar stays empty instead of dividing by zero; 2 of 3 fill it
        // to two thirds.
        _progressBar->SetProgress(longest > 0 ? float(streak) / float(longest) : 0);
        _progressBarText->text = fmt::format("{} / {}", streak, longest);
        _infoButton->Clicked.Add(this, [butler] { butler->ShowInfoModal(ShowMode::Immediate); });
        // The streak title needs both the view's flag and a running streak; otherwise the main
        // title stands.
        const bool showsWins = _showWinStreak && streak > 0;
        _ruveduPerksTitle->SetTextId(showsWins ? "RUVEDUS_PERKS_WIN_STREAK" : "RUVEDUS_PERKS_MAIN_TITLE",
                                     {butler->ButlerWinStreak()});
        _globe->sprite = engine::Asset<engine::Sprite>(ButlerGlobeSprite(streak));
        // With a longest streak of 3 and the threshold at 2, the shine is off at 1, silver at 2
        // and gold at 3.
        _shine->Owner().SetActive(streak >= _streakToEnablePs);
        _shine->color = streak == longest ? _goldColor : _silverColor;
    }

private:
    base::Ref<ProgressBar> _progressBar;
    base::Ref<engine::Label> _progressBarText;
    base::Ref<engine::Button> _infoButton;
    base::Ref<LocalizedText> _ruveduPerksTitle;
    base::Ref<engine::Image> _globe, _shine;  // the sparkles hang below the shine
    engine::Color _goldColor, _silverColor;
    int _streakToEnablePs = 2;
    bool _showWinStreak = false;
};
DESCRIBE(ButlerGiftEventPanelView, BASE(engine::Component), FIELD(_progressBar), FIELD(_progressBarText),
         FIELD(_infoButton), FIELD(_ruveduPerksTitle), FIELD(_globe), FIELD(_shine), FIELD(_goldColor),
         FIELD(_silverColor), FIELD(_streakToEnablePs), FIELD(_showWinStreak));

static bool ShowButlerView(const LevelSlotVisit& visit, const char* viewName) {
    const auto butler = visit.services.Resolve<ButlerGiftManager>();
    const ScreenType screen = visit.services.Resolve<IScreensManager>()->TargetScreen();
    // Tested before the view is made, so a refusal adds nothing to the holder.
    if (!butler->IsUnlockedAndAvailable(visit.level, screen)) return false;
    auto& view = engine::Asset<engine::Template>(viewName)->Instantiate(&visit.holder);
    view.GetComponent<ButlerGiftEventPanelView>()->Setup(butler);
    return true;
}

static bool ShowButlerStreak(const LevelSlotVisit& visit) {
    return !visit.isRetry && ShowButlerView(visit, "butler/Streak");
}
LEVEL_ADDITION(StartRewards, 10, ShowButlerStreak);

static bool ShowButlerPanel(const LevelSlotVisit& visit) {
    return visit.isRetry && ShowButlerView(visit, "butler/RetryPanel");
}
LEVEL_ADDITION(StartPanel, 10, ShowButlerPanel);

}  // namespace Zelk

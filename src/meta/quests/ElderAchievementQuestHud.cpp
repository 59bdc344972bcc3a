/*
 * Puts a quest bar into the HUD frame and keeps it in step with the quest manager, which holds the
 * progress; the bar has no quest among its members. HudShownHandler is where each redraw begins:
 * it stops the countdown, asks QuestToShow afresh and hands the result to Refresh, and a
 * successful claim and a countdown that has run out both end by calling it again. Init has to come
 * before those handlers, since they go through _context and _quests, so the hook calls it as soon
 * as the view is made.
 */
#include "core/context/GameHooks.h"
#include "core/time/TimeText.h"
#include "engine/scene/Template.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "hud/badges/GameNotificationManager.h"
#include "hud/frame/GenericHudManager.h"
#include "hud/frame/SlidingPanel.h"
#include "meta/quests/QuestManager.h"
#include "player/IPlayerManager.h"
#include "ui/screens/IScreensManager.h"
#include "ui/widgets/progress/ProgressBar.h"
#include "ui/widgets/texts/GenericSpeechBubble.h"

namespace Zelk {

BADGE("QuestBar");

// The bar above the level button at home: the long quest for old hands, and before that the timed one. A tap tells
// what it is about, or claims it.
class ElderAchievementQuestHud : public engine::Component {
public:
    DESCRIBED;
    static constexpr const char *ElderAchievementQuest = "elder_achievement", *WinningRunQuest = "winning_run";

    void Init(IContext& context);

private:
    std::optional<Quest> QuestToShow() const;  // one that waits for its claim goes first
    void HudShownHandler(bool show);
    void Refresh(const Quest& quest);
    base::Async<> CountDown(Quest quest, std::string objectiveUid);
    void OnTap();

    base::Ref<SlidingPanel> _panel;
    base::Ref<ProgressBar> _progressBarComponent;
    base::Ref<engine::Button> _button;
    base::Ref<engine::SceneObject> _readyMark;
    base::Ref<engine::Image> _icon;
    base::Ref<engine::Label> _timeLeft;
    base::Ref<GenericSpeechBubble> _bubble;

    base::Ref<IContext> _context;
    base::Ref<QuestManager> _quests;
    base::Async<> _countdown;
};
DESCRIBE(ElderAchievementQuestHud, BASE(engine::Component), FIELD(_panel), FIELD(_progressBarComponent), FIELD(_button),
         FIELD(_readyMark), FIELD(_icon), FIELD(_timeLeft), FIELD(_bubble));

static void AddElderBar(IContext& context) {
    auto& view = context.Resolve<GenericHudManager>()->AddToFrame("quests/ElderBar");
    view.GetComponent<ElderAchievementQuestHud>()->Init(context);
}
GAME_HOOK(PlayerReady, Hud, AddElderBar);

void ElderAchievementQuestHud::Init(IContext& context) {
    _context = &context;
    _quests = context.Resolve<QuestManager>();
    context.Resolve<GenericHudManager>()->HudShown.Add(this, &ElderAchievementQuestHud::HudShownHandler);
    _button->Clicked.Add(this, &ElderAchievementQuestHud::OnTap);
    if (!_quests->HasQuest(ElderAchievementQuest))
        base::LogWarning("elder_achievement quest is missing in QuestConfig");
}

std::optional<Quest> ElderAchievementQuestHud::QuestToShow() const {
    if (_context->Resolve<IScreensManager>()->TargetScreen() != ScreenType::EpisodeScreen) return std::nullopt;
    const std::string location = _context->Resolve<IPlayerManager>()->CurrentLocationUid();
    // A running Special quest of the present location, one with Category WL, keeps the bar hidden.
    if (!_quests->GetQuestsInProgressByType(location, QuestType::Special).empty()) return std::nullopt;

    std::optional<Quest> first;
    // The order of this list is the preference. If the elder quest is InProgress and the winning
    // run is Done, the loop keeps the first in hand, then returns the second; with both InProgress
    // the elder one is shown.
    for (const char* uid : {ElderAchievementQuest, WinningRunQuest}) {
        const auto quest = _quests->HasQuest(uid) ? _quests->GetQuest(uid) : std::nullopt;
        // Without an objective InProgress or Done there is nothing to draw, which drops quests not
        // begun or already over. Refresh and OnTap rely on this when they dereference
        // GetActualObjective.
        if (!quest || !quest->GetActualObjective()) continue;
        if (quest->IsAnyObjectiveWaitingForClaiming()) return quest;
        if (!first) first = quest;
    }
    return first;
}

void ElderAchievementQuestHud::HudShownHandler(bool show) {
    // Stopped even when the HUD hides or the next quest has no time limit, since Refresh replaces
    // the countdown just for a timed objective and would leave an old one writing to the label.
    _countdown.Stop();
    const auto quest = show ? QuestToShow() : std::nullopt;
    _panel->SetShown(quest.has_value());
    if (quest) Refresh(*quest);
}

void ElderAchievementQuestHud::Refresh(const Quest& quest) {
    const Quest::Objective& objective = *quest.GetActualObjective();
    const bool isDone = quest.IsAnyObjectiveWaitingForClaiming(), isTimed = !isDone && objective.Duration > 0;
    // A run that has broken since does not take back what it had earned.
    const int goal = objective.ProgressiveObjective;
    _progressBarComponent->SetupProgressBar(isDone ? goal : quest.GetObjectiveProgressNumber(objective), goal);
    if (!objective.Thumbnail.empty()) _icon->sprite = engine::Asset<engine::Sprite>(objective.Thumbnail);
    _readyMark->SetActive(isDone);
    _context->Resolve<GameNotificationManager>()->Leaf("QuestBar").SetNotifier(isDone, isDone);
    _timeLeft->Owner().Parent()->SetActive(isTimed);
    if (isTimed) _countdown = Start(CountDown(quest, objective.Uid));
}

// Both arguments are copies because the coroutine outlives the call: Refresh works on a reference
// to a local of HudShownHandler, which is gone when the first second has passed.
base::Async<> ElderAchievementQuestHud::CountDown(Quest quest, std::string objectiveUid) {
    const auto texts = _context->Resolve<ILocalizationManager>();
    do {
        // The floor of 0 keeps a negative answer, such as the -1 for an objective the quest lacks,
        // off the label.
        _timeLeft->text = ToLocalizedTimeFormat(std::max(0, quest.GetObjectiveRemainingTime(objectiveUid)), *texts);
        co_await base::Seconds(1);
        // The quests themselves look at their times more seldom.
        if (quest.GetObjectiveRemainingTime(objectiveUid) <= 0) quest.ForceUpdate();
    } while (quest.GetObjectiveState(objectiveUid) == ObjectiveState::InProgress);
    _countdown = {};  // so that it does not stop itself
    HudShownHandler(true);
}

void ElderAchievementQuestHud::OnTap() {
    const auto quest = QuestToShow();
    if (!quest) return;
    const Quest::Objective& objective = *quest->GetActualObjective();
    // ClaimAndMoveOn refuses an objective that is not Done and changes nothing; the tap then shows
    // its description instead.
    if (!_quests->ClaimAndMoveOn(*quest, objective)) return _bubble->ShowSpeechBubble(objective.Desc, _button->Owner());
    if (quest->Config()->Category == "WC")
        _context->Resolve<GameNotificationManager>()->Leaf("OthersQuest").DecrementNotifier();
    HudShownHandler(true);
}

}  // namespace Zelk

#include "core/context/GameHooks.h"
#include "engine/scene/Template.h"
#include "engine/ui/Button.h"
#include "hud/badges/GameNotificationManager.h"
#include "hud/frame/GenericHudManager.h"
#include "hud/frame/SlidingPanel.h"
#include "meta/quests/QuestManager.h"
#include "player/IPlayerManager.h"
#include "ui/screens/IScreensManager.h"
#include "ui/widgets/progress/ProgressBar.h"
#include "ui/widgets/texts/GenericSpeechBubble.h"

namespace Zelk {

// The bar of the long quest for old hands, above the level button at home. A tap tells what it is about, or claims it.
class ElderAchievementQuestHud : public engine::Component {
public:
    DESCRIBED;
    static constexpr const char* ElderAchievementQuest = "elder_achievement";

    void Init(IContext& context);

private:
    bool ShouldBeShown() const;
    void HudShownHandler(bool show);
    void Refresh();
    void OnTap();

    base::Ref<SlidingPanel> _panel;
    base::Ref<ProgressBar> _progressBarComponent;
    base::Ref<engine::Button> _button;
    base::Ref<engine::SceneObject> _readyMark;
    base::Ref<GenericSpeechBubble> _bubble;

    base::Ref<IContext> _context;
    base::Ref<QuestManager> _quests;
};
DESCRIBE(ElderAchievementQuestHud, BASE(engine::Component), FIELD(_panel), FIELD(_progressBarComponent), FIELD(_button),
         FIELD(_readyMark), FIELD(_bubble));

static void AddElderBar(IContext& context) {
    auto& view = context.Resolve<GenericHudManager>()->AddToFrame("quests/ElderBar");
    view.GetComponent<ElderAchievementQuestHud>()->Init(context);
}
GAME_HOOK(PlayerReady, 61, AddElderBar);

void ElderAchievementQuestHud::Init(IContext& context) {
    _context = &context;
    _quests = context.Resolve<QuestManager>();
    context.Resolve<GenericHudManager>()->HudShown.Add(this, &ElderAchievementQuestHud::HudShownHandler);
    _button->Clicked.Add(this, &ElderAchievementQuestHud::OnTap);
    if (!_quests->HasQuest(ElderAchievementQuest))
        base::LogWarning("elder_achievement quest is missing in QuestConfig");
}

bool ElderAchievementQuestHud::ShouldBeShown() const {
    if (!_quests->HasQuest(ElderAchievementQuest)) return false;
    if (_context->Resolve<IScreensManager>()->GetCurrentScreenType() != ScreenType::EpisodeScreen) return false;
    const std::string location = _context->Resolve<IPlayerManager>()->CurrentLocationUid();
    return _quests->GetQuestsInProgressByType(location, QuestType::Special).empty() &&
           _quests->GetQuest(ElderAchievementQuest)->GetActualObjective();
}

void ElderAchievementQuestHud::HudShownHandler(bool show) {
    show = show && ShouldBeShown();
    _panel->SetShown(show);
    if (show) Refresh();
}

void ElderAchievementQuestHud::Refresh() {
    const Quest quest = *_quests->GetQuest(ElderAchievementQuest);
    const Quest::Objective& objective = *quest.GetActualObjective();
    _progressBarComponent->SetupProgressBar(quest.GetObjectiveProgressNumber(objective),
                                            objective.ProgressiveObjective);
    _readyMark->SetActive(quest.GetObjectiveState(objective.Uid) == ObjectiveState::Done);
}

void ElderAchievementQuestHud::OnTap() {
    if (!ShouldBeShown()) return;
    const Quest quest = *_quests->GetQuest(ElderAchievementQuest);
    const Quest::Objective& objective = *quest.GetActualObjective();
    if (!_quests->ClaimAndMoveOn(quest, objective)) return _bubble->ShowSpeechBubble(objective.Desc, _button->Owner());
    _context->Resolve<GameNotificationManager>()->Leaf("OthersQuest").DecrementNotifier();
    HudShownHandler(true);
}

}  // namespace Zelk

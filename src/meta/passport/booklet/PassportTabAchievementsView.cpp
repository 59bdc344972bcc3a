/*
 * Fills the passport's second page: a stamp for each city that has a place on it, a bar towards
 * the next rank, and a tile per rank. All three are read afresh from the managers whenever the
 * page is shown. A tap on a tile either claims a rank that is done or opens a bubble with its
 * reward. After a claim the bar and the tiles are read again, because both follow the state of the
 * same quest.
 */
#include "config/tables/Map.h"
#include "engine/motion/Tween.h"
#include "hud/badges/GameNotificationManager.h"
#include "hud/widgets/InfoBubble.h"
#include "meta/passport/booklet/PassportModalController.h"
#include "meta/passport/booklet/PassportRanksObjectiveView.h"
#include "meta/quests/QuestManager.h"
#include "player/IEpisodes.h"
#include "ui/audio/AudioProxy.h"
#include "ui/components/Instances.h"
#include "ui/widgets/progress/ProgressBar.h"

namespace Zelk {

// The place for one city's entry stamp. It is inked when the city's scene is built.
class PassportVisaView : public engine::Component {
public:
    DESCRIBED;

    void Setup(const ScenesConfig& scene, bool isStamped) {
        _city->SetTextId(scene.Name);
        _flag->Show(scene.Uid + "_FlagSprite");
        _ink->grey = isStamped ? 0 : 1;
        // A city not yet finished stays visible as a faint grey print rather than vanishing.
        _ink->alpha = isStamped ? 1 : 0.22f;
    }

private:
    base::Ref<LocalizedText> _city;
    base::Ref<AsyncLoadableImage> _flag;
    base::Ref<engine::CanvasGroup> _ink;
};
DESCRIBE(PassportVisaView, BASE(engine::Component), FIELD(_city), FIELD(_flag), FIELD(_ink));

// The second page: the cities that the player has finished, and the ranks that they bring.
class PassportTabAchievementsView : public PassportTabView {
public:
    DESCRIBED;
    // The bubble goes when the flip starts, so it does not hang over a turning page.
    void PrepareForHideFlipping() override { _speechBubble->HideRewardInfo(); }

protected:
    void OnContextInitialized() override;
    void OnShow() override;

private:
    static constexpr int TilesInARow = 3, RowsThatFit = 2;

    void RefreshVisas();
    void RefreshRanksProgressBar();
    void RefreshRanksQuest();
    void OnRankClicked(PassportRanksObjectiveView& tile);
    void ShowNextReward();

    base::Ref<PassportRanksObjectiveView> _objectivePrefab;
    base::Ref<engine::SceneObject> _rows;
    base::Ref<ProgressBar> _passportProgressBar;
    base::Ref<LocalizedText> _passportProgressText, _nextRankCaption, _nextRankText;
    base::Ref<engine::Button> _locationRewardSpeechBubbleButton, _backButton;
    base::Ref<InfoBubble> _speechBubble;
    std::vector<base::Ref<PassportVisaView>> _visas;

    base::Ref<PassportManager> _manager;
    std::vector<base::Ref<PassportRanksObjectiveView>> _tiles;
};
DESCRIBE(PassportTabAchievementsView, BASE(PassportTabView), FIELD(_objectivePrefab), FIELD(_rows),
         FIELD(_passportProgressBar), FIELD(_passportProgressText), FIELD(_nextRankCaption), FIELD(_nextRankText),
         FIELD(_locationRewardSpeechBubbleButton), FIELD(_backButton), FIELD(_speechBubble), FIELD(_visas));

void PassportTabAchievementsView::OnContextInitialized() {
    _manager = _context->Resolve<PassportManager>();
    _locationRewardSpeechBubbleButton->Clicked.Add(this, &PassportTabAchievementsView::ShowNextReward);
    _backButton->Clicked.Add(this, [this] { _passport->TurnTo(PassportTab::Info); });
}

void PassportTabAchievementsView::OnShow() {
    RefreshVisas();
    RefreshRanksProgressBar();
    RefreshRanksQuest();
}

void PassportTabAchievementsView::RefreshVisas() {
    const auto scenes = _context->Resolve<IEpisodicScenesManager>()->OrderedScenes();
    const auto tasks = _context->Resolve<IEpisodeTaskManager>();
    // The places are fixed in the layout: spare ones are switched off, and cities beyond the last
    // place are not shown.
    for (size_t i = 0; i < _visas.size(); i++) {
        _visas[i]->Owner().SetActive(i < scenes.size());
        if (i < scenes.size()) _visas[i]->Setup(*scenes[i], tasks->IsSceneCompleted(scenes[i]->Uid));
    }
}

void PassportTabAchievementsView::RefreshRanksProgressBar() {
    const auto [start, current, max] = _manager->GetRankQuestProgress();
    // The bar covers only the stretch since start: with start 10, max 20 and current 15 it stands
    // at 0.5, while the text gets the plain 15 and 20. When max is not above start the bar is
    // empty, which also avoids a division by zero.
    _passportProgressBar->SetProgress(max > start ? engine::Clamp01(float(current - start) / float(max - start)) : 0);
    _passportProgressText->FormatSetArgs({int64_t(current), int64_t(max)});

    const auto quest = _manager->RanksQuest();
    // The next rank may be asked for only when the quest has objectives and is past its waiting
    // condition; otherwise the text is cleared.
    const bool hasRanks =
        quest && !quest->GetObjectives().empty() && quest->GetState() != QuestState::WaitingForCondition;
    hasRanks ? _nextRankText->SetTextId(PassportManager::NextRankOf(*quest).Title) : _nextRankText->ClearText();
    // Once the quest is finished the same text is captioned as the player's own rank, and the
    // button for the next reward disappears.
    const bool hasAll = hasRanks && quest->IsFinished(true);
    _nextRankCaption->SetTextId(hasAll ? "PASSPORT_OWN_RANK" : "PASSPORT_NEXT_RANK");
    _locationRewardSpeechBubbleButton->Owner().SetActive(hasRanks && !hasAll);
}

void PassportTabAchievementsView::RefreshRanksQuest() {
    const auto quest = _manager->RanksQuest();
    const int count = quest ? int(quest->GetObjectives().size()) : 0;
    SetListItemInstancesExactCount(_tiles, count, *_objectivePrefab, *_rows);
    // Rounds up to whole rows: 6 ranks give 2 rows at full size, 7 give 3 rows, scaled to 2/3 so
    // that they take the height of two. No ranks give 0 rows and a scale of 1.
    const int rows = (count + TilesInARow - 1) / TilesInARow;
    const float scale = rows > RowsThatFit ? float(RowsThatFit) / float(rows) : 1;
    _rows->SetLocalScale({scale, scale, 1});

    for (int i = 0; i < count; i++) {
        const Quest::Objective& rank = quest->GetObjectives()[i];
        // The match is by address, so rank has to stay a reference into the quest's own list; a
        // copy would never be equal. While some rank waits to be claimed, no tile is marked as
        // next.
        const bool isNext = !quest->IsAnyObjectiveWaitingForClaiming() && &rank == &PassportManager::NextRankOf(*quest);
        _tiles[i]->Setup(rank, quest->GetObjectiveState(rank.Uid), isNext);
        _tiles[i]->Clicked.Add(this, &PassportTabAchievementsView::OnRankClicked);
    }
}

void PassportTabAchievementsView::OnRankClicked(PassportRanksObjectiveView& tile) {
    const auto quests = _context->Resolve<QuestManager>();
    const auto quest = _manager->RanksQuest();
    // The tile brings only a uid, so the rank is looked up anew, and the tap is dropped if the
    // quest or the objective is no longer found.
    const auto rank = quest ? quests->GetObjectiveConfig(quest->QuestUid(), tile.ObjectiveUid()) : nullptr;
    if (!rank) return;
    const ObjectiveState state = quest->GetObjectiveState(rank->Uid);
    if (state == ObjectiveState::Claimed) return;
    // A rank still to be reached only shows or hides its reward in the bubble, next to the tile's
    // image.
    if (state != ObjectiveState::Done)
        return _speechBubble->ShowHideRewardButtonPressed(rank->Reward, tile.RewardBubblePosition());

    AudioProxy::PlaySound("ClaimOrRevealButtonTap");
    _speechBubble->HideRewardInfo();
    _context->Resolve<GameNotificationManager>()->Leaf("BadgeQuest").DecrementNotifier();
    // The claim comes before both refreshes, since they read the quest's state. The animation
    // comes last, on a tile that has already been set up again.
    quests->ClaimAndMoveOn(*quest, *rank);
    RefreshRanksProgressBar();
    RefreshRanksQuest();
    tile.PlayClaim();
}

void PassportTabAchievementsView::ShowNextReward() {
    const auto quest = _manager->RanksQuest();
    // An empty quest is not checked for here: the button that leads here is switched on only when
    // there are ranks and some are still to come.
    if (!quest) return;
    _speechBubble->ShowHideRewardButtonPressed(PassportManager::NextRankOf(*quest).Reward,
                                               _locationRewardSpeechBubbleButton->Owner().Position());
}

}  // namespace Zelk

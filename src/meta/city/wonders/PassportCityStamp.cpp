/*
 * Draws a city's stamp for one stage, as a fill in percent and, for the later stages, a quest
 * reward. SetupLocationProgress handles the fill and Setup the reward, and neither reads what the
 * other has set. A claim ends in Setup again, so the button and the reward are redrawn from the
 * quest's new state.
 */
#include "meta/city/wonders/PassportCityStamp.h"

#include "meta/quests/QuestManager.h"

namespace Zelk {

DESCRIBE(PassportCityStamp, BASE(ContextedUiBehaviour), FIELD(_stage), FIELD(_progressBar), FIELD(_mark),
         FIELD(_stampImage), FIELD(_starImage), FIELD(_animator), FIELD(_animationTrigger), FIELD(_animationDelay),
         FIELD(_animationTime), FIELD(_reward), FIELD(_claimButton), FIELD(_idleAnimators));

static constexpr int wholeStage = 100;

void PassportCityStamp::InitWithContextInternal(IContext& context) {
    _services = &context;
    _claimButton->Clicked.Add(this, &PassportCityStamp::Claim);
}

// The last stamp that is complete fills before the player's eyes.
void PassportCityStamp::SetupLocationProgress(int goodStageProgress, int betterStageProgress, int bestStageProgress) {
    // The extra entries let each stage look at its neighbours without a special case: a whole one
    // in front, so that the first stage waits for nothing, and zeros behind, so that nothing comes
    // after the last.
    const std::array stages{wholeStage, goodStageProgress, betterStageProgress, bestStageProgress, 0, 0};
    const auto place = size_t(_stage) + 1;
    const int previous = _stage == Stage::Complete ? 0 : stages[place - 1], own = stages[place];
    // The check on the first stage's progress keeps the stamps of an untouched city still,
    // although the first stamp's predecessor counts as whole.
    const bool isInProgress = own < wholeStage && previous >= wholeStage && goodStageProgress > 0;
    for (const auto& idle : _idleAnimators) idle->SetEnabled(isInProgress);
    _mark->SetActive(own >= wholeStage);
    // A tween left from an earlier call would go on writing over the fill chosen below.
    _filling.Kill();
    // With 100, 40 and 0 the second stamp goes straight to 0.4, while the first is whole with an
    // unfinished one after it and so takes the animated path. With 100, 100 and 40 the first is
    // simply full.
    if (own < wholeStage || stages[place + 1] >= wholeStage) return Fill(float(own) / wholeStage);
    _filling = engine::Tween::Value(this, 0.0f, 1.0f, _animationTime, [this](float share) { Fill(share); });
    _filling.SetDelay(_animationDelay);
    _animator->SetTrigger(_animationTrigger);
}

void PassportCityStamp::Fill(float share) {
    _stampImage->fillAmount = _starImage->fillAmount = share;
    _progressBar->SetupProgressBar(std::lrint(share * wholeStage), wholeStage);
}

std::string PassportCityStamp::QuestUid() const {
    // Every stage but Better gets the second name, so Setup rules out Good before it asks for a
    // quest.
    return _locationUid + (_stage == Stage::Better ? "_map_all_better" : "_map_all_best");
}

void PassportCityStamp::Setup(const std::string& locationUid) {
    LazyInit();
    _locationUid = locationUid;
    const auto quests = _services->Resolve<QuestManager>();
    const bool hasQuest = _stage != Stage::Good && quests->HasQuest(QuestUid());
    const auto quest = hasQuest ? quests->GetQuest(QuestUid()) : std::nullopt;
    const bool hasReward = quest && !quest->GetObjectives().empty();
    const bool waitsForClaim = hasReward && quest->IsAnyObjectiveWaitingForClaiming();
    _claimButton->Owner().SetActive(waitsForClaim);
    _reward->Owner().SetActive(hasReward && !waitsForClaim);
    if (hasReward) _reward->SetupReward(quest->GetObjectives().front().Reward);
}

void PassportCityStamp::Claim() {
    const auto quest = _services->Resolve<QuestManager>()->GetQuest(QuestUid());
    // The quest is read again at the click and may have changed since Setup, so the claim is
    // tested once more.
    if (quest && quest->IsAnyObjectiveWaitingForClaiming()) quest->ClaimObjective(quest->GetActualObjective()->Uid);
    Setup(_locationUid);
}

}  // namespace Zelk

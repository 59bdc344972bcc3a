/*
 * Plays a voice line when the game raises a voiceover event, and one of its own when the last goal
 * is nearly done. Both ways end in Play, which looks up the row, rolls its chance and picks one of
 * its sounds. The progress of the last goal is remembered between calls, so ResetOnRetry must
 * clear it for a new attempt.
 */
#include "level/Match3SpecialVoiceoversPlayer.h"

#include "base/Random.h"
#include "config/tables/Levels.h"
#include "core/log/BDebug.h"
#include "ui/audio/AudioProxy.h"

namespace Zelk {

void Match3SpecialVoiceoversPlayer::InitializeByContext(IContext& context) {
    _config = context.Resolve<IConfig>();
    _game = context.Resolve<GameController>();
    _holder = context.Resolve<LevelHolder>();
    _awards = context.Resolve<AwardRenderer>();
    _game->Player().Events.Voiceover.Add(this, &Match3SpecialVoiceoversPlayer::Play);
    _game->GoalsReached.Add(this, &Match3SpecialVoiceoversPlayer::WatchLastGoal);
}

void Match3SpecialVoiceoversPlayer::Play(M3SpecialVoiceovers voiceover) {
    const std::string uid = base::ToText(voiceover);
    const auto row = _config->Get<Match3SpecialVoiceoversConfig>(uid);
    if (!row) return;
    if (row->SoundIds.empty())
        return BDebug::LogError(LogCat::Config, "Match3SpecialVoiceoversConfig {} has no voiceovers", uid);
    auto& random = base::Random::Shared();
    // With a chance of 0.3, a draw of 0.2 plays and a draw of 0.5 stays silent.
    if (random.Range(0.0f, 1.0f) > row->ChanceToPlay) return;
    const auto line = size_t(random.Range(0, int(row->SoundIds.size())));
    // A row from the server may have fewer texts than sounds.
    if (line >= row->TextIds.size() || row->TextIds[line].empty())
        return AudioProxy::PlaySound(row->SoundIds[line], false, false);
    const bool victory =
        voiceover == M3SpecialVoiceovers::LevelWon || voiceover == M3SpecialVoiceovers::LevelWonNearLoss;
    _awards->RenderAward(row->TextIds[line], row->SoundIds[line], victory);
}

// Once, when the only goal that is left is nearly done.
void Match3SpecialVoiceoversPlayer::WatchLastGoal(const GoalsSystem& goals) {
    constexpr float almostDone = 0.8f;
    const GoalState& left = goals.GoalProgressLeft();
    if (left.NonZeroTypesCount() != 1) return;
    const GoalState& all = _holder->level->Goals;
    const GoalType goal = left.GetHighestValueGoal(all);
    const int target = all.GetGoalValue(goal), missing = left.GetGoalValue(goal);
    const float progress = target > 0 ? float(target - missing) / float(target) : 0;
    // Stored on each call that gets here, so the encouragement comes on crossing the mark and not
    // on every step beyond it. With a target of 10, going from 3 missing to 2 moves progress from
    // 0.7 to 0.8 and triggers it; going straight from 3 to 0 does not.
    const float before = std::exchange(_lastGoalProgress, progress);
    if (before < almostDone && progress >= almostDone && progress < 1) Encourage();
}

base::Async<> Match3SpecialVoiceoversPlayer::Encourage() {
    // Remembered before the wait, because within two seconds the player may have started another
    // attempt, which this line was not meant for.
    const int attempt = _game->AttemptNumber();
    co_await base::Seconds(2);
    if (_game && attempt == _game->AttemptNumber() && !_game->GameEnded()) Play(M3SpecialVoiceovers::ThingsLookingUp);
}

}  // namespace Zelk

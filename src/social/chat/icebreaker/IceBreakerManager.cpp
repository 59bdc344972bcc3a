/*
 * Chooses the question of the day from the config and sees to it that its reward is paid once.
 * InitQuestions splits the rows into dated ones and those taking turns, and runs again when their
 * config changes. GetTodayQuestion stamps its result with the day, which IsAnswered and
 * MarkAsAnswered need for the ledger, so questions passed to them should come from there.
 */
#include "social/chat/icebreaker/IceBreakerManager.h"

#include "base/Clock.h"
#include "config/IConfig.h"
#include "config/tables/Social.h"
#include "core/context/Services.h"
#include "core/time/CalendarText.h"
#include "player/IPlayerManager.h"
#include "player/PeriodLedger.h"
#include "player/Player.h"
#include "player/wallet/TransactionTag.h"
#include "social/chat/icebreaker/IceBreakerDate.h"

namespace Zelk {

SERVICE(IceBreakerManager);

void IceBreakerManager::InitializeByContext(IContext& context) {
    _context = &context;
    _config = context.Resolve<IConfig>();
    _config->OnConfigUpdated.Add(this, &IceBreakerManager::UpdateConfigs);
    InitQuestions();
}

void IceBreakerManager::ReleaseByContext(IContext&) {
    if (_config) _config->OnConfigUpdated.RemoveAll(this);
}

void IceBreakerManager::UpdateConfigs(const ConfigUpdate& update) {
    if (update.Has<IceBreakerConfig>()) InitQuestions();
}

void IceBreakerManager::InitQuestions() {
    _dated.clear();
    _takingTurns.clear();
    // After an update of the config, today's question counts as not yet looked at.
    _shownUid.clear();
    for (const auto& [uid, row] : _config->Get<IceBreakerConfig>()) {
        RewardDict reward = RewardsUtility::RewardStringToDict(row->FixedReward).value_or(RewardDict());
        if (!RewardsUtility::IsRewardValid(reward)) {
            base::LogWarning("Couldn't parse Reward of ice breaker question {} of {}", row->FixedReward, uid);
            // The question is still asked, only without a reward. A row with an unreadable Date,
            // in contrast, is left out.
            reward.clear();
        }
        const IceBreakerQuestion question{uid, row->Title, row->Question, row->Answers, row->CharacterIcon, reward};
        if (row->Date == IceBreakerDate::Any) {
            _takingTurns.push_back(question);
        } else if (const auto day = IceBreakerDate::Parse(row->Date)) {
            _dated.emplace_back(*day, question);
        } else {
            base::LogWarning("Couldn't parse Date of ice breaker question {} of {}", row->Date, uid);
        }
    }
}

std::chrono::sys_days IceBreakerManager::Today() {
    // Four hours ahead of UTC, 20:00 on March 13 is already midnight of March 14.
    return std::chrono::floor<std::chrono::days>(base::Clock::ServerNow() + std::chrono::hours(4));
}

std::optional<IceBreakerQuestion> IceBreakerManager::GetTodayQuestion() const {
    const std::chrono::sys_days today = Today();
    std::optional<IceBreakerQuestion> question;
    for (const auto& [day, dated] : _dated) {
        // If several rows have the same date, the first one wins.
        if (day == today && !question) question = dated;
    }
    if (!question && !_takingTurns.empty()) {
        // The number of days since 1970 picks the row, so all players with the same config get the
        // same one. With 7 rows, day 20000 gives index 1 and the next day index 2.
        question = _takingTurns[size_t(today.time_since_epoch().count()) % _takingTurns.size()];
        question->Uid += FormatDate(today, "_yyyyMMdd");  // in its next turn it is a new one
    }
    if (question) question->Day = today;
    return question;
}

static constexpr const char* ledgerUid = "icebreaker";

static int64_t StartOf(const IceBreakerQuestion& question) {
    // Midnight UTC of the question's day in seconds, 172800 for the second day after the epoch. It
    // serves as the ledger's key and is not the moment the question appears.
    return std::chrono::sys_seconds(question.Day).time_since_epoch().count();
}

// The last one's uid is not enough for a clock that goes to another day and back.
bool IceBreakerManager::IsAnswered(const IceBreakerQuestion& question) const {
    PBGame::PBPlayer& record = _context->Resolve<IPlayerManager>()->Player()->PlayerDO();
    // Either record is enough. The ledger goes by day, so a different question on a day already
    // paid counts as answered too.
    return record.LastClaimedIceBreaker.View() == question.Uid ||
           PeriodLedger(record).IsPaid(ledgerUid, StartOf(question));
}

Granted IceBreakerManager::MarkAsAnswered(const IceBreakerQuestion& question) {
    Transaction reward;
    reward.Earn(question.Reward).SetAnalyticsData("social", "ice_breaker", question.Uid).AddTag(TransactionTag::Teams);
    return _context->Resolve<Rewards>()->Grant(reward, [&] {
        // Checked inside the grant, so a repeated call is refused there. Both records are written
        // before the grant is accepted.
        if (IsAnswered(question)) return false;
        PBGame::PBPlayer& record = _context->Resolve<IPlayerManager>()->Player()->PlayerDO();
        record.LastClaimedIceBreaker = question.Uid;
        PeriodLedger(record).MarkPaid(ledgerUid, StartOf(question));
        return true;
    });
}

}  // namespace Zelk

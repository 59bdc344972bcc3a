// A reply of the backend, as each kind of call reads it.
#include "Fuzz.h"

#include "protocol/backend/Accounts.h"
#include "protocol/backend/Envelope.h"
#include "protocol/backend/Leaderboards.h"
#include "protocol/backend/Pushes.h"
#include "protocol/backend/Receipts.h"
#include "protocol/backend/TeamEvents.h"
#include "protocol/json/JsonConvertExtensions.h"

using namespace Zelk;
using JsonConvertExtensions::SerializeObject;

namespace {

// Reads the reply as a call to this endpoint would. A result that was accepted is written and read
// once more, which must not fail; whether both are equal is not compared.
template <class Body, class Result>
void ReadAs(const Endpoint<Body, Result>& endpoint, std::string_view reply) {
    Result result{};
    try {
        Envelope::Open(endpoint, reply, base::TypeOf<Result>(), &result);
    } catch (const BackendError&) {
        // A reply that reports a failure is a proper outcome. Returning lets Feed try the same
        // bytes on the next endpoint.
        return;
    } catch (const base::BadData&) {
        return;
    }
    const std::string written = SerializeObject(result);
    Result again{};
    try {
        JsonConvertExtensions::DeserializeObject(written, base::TypeOf<Result>(), &again);
    } catch (const base::BadData&) {
        // BadData must not leave from here, because the driver takes it for a refused input and
        // the finding would be lost.
        fuzz::Expect(false, "what was read can be written and read again");
    }
    if constexpr (std::is_same_v<Result, BCAuthData>) {
        // The conversion goes deeper into the team's data than reading does. Its result is
        // dropped, as only a failure matters.
        for (const BCTeamData& team : result.TeamData) team.ToTeamData();
    }
}

}  // namespace

std::vector<std::string> fuzz::Seeds() {
    // Each list and optional part gets one element, so that the seeds already reach the nested
    // records and mutations can start there.
    BCAuthData login;
    login.TeamData.emplace_back().groupMembers.emplace()["a"].summaryFriendData.emplace();
    login.RaceEventData.emplace_back().opponents.emplace_back();
    login.GameEventData.emplace_back().Schedule.emplace_back();
    BCLeaderboardsData boards;
    boards.PlayerLeaderboards["PlayersWorld"].emplace().PayoutRules.emplace_back().Reward.emplace().custom["coins"] = 1;
    BCIapData receipt;
    receipt.transactionSummary = TransactionSummary();
    receipt.transactionSummary->transactionDetails = std::vector<TransactionDetail>(1);
    return {Envelope::OfResult(Backend::Authenticate, SerializeObject(login)),
            Envelope::OfResult(Backend::GetLeaderboards, SerializeObject(boards)),
            Envelope::OfResult(Backend::VerifyPurchase, SerializeObject(receipt)),
            Envelope::OfResult(Backend::PollPushes, SerializeObject(std::vector{BCPush{1, "chat", "", {"[1.5]"}}})),
            Envelope::OfResult(Backend::NudgeTeamMember, SerializeObject(BCTeamNudgeResponseData())),
            Envelope::OfScriptFailure({400, 1, "no"}),
            Envelope::OfServiceFailure({403, 40303, "gone"})};
}

void fuzz::Feed(std::string_view bytes) {
    ReadAs(Backend::Authenticate, bytes);
    ReadAs(Backend::GetLeaderboards, bytes);
    ReadAs(Backend::VerifyPurchase, bytes);
    ReadAs(Backend::PollPushes, bytes);
    ReadAs(Backend::NudgeTeamMember, bytes);
}

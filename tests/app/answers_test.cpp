#include "core/text/ILocalizationManager.h"
#include "engine/ui/Label.h"
#include "server/Handlers.h"
#include "support/game/Playing.h"

// Any answer of a server may be lost. Whoever waits for it reads what is the matter, may ask again, and gets it by
// himself once the line is good again.
namespace Zelk {

namespace {

const std::string anyDay = "2026-05-01", onTheWay = "GENERIC_MODAL_CONNECTION_ERROR_MESSAGE";

struct Question {
    std::string call;    // as the server knows it, or a part of its name
    int level;           // how far the player has come
    std::string steps;   // the last of them asks
    std::string answer;  // the end of the path of what comes with the answer
    std::string date = anyDay;
    std::string failure = onTheWay;  // what he reads while the rest of the line works
    bool needsAnswer = true;         // else the window goes on without it

    friend void PrintTo(const Question& question, std::ostream* out) { *out << question.call; }
};

std::vector<Question> Questions() {
    const std::string team = "team join Mossy Boots; wait 3; ";
    return {
        {"AuthenticateAdvanced", 20, "push Team", "Suggestions/List/Window/Rows/Team1"},
        {"/teams/GetSuggestions", 20, "push Team", "Suggestions/List/Window/Rows/Team1"},
        {"ListGroupsPage", 20, "push Team; push SearchTab; push Query; type Mossy Boots; push Find",
         "Search/List/Window/Rows/Team1"},
        {"ChannelConnect", 20, team + "push Team", "Header/Online"},
        {"/leaderboard/GetLeaderboardsScore", 20, "push Bar/Ranks", "Body/Place"},
        {"FetchStealData", 31, "vizo loaded; wait 1; vizo offer", "Content/Victim", anyDay, onTheWay, false},
        {"ListOrders", 12, "push Menu; push Services/Restore", "Body/Text", anyDay, "IAP_NOT_READY_DESC"},
        {"/deeplinks/IsLinkValid", 12, "link vantormossgate://gift?uid=welcome", "ClaimGiftModal"},
        {"DeleteUser", 12, "push Menu; push Links/Delete; push Answers/Yes; push Answers/Yes", "Done/Restart"},
        {"checkVideoWatched", 12, "answer Film Accept; lives 0; push Lives/Body; push Offers/Video", "Level/Play"},
        {"/race_event/JoinRaceEvent", 32, "push worldrace_hud/Body; push Invitation/Start", "Loaded/Go", "2026-05-05"},
        {"CompEvent", 26,
         "event cookingfair 20; event cookingfair 20; wait 2; push competition/Body; wait 1; push Reward/Collect",
         "Content/Go", "2026-05-05"},
        {"/team_coop/", 40, team + "push roadtrip_hud/Body", "Body/Rank", "2026-05-04T20:00"},
        {"/team_vs_team/GetLeaderboard", 40, team + "push regatta_hud/Body", "Body/Rank", "2026-05-08T09:00"},
        {"downloadable/collection/cards", 22, "push Bar/Cards", "Content/Bar"},
        {"downloadable/mountains", 12,
         "push Bar/Journal; push Ways/Globe; wait 6; push mountains/Pin; wait 3; push mountains/Pin", "Content/Bar"},
    };
}

// No window stays empty for want of these.
const std::set<std::string_view> others{
    // Sent again by themselves, with the next save, score, push or sign-in.
    "/comp_event/GetSingleEventRemoteData", "/deeplinks/ConsumeLink", "/race_event/FetchRaceEvent",
    "/race_event/LeaveRaceEvent", "/race_event/SubmitRaceEventScore", "/team_vs_team/GetEventStatus",
    "/team_vs_team/SubmitScore", "/vip_coins/ClaimCoinsForWonder", "ChannelDisconnect", "DeleteEntity", "DisableRTT",
    "EnableRTT", "GetEntitiesByType", "GetLeaderboardConfig", "GetMyGroups", "PollPushes", "PostScoreToLeaderboard",
    "ReadGroup", "ReadServerTime", "RegisterListenersForGroup", "SaveGameProgress", "UpdateActivity",
    "UpdateUserProfile", "VerifyPurchase",
    // The player has tapped for them, and a message says that it has not worked.
    "/deeplinks/RegisterLink", "/team_vs_team/NudgePlayer", "/vip_coins/ClaimCoinsForLocation",
    "/vip_coins/ExchangeItem", "AddReactionToMessage", "ClaimIapSharedGift", "ClaimVIPProduct",
    "CreateGroupWithSummaryData", "DeleteChatMessage", "JoinGroup", "LeaveGroup", "Logout", "PostChatMessage",
    "RemoveGroupMember", "ReportMessage", "ResetProgress", "SendHelp", "UpdateGroupData", "UpdateGroupMember",
    "UploadFileFromMemory",
    // Others or a guess take their place.
    "/avatars/FetchUserAvatars", "/deeplinks/ResolveLink", "Steal",
    // For testers.
    "/debug/InvalidateSession", "/debug/SetCurrency"};

class LostAnswers : public Playing, public testing::WithParamInterface<Question> {
protected:
    LostAnswers() { engine::Assets::Open(engine::Folders::Data()); }  // what is a download for players is one here

    // Where it is to be read.
    engine::SceneObject* Find(const std::string& textId) {
        const std::string text = Service<ILocalizationManager>()->getLocalizedText(textId);
        engine::SceneObject* found = nullptr;
        scene.Visit([&](engine::SceneObject& object) {
            const auto* label = object.IsActive() ? object.GetComponent<engine::Label>() : nullptr;
            if (label && label->text == text) found = &object;
        });
        return found;
    }
    bool IsRead(const std::string& textId, double seconds) {
        return WaitUntil([&] { return Find(textId); }, seconds);
    }
};

TEST_P(LostAnswers, AreExplainedAndComeByThemselves) {
    const Question& question = GetParam();
    support::AllowError("");
    Play("date " + question.date);
    Network::Unanswered = question.call;
    StartFrom(question.level);
    Play("wait 2; " + question.steps);
    EXPECT_TRUE(IsRead(question.failure, 15));

    Play("offline; wait 0.5");
    if (question.needsAnswer) {
        ASSERT_TRUE(IsRead("CONNECTION_TRY_AGAIN", 15));
        ASSERT_TRUE(Tap(Find("CONNECTION_TRY_AGAIN")->Parent()->Path().substr(1)));
        EXPECT_TRUE(IsRead("OFFLINE_CONNECTION_PROBLEM", 15));
    }

    Network::Unanswered.clear();
    Play("online");
    EXPECT_TRUE(WaitUntil([&] { return !Find("OFFLINE_CONNECTION_PROBLEM") && IsShown(question.answer); }, 40));
}

INSTANTIATE_TEST_SUITE_P(Questions, LostAnswers, testing::ValuesIn(Questions()), [](const auto& question) {
    std::string name = question.param.call;
    std::erase_if(name, [](unsigned char letter) { return !std::isalnum(letter); });
    return name;
});

TEST(ServerCalls, AreKnownByWhatTheirLostAnswerMeans) {
    const std::vector<Question> questions = Questions();
    for (const auto& [path, order, handler] : base::Registry<server::CallHandler>::All()) {
        const std::string name = handler.endpoint->name;
        const auto isAsked = [&](const Question& question) { return name.find(question.call) != name.npos; };
        EXPECT_TRUE(others.contains(name) || std::ranges::any_of(questions, isAsked)) << name << " lacks a line";
    }
}

}  // namespace

}  // namespace Zelk

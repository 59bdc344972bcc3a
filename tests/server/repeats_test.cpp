// A network that has lost an answer repeats the request. Every call of the server is sent twice here.
#include "base/Json.h"
#include "config/tables/Map.h"
#include "config/tables/Store.h"
#include "core/formats/QueryString.h"
#include "protocol/backend/Competitions.h"
#include "protocol/backend/Files.h"
#include "protocol/backend/Leaderboards.h"
#include "protocol/backend/Links.h"
#include "protocol/backend/Receipts.h"
#include "protocol/backend/Steals.h"
#include "protocol/backend/TeamEvents.h"
#include "protocol/backend/Vip.h"
#include "protocol/forms/FormPost.h"
#include "protocol/notifications/DuePushMessages.h"
#include "protocol/rpc/Commands.h"
#include "protocol/rpc/Social.h"
#include "protocol/store/PlayMoneyReceipt.h"
#include "server/entities/Entities.h"
#include "server/rpc/RpcHandlers.h"
#include "server/tables/GameTables.h"
#include "support/server/ServingTeams.h"

#include <nlohmann/json.hpp>
#include <sqlite3.h>

namespace Zelk::server {
namespace {

// Runs a server on a database file of its own and compares all rows before and after a request.
// MakeWorld prepares players and stores good requests for calls, forms, commands and other routes;
// ExampleOf, FormFor and BatchFor hand them out, with a sample or a blank where none is stored.
// State reads the file from outside the server, so a change shows in whatever table it happens.
// The tests then send a request twice, or send nearly all of them while the clock is wrong.
class Repeats : public ServingTeams {
protected:
    Repeats() { StartAnew(); }
    ~Repeats() override {
        // The server works with the database in this folder, so it has to go first.
        server.reset();
        std::filesystem::remove_all(folder);
    }

    // Each server begins with an empty folder, and the worlds are counted from 0 again: the first
    // Anna is anna0, a name that AWrongClockDecidesNothing relies on.
    void StartAnew() {
        server.reset();
        std::filesystem::remove_all(folder);
        server.emplace(ServerOptions{folder / "server.db", "build/data", EnvType::Dev});
        worlds = 0;
    }

    // Two people in a new team, with something of everything, and what Anna can ask.
    void MakeWorld();

    // Only stores the request, under the endpoint's path; a second example for the same path
    // replaces the first. The session is the one that the sender has now, so after a new sign-in
    // the older examples still carry the old one.
    template <class Endpoint, class... Fields>
    void Example(const BCAuthData& sender, const Endpoint& endpoint, Fields&&... fields) {
        examples[endpoint.Path()] = RequestFor(sender.sessionId, endpoint, std::forward<Fields>(fields)...);
    }

    // What MakeWorld has prepared comes first; a call without an example gets its handler's own
    // sample, sent by Anna.
    HttpRequest ExampleOf(const std::string& path, const CallHandler& handler) const {
        const auto example = examples.find(path);
        if (example != examples.end()) return example->second;
        return {
            .path = path, .body = handler.sample(), .headers = {{BrainCloudConstants::SessionHeader, anna.sessionId}}};
    }

    // Of all rows of all tables.
    void
    EachCell(const std::function<void(const std::string& table, const char* column, const char* text)>& take) const {
        // A second connection, and read-only, so that looking can't change what is compared.
        sqlite3* file = nullptr;
        sqlite3_open_v2((folder / "server.db").c_str(), &file, SQLITE_OPEN_READONLY, nullptr);
        const auto each = [&](const std::string& sql, const std::function<void(sqlite3_stmt*, int)>& takeCell) {
            sqlite3_stmt* rows = nullptr;
            sqlite3_prepare_v2(file, sql.c_str(), -1, &rows, nullptr);
            while (sqlite3_step(rows) == SQLITE_ROW) {
                for (int i = 0; i < sqlite3_column_count(rows); i++) takeCell(rows, i);
            }
            sqlite3_finalize(rows);
        };
        const auto textOf = [](sqlite3_stmt* row, int column) {
            // SQL's NULL comes as a null pointer and is passed on as empty text. The pointer is
            // good only until the next step, so whoever takes a cell must copy what he wants to
            // keep.
            const auto* text = reinterpret_cast<const char*>(sqlite3_column_text(row, column));
            return text ? text : "";
        };
        std::vector<std::string> tables;
        each("SELECT name FROM sqlite_master WHERE type = 'table'",
             [&](sqlite3_stmt* row, int column) { tables.emplace_back(textOf(row, column)); });
        for (const std::string& table : tables) {
            each("SELECT * FROM " + table, [&](sqlite3_stmt* row, int column) {
                take(table, sqlite3_column_name(row, column), textOf(row, column));
            });
        }
        sqlite3_close(file);
    }
    // Each table's cells in one string, row after row, with a bar behind each cell: the rows (1,
    // a) and (2, b) give 1|a|2|b|. A table without rows has no entry, which is why SendTwice
    // compares the sizes too.
    std::map<std::string, std::string> State() const {
        std::map<std::string, std::string> tables;
        EachCell([&](const std::string& table, const char*, const char* text) { (tables[table] += text) += "|"; });
        return tables;
    }

    // The checksum is taken over the very text that is sent, so the data is encoded once and used
    // for both.
    HttpRequest FormFor(const std::string& name) const {
        const auto example = forms.find(name);
        const base::Json parameters = example == forms.end() ? base::Json::object() : example->second;
        const std::string data = base::Json{{"rpc", {{name, parameters}}}, {"payload", {{"uid", annasUserId}}}}.dump();
        return {.path = FormPost::Path,
                .body = ToQueryString({{"data", data}, {"cksum", FormPost::Checksum(settings, data)}})};
    }
    // A batch of one command. Without an example the command is created blank from its class.
    HttpRequest BatchFor(const RPC::CommandInfo& command) const {
        const auto example = records.find(command.record);
        RPC::CommandBatch batch;
        batch.Payload.emplace().Uid = annasUserId;
        batch.Commands[std::string(command.name)] =
            example == records.end() ? base::Create<RPC::CommandBase>(*command.record) : example->second;
        return {.method = "PUT", .path = RPC::BatchPath, .body = base::Encode(batch)};
    }

    // A request can fail although HTTP says that it went well. A batch tells so in the status of
    // its command, a form by the word error in its data, and a call by its status or by success in
    // its data. For a call, a field that is absent counts as good.
    static bool IsAccepted(const HttpRequest& request, const HttpReply& reply) {
        // An empty body can't be parsed, so HTTP's word is all there is.
        if (!reply.Succeeded() || reply.body.empty()) return reply.Succeeded();
        if (request.path == RPC::BatchPath)
            return RPC::ReadBatch(reply.body).Commands.begin()->second->IsStatus(RPC::ResultType::Success);
        const base::Json answer = base::ParseJson(reply.body);
        if (request.path == FormPost::Path) return answer["data"].get<std::string>().find("error") == std::string::npos;
        return answer.value("status", 200) == 200 &&
               (!answer.contains("data") || !answer["data"].is_object() || answer["data"].value("success", true));
    }

    // Both sendings carry the same request id. The first may change what it likes, as the state is
    // read only after it; the second has to give the same body and leave each table as it was.
    void SendTwice(const std::string& name, HttpRequest request) {
        request.headers[RequestIdHeader] = "id of " + name;
        const HttpReply first = server->Handle(request, now);
        EXPECT_TRUE(IsAccepted(request, first)) << name << " needs an example: " << first.body.substr(0, 300);
        // Not const: a table that gets its first row from the repeat is looked up here too, and
        // found empty.
        auto before = State();
        const HttpReply second = server->Handle(request, now);
        EXPECT_EQ(first.body, second.body) << name;
        const auto after = State();
        EXPECT_EQ(before.size(), after.size()) << name;
        for (const auto& [table, rows] : after) EXPECT_EQ(before[table], rows) << name << " changes " << table;
    }

    void TakePartInCompetition();
    // Each of the examples, with more points each time.
    std::map<std::string, std::string> AskEverything(int points);
    static std::map<std::string, base::Json> FieldsOf(const std::string& name, const std::string& answer);

    // MakeWorld sets the clock back to this, so each world begins at the same moment, however far
    // the one before it went.
    const base::Moment start = now;
    // The process id keeps test programs that run side by side out of each other's folder.
    const std::filesystem::path folder = std::filesystem::temp_directory_path() / fmt::format("repeats-{}", getpid());
    const GameSettings settings =
        JsonConvertExtensions::DeserializeObject<GameSettings>(base::ReadFile("build/data/settings/Game.json").value());
    std::map<std::string, HttpRequest> examples;
    std::map<std::string, base::Json> forms;
    // By class, because a CommandInfo carries its record's class and BatchFor looks the example up
    // by that.
    std::map<const base::Class*, std::shared_ptr<RPC::CommandBase>> records;
    std::map<std::string, HttpRequest> others;
    std::map<std::string, int> periods;  // by the paths of questions
    std::string annasUserId;
    int worlds = 0;
};

void Repeats::MakeWorld() {
    using namespace std::chrono_literals;
    // Several worlds may live on one server, so accounts, links, tokens and orders carry the
    // world's number; otherwise the second world would meet what the first has left.
    const std::string number = std::to_string(worlds++);
    const auto player = [&](const std::string& name) {
        return SignInWith(name + number, 40, R"("name": ")" + name + "\",");
    };
    now = start;
    anna = player("anna");
    const BCAuthData bert = player("bert"), cleo = player("cleo"), thief = player("thief");
    team = Ask(anna, Backend::CreateGroup, "Night Owls", true).groupId;
    Ask(bert, Backend::JoinGroup, team);

    std::string product, productId, wonder, city;
    Do([&](Call& call) {
        const IConfig& tables = GameTables::Of(call);
        const auto& [uid, sold] = *tables.Get<IAPStoreMarketItemConfig>().begin();
        product = uid;
        productId = sold->GoogleId;
        for (const auto& [placeUid, place] : tables.Get<MapPlaceableConfig>()) {
            if (!place->Fake) wonder = placeUid;
        }
        city = tables.Get<LocationConfig>().begin()->first;
        Entities::Leave(call, anna.profileId, BCGiftEntityData{HelpTypeLife, 1});
    });
    const auto receipt = [&](const std::string& order) {
        return BCReceiptData{productId, order, PlayMoneyToken(order, productId)};
    };
    // Their own profile ids serve as order numbers, so the two purchases of one product don't
    // clash.
    for (const BCAuthData& buyer : {anna, bert})
        Ask(buyer, Backend::VerifyPurchase, "googlePlay", receipt(buyer.profileId));
    Ask(bert, Backend::PostChatMessage, ChannelOf(team),
        BCPostedContent{"", {"IAPShared", {}, ChatProperties{{"product_id", TextProperty(product)}}}});
    // The sequence counts: Bert's newest message is still the shared purchase here, and his
    // request comes after it.
    const BCMessageData gift = History(bert).back(), request = Post(bert, "AskForLives"), own = Post(anna, "Regular");
    const std::string entity = Ask(anna, Backend::GetEntities, BCEntityTypes::Gift).at(0).EntityId;
    Operate({"vip", anna.profileId, "500"});
    PBGame::PBPlayer save;
    WinLevels(save, 40, start);
    save.Inventory.emplace().PlayerItems["tshirt"] = 2;
    const std::string data = ToBase64(ProtobufSerializer::Compress(base::Encode(save)));
    Ask(anna, Backend::SaveGame, 40, data);

    // The last world's requests hold the sessions and ids of its own players, and one that isn't
    // replaced below would stay.
    examples.clear();
    BCAuthInput credentials = CredentialsOf("anna" + number);
    credentials.extraJson.reset();
    Example({}, Backend::Authenticate, credentials);
    Example(anna, Backend::SaveGame, 41, data);
    Example(anna, Backend::UpdatePublicProfile, "{}");
    Example(anna, Backend::GetEntities, BCEntityTypes::Gift);
    Example(anna, Backend::DeleteEntity, entity);

    // Cleo asks for these two, since Anna is in a team already.
    Example(cleo, Backend::CreateGroup, "Early Birds", true);
    Example(cleo, Backend::JoinGroup, team);
    Example(anna, Backend::ReadGroup, team);
    Example(anna, Backend::LeaveGroup, team);
    Example(anna, Backend::EditGroup, team, "Day Owls", "Public");
    Example(anna, Backend::UpdateGroupMember, team, bert.profileId, BCGroupRole::ADMIN);
    Example(anna, Backend::RemoveGroupMember, team, bert.profileId);

    const std::string channel = ChannelOf(team);
    Example(anna, Backend::ChannelConnect, channel);
    Example(anna, Backend::ChannelDisconnect, channel);
    Example(anna, Backend::RegisterListenersForGroup, team);
    Example(anna, Backend::PostChatMessage, channel, BCPostedContent{"Hi", {"Regular"}}, "greeting");
    Example(anna, Backend::DeleteChatMessage, channel, own.msgId);
    // Bert's posts are what Anna can answer: his request takes her like and her help, his shared
    // purchase her claim and her flag.
    Example(anna, Backend::SendReaction, CopyOf(request), "like");
    Example(anna, Backend::SendHelp, bert.profileId, HelpTypeLife, 1, request.msgId, channel);
    Example(anna, Backend::ClaimIap, CopyOf(gift));
    Example(anna, Backend::FlagMessage, CopyOf(gift));

    Example(anna, Backend::JoinRaceEvent, "foodcarnival", "foodcarnival_stage1");
    Example(anna, Backend::FetchRaceEvent, "foodcarnival");
    Example(anna, Backend::SubmitRaceEventScore, "foodcarnival", 3);
    Example(anna, Backend::LeaveRaceEvent, "foodcarnival");
    Example(anna, Backend::FetchTeamCoopEvent, "roadtrip", -1);
    Example(anna, Backend::SubmitTeamCoopEventScore, "roadtrip", 30);
    Example(anna, Backend::FetchTeamVsTeamEvent, "regatta", -1);
    Example(anna, Backend::SubmitTeamVsTeamEventScore, "regatta", 30);
    Example(anna, Backend::NudgeTeamMember, "regatta", bert.profileId);
    TakePartInCompetition();
    Example(anna, Backend::PostScoreToLeaderboard, "weeklyleaderboard", 3, RawJson{R"({"total": 3})"});
    Example(anna, Backend::Steal, thief.profileId, 50);

    Example(anna, Backend::VerifyPurchase, "googlePlay", receipt("new " + number));
    Example(anna, Backend::RegisterDeeplink, "https://s.example/" + number, "https://a.example?uid=link" + number);
    Example(anna, Backend::PrepareUpload, "chat", "a.png", 3);
    Example(anna, Backend::ClaimVipForWonders, std::vector{wonder});
    Example(anna, Backend::ClaimVipForLocation, city);
    Example(anna, Backend::ExchangeItemForVipCoins, "tshirt");
    Example(anna, Backend::ClaimVipProduct,
            base::OrderedMap<std::string, RawJson>{{"ProductUid", TextProperty("mug")},
                                                   {"Address1", TextProperty("1 Gate Road")}},
            "order " + number);
    Example(anna, Backend::DebugSetCurrency, std::vector<BCDebugCurrencyInfo>{{"vip", 9, false}});

    annasUserId = "anna" + number;
    const HttpRequest film{.path = FormPost::WatchedVideoPath,
                           .body = FormPost::WatchedVideoReport(settings, annasUserId)};
    server->Handle(film, now);
    forms = {
        {"poi.getAllLikeInfo", {{"content_uids", base::Json::array({"photo"})}}},
        {"poi.storeLikeState", {{"new_likes", base::Json::array({"photo"})}, {"new_dislikes", base::Json::array()}}},
        {"saveNotificationToken", {{"token", "token " + number}}},
        {"config", {{"client_configs", base::Json::object()}}},
        {"social.sendEvents",
         {{"event_type", "GiftRequest"}, {"time_to_live", 1000}, {"data", {{bert.profileId, {{"title", "Hi"}}}}}}},
        {"social.addFriendRequest", {{"friend_id", bert.profileId}}},
        {"social.getInbox", {{"event_type", "INBOX"}, {"delete", true}}},
        {"social.removeEvents", {{"message_uids", base::Json::array({"one"})}}}};
    const auto lottery = std::make_shared<RPC::ParticipateInLottery>();
    lottery->EventId = "lottery";
    const auto signIn = std::make_shared<RPC::SaveAppleData>();
    signIn->AppleId = "apple";
    const auto known = std::make_shared<RPC::LoadAppleData>();
    known->AppleId = "apple";
    const std::shared_ptr<RPC::CommandBase> needed[] = {signIn, known, lottery};
    for (const auto& record : needed) records[base::ClassOfObject(*record)] = record;
    // Saved beforehand, so that LoadAppleData has something to find under the same id.
    server->Handle(BatchFor(*RPC::FindCommand(*signIn)), now);

    // The push route is asked with this same token below, and a due_at of 0 makes the message long
    // since due.
    server->Handle(FormFor("saveNotificationToken"), now);
    Do([&](Call& call) {
        call.db.Run("INSERT INTO scheduled_notifications (profile_id, id, due_at, message) VALUES (?, 'one', 0, 'Hi')",
                    anna.profileId);
    });
    // The upload is announced with a size of 3, which is the length of the abc that the PUT below
    // sends.
    const std::string upload = Ask(anna, Backend::PrepareUpload, "chat", "a.png", 3).fileDetails.uploadId;
    others = {{std::string("POST ") + FormPost::WatchedVideoPath, film},
              {std::string("POST ") + DuePushMessagesPath, {.path = DuePushMessagesPath, .body = "token " + number}},
              {std::string("PUT ") + ServerPaths::Uploads,
               {"PUT", ServerPaths::Uploads + upload, "abc", {{BrainCloudConstants::SessionHeader, anna.sessionId}}}}};
}

// Works on the events that Anna got when she last signed in, so she has to sign in again after the
// clock has moved. All events share the same two paths, so the last one with a current period is
// the one that stays.
void Repeats::TakePartInCompetition() {
    for (const BCUserGameEventData& event : anna.GameEventData) {
        if (!event.CurrentPeriod) continue;
        Example(anna, Backend::GetCompEventLeaderboard, event.EventId, "Silver");
        Example(anna, Backend::SubmitCompEventScore, event.EventId, "Silver", 30);
    }
}

// Asks every call but those that end something, then every form and command, and keeps the answers
// by path or name for a later comparison. A score of 3 becomes 13 with 10 points, so that one
// round can be told from another.
std::map<std::string, std::string> Repeats::AskEverything(int points) {
    // These end what the others ask about.
    const std::string ends[] = {Backend::InvalidateSession.Path(), Backend::DeleteAccount.Path(),
                                Backend::ResetProgression.Path(), Backend::LeaveGroup.Path(),
                                Backend::LeaveRaceEvent.Path()};
    std::map<std::string, std::string> answers;
    for (const auto& [path, order, handler] : base::Registry<CallHandler>::All()) {
        if (std::ranges::count(ends, path) > 0) continue;
        HttpRequest request = ExampleOf(path, handler);
        base::Json body = base::ParseJson(request.body);
        if (body.contains("score")) body["score"] = body["score"].get<int>() + points;
        request.body = body.dump();
        const std::string answer = answers[path] = server->Handle(request, now).body;
        if (!base::ParseJson(handler.sample()).contains("periodVersion")) continue;
        // Later also about the running that was there the first time.
        const size_t place = answer.find("\"versionId\":");
        // The text searched for has 12 characters, so the number begins right behind it. An older
        // entry is left alone: the version noted in the first round is the one asked about in all
        // later ones.
        if (place != answer.npos) periods.emplace(path, atoi(answer.c_str() + place + 12));
        body["periodVersion"] = periods[path];
        request.body = body.dump();
        answers[path + " first"] = server->Handle(request, now).body;
    }
    for (const auto& [name, order, handler] : base::Registry<FormHandler>::All())
        answers[name] = server->Handle(FormFor(name), now).body;
    for (const RPC::CommandInfo& command : RPC::AllCommands())
        answers[std::string(command.name)] = server->Handle(BatchFor(command), now).body;
    return answers;
}

// By their places, and without what is drawn or counted anew. Outside the ranks that is also true of made-up players:
// others have joined, said or stolen something.
std::map<std::string, base::Json> Repeats::FieldsOf(const std::string& name, const std::string& answer) {
    static const std::set<std::string_view> drawn{
        "sessionId",           "uploadId", "msgId", "updatedLeaderboardId",     "createdAt",
        "updatedAt",           "messages", "rank",  "RevengeCandidateTrophies", "VipCoins",
        "FactualStolenAmount", "ServerId"};
    // Told by the ids within the text of a whole list element, so whatever mentions a made-up
    // player goes. The ranks keep them, since there they are what is compared.
    const auto isMadeUp = [isRanking = name == Backend::GetLeaderboards.Path()](const base::Json& one) {
        const std::string text = one.dump();
        return !isRanking && (text.find("\"made-up-") != text.npos || text.find("\"000000b0-") != text.npos);
    };
    // A lambda can't name itself, so it is handed over as self. Elements leave a list before it is
    // flattened, so the rest close up and keep comparable indexes, however many strangers stood
    // between them.
    const auto prune = [&](const auto& self, base::Json& value) -> void {
        for (const std::string_view key : drawn) {
            if (value.is_object()) value.erase(std::string(key));
        }
        for (base::Json& part : value) {
            if (part.is_structured()) self(self, part);
        }
        if (value.is_array()) value.erase(std::remove_if(value.begin(), value.end(), isMadeUp), value.end());
    };
    std::map<std::string, base::Json> fields;
    // An answer that isn't a JSON object has no fields to compare.
    if (!answer.starts_with('{')) return fields;
    base::Json pruned = base::ParseJson(answer);
    prune(prune, pruned);
    const base::Json flat = pruned.flatten();
    for (const auto& [place, value] : flat.items()) fields[place] = value;
    return fields;
}

TEST_F(Repeats, EachMomentSaysWhatBecomesOfItWhenTheClockWasWrong) {
    MakeWorld();
    // Two rounds, so that the tables hold rows from before and after the regatta's start.
    AskEverything(0);
    now += std::chrono::hours(9);  // when the regatta begins
    AskEverything(0);
    EachCell([this](const std::string& table, const char* column, const char* text) {
        // A cell doesn't say what it holds, so each number is read as milliseconds, seconds,
        // minutes and hours in turn. What then lands within 40 days of now is taken for a moment,
        // and its table and column must be registered. Text that doesn't begin with a number gives
        // 0, which is 1970 and far away.
        const double number = strtod(text, nullptr), minute = 60'000;
        for (const double unit : {1.0, 1000.0, minute, 60 * minute}) {
            const double away = std::abs(number * unit - double(now.time_since_epoch().count()));
            if (away > 60 * 24 * 40 * minute) continue;
            EXPECT_TRUE(base::Registry<StoredMoment>::Find(table + "." + column)) << table << "." << column;
        }
    });
}

// A game that has ended before it knew asks anew when it is back, under another id. What it owes or is owed counts
// once.
TEST_F(Repeats, ADeedThatIsAskedForAnewCountsOnce) {
    // A session, a place for a file, the second of two shirts, and what testers do.
    const std::set<std::string_view> deedsOfTheirOwn{"AuthenticateAdvanced", "UploadFileFromMemory",
                                                     "/vip_coins/ExchangeItem", "/debug/SetCurrency"};
    for (const auto& [path, order, handler] : base::Registry<CallHandler>::All()) {
        if (deedsOfTheirOwn.contains(handler.endpoint->name)) continue;
        // Each deed gets a world of its own, because the one before may have used up what this one
        // needs.
        MakeWorld();
        const HttpRequest request = ExampleOf(path, handler);
        if (request.body.find("regatta") != std::string::npos) now += std::chrono::hours(9);  // when it begins
        // No request id is set here, unlike in SendTwice, so the server has to recognise the deed
        // by what it is about.
        server->Handle(request, now);
        const auto before = State();
        server->Handle(request, now);
        const auto after = State();
        for (const auto& [table, rows] : before)
            EXPECT_EQ(rows, after.at(table)) << handler.endpoint->name << " changes " << table;
    }
}

// What was asked while the clock was wrong counts as asked now. What belongs to a running of an event that lies ahead
// rests until then, as if it had never been asked.
TEST_F(Repeats, AWrongClockDecidesNothing) {
    const base::Moment right = start + std::chrono::days(7) + std::chrono::hours(9);
    // Plays one story on a fresh server: all questions at the right time, then, if there is a
    // glance, all with 10 more points at that other time, then three rounds 0, 2 and 5 days after
    // the right time with 20, 22 and 25 more. Only the three rounds are returned.
    const auto answersAfter = [&](std::optional<base::Moment> glance) {
        StartAnew();
        MakeWorld();
        now = right;
        Ask(anna, Backend::ReadGroup, team);  // all newcomers come
        anna = SignIn("anna0", 41);
        TakePartInCompetition();
        const std::string week = "weeklyleaderboard";
        // The week's end is asked of the server at the right time, so that the score and the
        // question about the boards speak of the same week.
        const int64_t weekEnd = Ask(anna, Backend::GetLeaderboardConfig, std::vector{week})[week].ResetAt;
        Example(anna, Backend::PostScoreToLeaderboard, week, 3, RawJson{fmt::format(R"({{"weekEnd":{}}})", weekEnd)});
        GetLeaderboardsInput boards{{"PlayersWeekly", "PlayersWorld"}};
        boards.joinedPeriodsParams[week].endTimeOfLastJoinedPeriod = weekEnd;
        Example(anna, Backend::GetLeaderboards, boards);
        // Versions noted in an earlier story would otherwise stay, as AskEverything doesn't
        // overwrite them.
        periods.clear();
        AskEverything(0);
        if (glance) {
            now = *glance;
            // The simulated clock goes to the glance as well, and must be reset before the rounds
            // that follow.
            base::Clock::Simulate(now);
            AskEverything(10);
            base::Clock::Reset();
        }
        std::vector<std::map<std::string, std::string>> answers;
        for (const int day : {0, 2, 5}) {
            now = right + std::chrono::days(day);
            answers.push_back(AskEverything(20 + day));
        }
        return answers;
    };
    // Two stories to measure by: in one the extra questions were asked at the right time, in the
    // other not at all. A field may agree with either, since what belongs to a running that lies
    // ahead rests, while everything else counts as asked now.
    const auto asked = answersAfter(right), neverAsked = answersAfter({});
    const base::Moment in2010 = std::chrono::sys_days(std::chrono::year(2010) / 1 / 1);
    for (const base::Moment glance :
         {right + std::chrono::days(1), right + std::chrono::days(21), right + std::chrono::days(365), in2010}) {
        const auto answers = answersAfter(glance);
        for (size_t i = 0; i < answers.size(); i++) {
            for (const auto& [name, answer] : answers[i]) {
                // Not const, as looking up a place that is absent adds a null there; a field that
                // neither story knows therefore fails unless it is null itself.
                auto expected = FieldsOf(name, asked[i].at(name));
                auto alternative = FieldsOf(name, neverAsked[i].at(name));
                for (const auto& [place, value] : FieldsOf(name, answer)) {
                    const bool isAsExpected = value == expected[place] || value == alternative[place];
                    EXPECT_TRUE(isAsExpected) << name << place << " is " << value << " instead of " << expected[place]
                                              << " after " << std::chrono::floor<std::chrono::days>(glance - right);
                }
            }
        }
    }
}

TEST_F(Repeats, EveryCallIsAnsweredAsBeforeAndChangesNothingMore) {
    for (const auto& [path, order, handler] : base::Registry<CallHandler>::All()) {
        MakeWorld();
        const HttpRequest example = ExampleOf(path, handler);
        if (example.body.find("regatta") != std::string::npos) now += std::chrono::hours(9);  // when it begins
        SendTwice(path, example);
    }
    for (const auto& [name, order, handler] : base::Registry<FormHandler>::All()) {
        MakeWorld();
        SendTwice(name, FormFor(name));
    }
    for (const RPC::CommandInfo& command : RPC::AllCommands()) {
        MakeWorld();
        SendTwice(std::string(command.name), BatchFor(command));
    }
    // These routes lead to the calls, forms and commands that the loops above have sent already.
    const std::string doors[] = {std::string("POST ") + BrainCloudConstants::DispatcherPath,
                                 std::string("POST ") + FormPost::Path, std::string("PUT ") + RPC::BatchPath};
    for (const auto& [name, order, route] : base::Registry<Route>::All()) {
        if (name.starts_with("GET ") || name.starts_with("HEAD ") || std::ranges::count(doors, name) > 0) continue;
        MakeWorld();
        // A new route that is neither GET nor HEAD stops the test here until MakeWorld puts a
        // request for it into others.
        ASSERT_TRUE(others.contains(name)) << name << " needs an example";
        SendTwice(name, others.at(name));
    }
}

}  // namespace
}  // namespace Zelk::server

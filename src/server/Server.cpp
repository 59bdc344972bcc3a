/*
 * Answers requests and operator commands against one database, one at a time. Handle finds the
 * route and passes its handler to Answer, which takes the turn, follows the clock, opens a
 * transaction, runs the handler with a Call and commits; an exception skips the commit and becomes
 * a reply. Do takes the same path for other work but lets exceptions through, and Operate builds
 * on it. Tables, routes, commands and hooks come from registries, so a new one needs no change
 * here.
 */
#include "server/Server.h"

#include "base/File.h"
#include "protocol/backend/Files.h"
#include "server/Handlers.h"

#include <fmt/format.h>

#include <charconv>
#include <cstring>

namespace Zelk::server {

namespace {

GameSettings ReadSettings(const std::filesystem::path& dataFolder) {
    const auto file = dataFolder / "settings/Game.json";
    const auto text = base::ReadFile(file);
    if (!text) throw base::NotFound("the server cannot read " + file.string());
    return JsonConvertExtensions::DeserializeObject<GameSettings>(*text);
}

// A key that ends in a slash fits the paths below it, any other key only its own path. An exact
// key is never shorter than a prefix that fits too, so it wins. Without a '?', find returns npos
// and substr keeps the whole path. Null means that nothing fits.
const Route* RouteFor(const HttpRequest& request) {
    const std::string wanted = request.method + " " + request.path.substr(0, request.path.find('?'));
    const Route* found = nullptr;
    // They are sorted, so the last one that fits is the longest.
    for (const auto& [key, order, route] : base::Registry<Route>::All()) {
        if (key == wanted || (key.ends_with('/') && wanted.starts_with(key))) found = &route;
    }
    return found;
}

Words ArgumentsFor(const OperatorCommand& command, const Words& words) {
    // "PLAYER ITEM AMOUNT" has two blanks, so most is 3, and without a bracket least is 3 too.
    // Each '[' marks one argument that may be left out.
    const size_t most = command.arguments.empty() ? 0 : 1 + size_t(std::ranges::count(command.arguments, ' '));
    const size_t least = most - size_t(std::ranges::count(command.arguments, '['));
    Words arguments(words.begin() + 1, words.end());
    if (arguments.size() < least || (most == 0 && !arguments.empty())) {
        throw base::BadData(fmt::format("it must be: {} {}", words[0], command.arguments));
    }
    // Surplus words join the last argument, from the back: with most = 1, {"a", "b", "c"} becomes
    // {"a", "b c"}, then {"a b c"}. Words for a command that takes none were refused above, so
    // there are two to join whenever this runs.
    for (; arguments.size() > most; arguments.pop_back()) arguments[arguments.size() - 2] += " " + arguments.back();
    return arguments;
}

}  // namespace

std::filesystem::path ServerOptions::FileIn(const std::filesystem::path& folder, EnvType environment) {
    return folder / "server" / (base::ToText(environment) + ".db");
}

// Members are initialised in the order of the header, so missing settings throw before the
// database is constructed.
Server::Server(ServerOptions options)
    : _options(std::move(options)), _settings(ReadSettings(_options.dataFolder)), _db(_options.file) {
    CreateTables();
}

void Server::CreateTables() {
    Database::Transaction transaction(_db);
    _db.Run("CREATE TABLE IF NOT EXISTS created_tables (name TEXT PRIMARY KEY)");
    auto steps = base::Registry<Tables>::All();
    std::ranges::sort(steps, [](const auto& one, const auto& other) {  // "teams 2" before "teams 10"
        return strverscmp(one.key.c_str(), other.key.c_str()) < 0;
    });
    for (const auto& [name, order, tables] : steps) {
        // The insert changes a row only for a name that is new to this file, so each step runs
        // once. Editing the SQL of a step does nothing for files that already have it; a change
        // needs a step with a new name.
        if (_db.Run("INSERT OR IGNORE INTO created_tables (name) VALUES (?)", name)) _db.RunAll(tables.sql);
    }
    transaction.Commit();
    // What a killed server has left in the log beside the file. So a copy of the file alone is at most as old as the
    // start.
    base::Guard([this] { _db.RunAll("PRAGMA wal_checkpoint(TRUNCATE)"); });  // a full disk has no room for that
}

base::Moment Server::FollowClock(base::Moment now) {
    const bool isFirst = _latest < base::Clock::FirstRelease;
    if (isFirst) _latest = base::Moment(std::chrono::milliseconds(_db.Number("SELECT max(last_active) FROM accounts")));
    if (!base::Clock::HasDate()) {  // then the file may know a later moment than the process does
        base::Clock::GoOnFrom(_latest);
        now = std::max(now, _latest);
    }
    constexpr std::chrono::minutes mostOvertaken(1);  // by requests that have waited for their turn
    // With _latest at 12:00:00, a request of 11:59:30 has merely waited and leaves _latest alone.
    // One of 11:58:30 means that the clock was set back: stored moments are put right, and _latest
    // goes back too.
    const bool isSetBack = now < _latest - mostOvertaken;
    if (isFirst || isSetBack) PutMomentsRight(now);  // it may also have been put right while no server ran
    _latest = isSetBack ? now : std::max(_latest, now);
    return now;
}

void Server::PutMomentsRight(base::Moment now) {
    Database::Transaction transaction(_db);
    // Each column gets both bounds in its own unit: the same moment is 1,700,000,000 for one in
    // seconds and 1,700,000,000,000 for one in milliseconds.
    for (const auto& [column, order, moment] : base::Registry<StoredMoment>::All())
        _db.RunAll(moment.putRight, base::Clock::FirstRelease.time_since_epoch() / moment.unit,
                   now.time_since_epoch() / moment.unit);
    transaction.Commit();
}

std::string Server::SenderOf(const HttpRequest& head, base::Moment now) {
    const HttpReply sender = Answer(head, now, [](Call& call) { return HttpReply{200, call.Sender()}; });
    return sender.Succeeded() ? sender.body : "";
}

std::optional<HttpReply> Server::Refuse(const HttpRequest& head, size_t length, base::Moment now) {
    if (length > LongestBodyOf(head.method, head.path)) return HttpReply{413, "the request is too long"};
    const Route* route = RouteFor(head);
    // Status 0 stands for no refusal. An address without a route passes here and gets its 404 from
    // Handle.
    const HttpReply refusal = route && route->refuse ? Answer(head, now, route->refuse) : HttpReply();
    return refusal.status == 0 ? std::nullopt : std::optional(refusal);
}

HttpReply Server::Handle(const HttpRequest& request, base::Moment now) {
    if (request.body.size() > LongestBodyOf(request.method, request.path)) return {413, "the request is too long"};
    const Route* route = RouteFor(request);
    if (!route) return {404, "there is nothing at this address"};
    return Answer(request, now, route->answer, Answers::NameOf(request));
}

HttpReply Server::Answer(const HttpRequest& request, base::Moment now, HttpReply (*answer)(Call& call),
                         const std::string& name) {
    try {
        const std::lock_guard turn(_turn);
        if (const HttpReply* before = _answers.Find(name)) return *before;
        now = FollowClock(now);
        // Counted after FollowClock, so that moments put right there do not make a mere question
        // look like a change.
        const int64_t changes = _db.AllChanges();
        Database::Transaction transaction(_db);
        Call call(*this, request, now);
        HttpReply reply = answer(call);
        transaction.Commit();
        // Kept only after the commit, so a reply is never repeated for changes that were not
        // stored. A request that changed nothing is worked out afresh when it comes again.
        if (_db.AllChanges() != changes) _answers.Keep(name, reply);
        return reply;
    } catch (const Refusal& refusal) {
        return refusal.reply;
    } catch (const BackendError& error) {
        return {error.Status, Envelope::OfServiceFailure(error)};
    } catch (const base::BadData& error) {
        return {400, Envelope::OfServiceFailure({400, BrainCloudError::NoReason, error.what()})};
    } catch (const std::exception& error) {
        // The cause goes to the log alone; the client learns only that the server has failed.
        base::LogError("The server has failed at a {}: {}", request.method, error.what());
        return {500, Envelope::OfServiceFailure({500, BrainCloudError::Unknown, "the server has failed"})};
    }
}

// The turn is a plain mutex, so the work must not call Handle, Operate or Do of the same server:
// it would wait for itself.
void Server::Do(base::Moment now, const std::function<void(Call&)>& work) {
    const HttpRequest none;
    const std::lock_guard turn(_turn);
    now = FollowClock(now);
    Database::Transaction transaction(_db);
    Call call(*this, none, now);
    work(call);
    transaction.Commit();
}

std::string Server::Operate(const std::vector<std::string>& words, base::Moment now) {
    const OperatorCommand* command = words.empty() ? nullptr : base::Registry<OperatorCommand>::Find(words[0]);
    if (!command) throw base::BadData("the server has no such command; these it has:\n" + OperatorHelp());
    std::string told;
    Do(now, [&](Call& call) { told = command->run(call, ArgumentsFor(*command, words)); });
    return told;
}

std::string Server::OperatorHelp() {
    std::string help;
    for (const auto& [name, order, command] : base::Registry<OperatorCommand>::All()) {
        help += fmt::format("  {:34} {}\n", fmt::format("{} {}", name, command.arguments), command.help);
    }
    return help;
}

// Hooks run inside the caller's transaction. One that throws stops those after it, and the
// exception goes on to the caller.
void RunHooks(PlayerMoment moment, Call& call, const std::string& profileId) {
    for (const auto& item : base::Registry<PlayerHook>::All()) {
        if (item.entry.moment == moment) item.entry.run(call, profileId);
    }
}

int WholeNumber(const std::string& word) {
    int number = 0;
    const auto [end, error] = std::from_chars(word.data(), word.data() + word.size(), number);
    // "12a" stops early, "" holds no digits and 99999999999 does not fit an int; all three throw.
    // "-5" passes, so callers check the range themselves.
    if (error != std::errc() || end != word.data() + word.size())
        throw base::BadData("'" + word + "' is no whole number");
    return number;
}

}  // namespace Zelk::server

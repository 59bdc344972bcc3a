/*
 * Asks each registered call whose sample has a periodVersion about the events of three kinds, with
 * a start on each of seventeen days, and checks that the reply is about that very running or about
 * none. The events and stages come from the server's own tables and the questions from the
 * registry, so a new call or event takes part without a change here. AnsweredFor boils a reply
 * down to one version number, which the loops compare.
 */
#include "base/Json.h"
#include "config/tables/Events.h"
#include "server/tables/GameTables.h"
#include "support/server/ServingTeams.h"

#include <nlohmann/json.hpp>

namespace Zelk::server {

// Every question that names a running of an event, whichever feature it belongs to.
class QuestionsAboutPeriods : public ServingTeams {
protected:
    // The version that the reply is about; 0 if it was refused.
    int AnsweredFor(const std::string& path, base::Json body) {
        const auto reply = server->Handle(
            {.path = path, .body = body.dump(), .headers = {{BrainCloudConstants::SessionHeader, anna.sessionId}}},
            now);
        int version = 0;
        bool tellsWhetherItIsOver = false;
        const base::Json fields = base::ParseJson(reply.body).flatten();
        // Flattened, a reply is a list of paths, so looking at their endings finds the field at
        // any depth.
        for (const auto& [place, value] : fields.items()) {
            if (place.ends_with("/currentPeriod/versionId")) version = value;
            tellsWhetherItIsOver |= place.ends_with("/isFinal");
        }
        EXPECT_TRUE(version == 0 || tellsWhetherItIsOver) << path << reply.body;
        return version;
    }

    std::vector<std::string> events, stages;
};

TEST_F(QuestionsAboutPeriods, AreAnsweredForNoOther) {
    Do([&](Call& call) {
        const IConfig& tables = GameTables::Of(call);
        const auto note = [this](const auto& table) {
            for (const auto& [uid, row] : table) events.push_back(uid);
        };
        note(tables.Get<CompetitionGameEventConfig>());
        note(tables.Get<RaceGameEventConfig>());
        note(tables.Get<TeamCoopGameEventConfig>());
        for (const auto& [uid, stage] : tables.Get<RaceStageConfig>()) stages.push_back(uid);
    });
    // Each version asked for begins at eight o'clock UTC and the clock stands at nine: today's has
    // been on for an hour, tomorrow's is 23 hours away.
    const auto eightOClock = std::chrono::floor<std::chrono::days>(now) + std::chrono::hours(8);
    now = eightOClock + std::chrono::hours(1);
    anna = Player("Anna");
    int questions = 0;
    for (const auto& [path, order, handler] : base::Registry<CallHandler>::All()) {
        base::Json body = base::ParseJson(handler.sample());
        if (!body.contains("periodVersion")) continue;
        questions++;
        body["league"] = "Silver";
        int answers = 0;
        for (const std::string& uid : events) {
            body["eventId"] = body["eventUid"] = uid;
            // A call without a stage still needs one round, which the single empty string gives.
            for (const std::string& stage : body.contains("stageId") ? stages : std::vector<std::string>{""}) {
                if (!stage.empty()) body["stageId"] = stage;
                for (int day = -8; day <= 8; day++) {
                    // A version is its start in minutes since 1970: day 1 gives 1440 more than day
                    // 0.
                    const int version =
                        int((eightOClock + std::chrono::days(day)).time_since_epoch() / std::chrono::minutes(1));
                    body["periodVersion"] = version;
                    const int answered = AnsweredFor(path, body);
                    answers += answered != 0;
                    if (day > 0) {
                        EXPECT_EQ(answered, 0) << path << " " << uid << ": it has yet to begin";
                    }
                    if (answered != 0) {
                        EXPECT_EQ(answered, version) << path << " " << uid << " " << day;
                    }
                }
            }
        }
        // A call that refused everything would pass the checks above, so at least one answer is
        // needed.
        EXPECT_GT(answers, 0) << path;
    }
    EXPECT_GE(questions, 8);
}

}  // namespace Zelk::server

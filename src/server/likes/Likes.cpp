// Who likes which sight or photo.
#include "base/Hash.h"
#include "server/rpc/RpcHandlers.h"

#include <nlohmann/json.hpp>

namespace Zelk::server {

// Stores one row for each content and player who likes it, and reports for the asked contents
// which ones the caller likes and how many likes they have. The count adds a made-up base to the
// stored rows.
SERVER_TABLES("likes", R"(
    CREATE TABLE likes (content_uid TEXT NOT NULL, profile_id TEXT NOT NULL REFERENCES accounts ON DELETE CASCADE,
        PRIMARY KEY (content_uid, profile_id));
)");
GOES_ALONG(likes, profile_id);

namespace {

int64_t MadeUpLikes(Call& call, const std::string& contentUid) {
    constexpr int fewest = 40, most = 900;
    // The base depends only on the seed and the uid, so a content shows the same one at each
    // request.
    const std::string hash = base::Hash(fmt::format("{} {}", call.Settings().populationSeed, contentUid));
    // The remainder is 0 to 859, so the base runs from 40 to 899. The digits 000003e8 are 1000,
    // which leaves 140 and gives 180.
    return fewest + std::stoll(hash.substr(0, 8), nullptr, 16) % (most - fewest);
}

base::Json GetAllLikeInfo(Call& call, const base::Json& parameters) {
    base::Json liked = base::Json::array(), counts = base::Json::object();
    for (const std::string& uid : TextsOf(parameters, "content_uids")) {
        // An aggregate without GROUP BY yields a row even if nobody likes the content, so the
        // result can be dereferenced.
        const Row likes =
            *call.db.First("SELECT count(*), sum(profile_id = ?) FROM likes WHERE content_uid = ?", call.Sender(), uid);
        counts[uid] = MadeUpLikes(call, uid) + likes.Long(0);
        if (likes.Long(1) > 0) liked.push_back(uid);
    }
    return {{"data", {{"like_info", liked}, {"like_count", counts}}}};
}

base::Json StoreLikeState(Call& call, const base::Json& parameters) {
    for (const std::string& uid : TextsOf(parameters, "new_likes")) {
        call.db.Run("INSERT OR IGNORE INTO likes (content_uid, profile_id) VALUES (?, ?)", uid, call.Sender());
    }
    // This runs after the likes, so a uid in both lists ends up not liked.
    for (const std::string& uid : TextsOf(parameters, "new_dislikes")) {
        call.db.Run("DELETE FROM likes WHERE content_uid = ? AND profile_id = ?", uid, call.Sender());
    }
    return base::Json::object();
}

}  // namespace

FORM_REQUEST("poi.getAllLikeInfo", GetAllLikeInfo);
FORM_REQUEST("poi.storeLikeState", StoreLikeState);

}  // namespace Zelk::server

/*
 * Keeps the like state of posts on the device and reconciles it with the server in both
 * directions. Like changes the stored state at once and notes the change in _pending;
 * StoreLikeState sends the pending changes in rounds, and GetAllLikeInfo fetches counts, which
 * TakeFromServer merges with the player's own choices. The pending uids are written to Preferences
 * beside the counts, so InitializeByContext can take them up again in the next run.
 */
#include "meta/sights/POILikesManager.h"

#include "backend/forms/RPCFactory.h"
#include "base/Numbers.h"
#include "core/context/Services.h"
#include "core/device/Connectivity.h"
#include "core/device/Preferences.h"
#include "core/log/BDebug.h"
#include "core/states/Finally.h"
#include "meta/sights/POIManager.h"
#include "player/PlayerManager.h"

#include <nlohmann/json.hpp>

#include <climits>
#include <sstream>

namespace Zelk {

SERVICE(POILikesManager);

namespace {

const std::string likeCountPrefix = "like_count_", likedPrefix = "liked_", pendingKey = "pending_likes";

bool WasAccepted(const RPCResponse& reply) {
    return reply.Success && reply.Status == RPC::ResultType::Success && reply.Result &&
           !reply.Result->contains("error");
}

// Nothing unless all of it makes sense.
std::optional<base::OrderedMap<std::string, LikeInfo>> ReadLikes(const base::Json& reply) {
    // Missing parts give nullopt, which GetAllLikeInfo treats as a failure that may be asked
    // again. A part of another type than expected gives an empty or partial map instead, which
    // counts as an answer.
    if (!reply.contains("data")) return std::nullopt;
    base::OrderedMap<std::string, LikeInfo> likes;
    const base::Json& data = reply["data"];
    if (!data.is_object()) return likes;
    if (!data.contains("like_info") || !data.contains("like_count")) return std::nullopt;
    if (!data["like_count"].is_object()) return likes;
    for (const auto& [uid, value] : data["like_count"].items()) {
        const std::string text = value.is_string() ? value.get<std::string>() : value.dump();
        const auto count = base::ToNumber<int64_t>(text);
        if (!count) return std::nullopt;
        // The top is one below INT_MAX, so adding the player's own like in Like or TakeFromServer
        // cannot overflow.
        likes[uid].Count = int(std::clamp<int64_t>(*count, 0, INT_MAX - 1));
    }
    if (!data["like_info"].is_array()) return likes;
    for (const base::Json& uid : data["like_info"]) {
        if (LikeInfo* info = uid.is_string() ? likes.Find(uid.get<std::string>()) : nullptr) info->Liked = true;
    }
    return likes;
}

}  // namespace

void POILikesManager::InitializeByContext(IContext& context) {
    _context = &context;
    _preferences = context.Resolve<Preferences>();
    RestorePending();
    context.Resolve<MessageDispatcher>()->AddListener<OnSyncSavedEvent>(this,
                                                                        [this](const auto&) { StoreLikeState(); });
    Connectivity::Changed.Add(this, [this](bool) { StoreLikeState(); });
    // The counts of a sight that is about to be shown can come behind the curtain.
    context.Resolve<PoiParameterStack>()->EntityPushed.Add(this, [this](const std::string& uid) {
        if (const auto entity = _context->Resolve<POIManager>()->GetEntity(uid))
            GetAllLikeInfo(entity->AllContentUids());
    });
}

LikeInfo POILikesManager::ReadLikeInfoFromLocalStorage(const std::string& contentUid) const {
    const int64_t count = _preferences->GetInt(likeCountPrefix + contentUid, -1);
    if (count < 0) return {};
    return {int(count), _preferences->GetInt(likedPrefix + contentUid) == 1};
}

// --- What the server has not confirmed

void POILikesManager::RestorePending() {
    std::istringstream uids(_preferences->GetString(pendingKey));
    for (std::string uid; uids >> uid;) {
        // Whether a request of the last run arrived is unknown, so the change counts as sent and
        // Like will not drop it.
        _pending[uid] = {.liked = ReadLikeInfoFromLocalStorage(uid).Liked, .wasSent = true};
        _changedThisSession.insert(uid);
    }
}

void POILikesManager::KeepPending() {
    std::string uids;
    for (const auto& [uid, change] : _pending) uids += uid + " ";
    _preferences->SetString(pendingKey, uids);
    _preferences->Save();
}

void POILikesManager::SetLocal(const std::string& contentUid, LikeInfo info) {
    _preferences->SetInt(likeCountPrefix + contentUid, std::max(0, info.Count));
    _preferences->SetInt(likedPrefix + contentUid, info.Liked);
}

LikeInfo POILikesManager::Like(const std::string& contentUid) {
    const LikeInfo before = ReadLikeInfoFromLocalStorage(contentUid);
    const LikeInfo after{std::max(0, before.Count + (before.Liked ? -1 : 1)), !before.Liked};
    const Change* pending = _pending.Find(contentUid);
    // Liking and unliking before anything is sent cancel out, so the entry goes. After sending,
    // the entry stays and its liked is overwritten, because the first choice may have arrived.
    if (pending && !pending->wasSent) {
        _pending.erase(contentUid);
    } else {
        _pending[contentUid].liked = after.Liked;
    }
    _changedThisSession.insert(contentUid);
    SetLocal(contentUid, after);
    // Also saves what SetLocal has just written, as SetLocal does not save by itself.
    KeepPending();
    if (after.Liked) OnLikeEvent(contentUid);
    return after;
}

base::Async<bool> POILikesManager::GetAllLikeInfo(std::vector<std::string> contentUids) {
    std::vector<std::string> asked;
    for (const std::string& uid : contentUids) {
        if (_likesRequestedThisSession.contains(uid)) continue;
        // Marked before the request goes out, so that a second call during the wait does not ask
        // again. A failure takes the marks back.
        _likesRequestedThisSession.insert(uid);
        asked.push_back(uid);
    }
    if (asked.empty()) co_return true;

    auto request = _context->Resolve<RPCService>()->Send(RPCFactory::GetAllLikeInfo(asked));
    const RPCResponse reply = co_await request;
    const auto likes = WasAccepted(reply) ? ReadLikes(*reply.Result) : std::nullopt;
    if (!likes) {
        if (reply.Status != RPC::ResultType::NoInternet) BDebug::LogError(LogCat::Poi, "Error loading poi like info");
        for (const std::string& uid : asked) _likesRequestedThisSession.erase(uid);
        co_return false;
    }
    for (const auto& [uid, told] : *likes) TakeFromServer(uid, told);
    KeepPending();
    Updated();
    co_return true;
}

// What the player has chosen in this run is newer than whatever the server tells.
void POILikesManager::TakeFromServer(const std::string& contentUid, LikeInfo told) {
    const bool liked = ReadLikeInfoFromLocalStorage(contentUid).Liked;
    if (_changedThisSession.contains(contentUid) && liked != told.Liked) {
        // If the server says 10 and not liked, but the player has liked it, then 11 and liked is
        // stored and the choice is queued once more. SetLocal lifts a result of -1 to 0.
        told = {told.Count + (liked ? 1 : -1), liked};
        _pending[contentUid].liked = liked;
    }
    SetLocal(contentUid, told);
}

base::Async<> POILikesManager::StoreLikeState() {
    // A second call returns before the Finally exists, so it cannot clear the flag of the call
    // that is still running.
    if (std::exchange(_isStoring, true)) co_return;
    const Finally done([&] { _isStoring = false; });
    // What is changed meanwhile follows at once.
    while (Connectivity::Reachable && !_pending.empty()) {
        std::vector<std::string> likes, dislikes;
        for (auto& [uid, change] : _pending) {
            (change.liked ? likes : dislikes).push_back(uid);
            // Set before the wait, so that Like overwrites the entry meanwhile instead of erasing
            // it; the lookup after the reply relies on that.
            change.wasSent = true;
        }
        const auto sent = _pending;
        auto request = _context->Resolve<RPCService>()->Send(RPCFactory::StoreLikeState(likes, dislikes));
        const RPCResponse reply = co_await request;
        if (!WasAccepted(reply)) co_return;
        for (const auto& [uid, change] : sent) {
            // A like taken back during the wait differs from what was sent, so it stays and goes
            // out in the next round.
            if (_pending[uid].liked == change.liked) _pending.erase(uid);
        }
        KeepPending();
    }
}

}  // namespace Zelk

/*
 * Fetches the pictures when the service starts and, as long as no reply has been cached, again
 * whenever somebody asks; requests are then met from the cache and topped up with random default
 * pictures.
 */
#include "backend/avatars/BrainCloudAvatarsManager.h"

#include "backend/braincloud/BrainCloudManager.h"
#include "base/Random.h"
#include "config/IConfig.h"
#include "config/tables/Social.h"
#include "core/context/Services.h"
#include "core/device/DefaultAvatars.h"
#include "protocol/backend/Leaderboards.h"

namespace Zelk {

SERVICE(BrainCloudAvatarsManager);

void BrainCloudAvatarsManager::InitializeByContext(IContext& context) {
    _backend = context.Resolve<BrainCloudManager>();
    _config = context.Resolve<IConfig>();
    FetchUserAvatars();
}

base::Async<> BrainCloudAvatarsManager::FetchUserAvatars() {
    if (_cachedResult || !_backend->IsAuthenticated()) co_return;
    const char* board =
        _config->GetDefault<WeeklyLeaderboardConfig>()->DebugMode ? "weeklyleaderboard_debug" : "weeklyleaderboard";
    try {
        const BCFetchUserAvatarsData reply = co_await _backend->Send(Backend::FetchUserAvatars, board);
        // Set before the loop, so that a reply without users also counts as an answer and is not
        // asked for again.
        _cachedResult.emplace();
        for (const BCUserData& user : reply.UserExportDataList.value_or(std::vector<BCUserData>())) {
            _cachedResult->push_back(user.PictureUrl);
        }
    } catch (const BackendError&) {
        // The next one who asks tries again.
    }
}

base::Async<std::vector<std::string>> BrainCloudAvatarsManager::GetNumberOfAvatars(int number) {
    co_await FetchUserAvatars();
    std::vector<std::string> avatars = _cachedResult.value_or(std::vector<std::string>());
    // With 3 cached and 5 wanted, two are drawn, and the same picture may come twice.
    while (std::ssize(avatars) < number) {
        avatars.emplace_back(DefaultAvatars[size_t(base::Random::Shared().Range(0, int(DefaultAvatars.size())))]);
    }
    // With 8 cached and 5 wanted, the first five stay. A negative number gives an empty list.
    avatars.resize(size_t(std::max(number, 0)));
    co_return avatars;
}

}  // namespace Zelk

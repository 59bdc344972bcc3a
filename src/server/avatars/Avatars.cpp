// Faces for screens that show a crowd.
#include "protocol/backend/Leaderboards.h"
#include "server/Handlers.h"
#include "server/accounts/Accounts.h"
#include "server/population/Population.h"

namespace Zelk::server {

static BCFetchUserAvatarsData FetchUserAvatars(Call& call, const BCAvatarsInput& input) {
    constexpr int realFaces = 10, madeUpFaces = 30;
    const Population population(call);
    std::vector<Person> crowd = Accounts::Best(call, realFaces);
    // The best accounts may include the sender, who is not meant to meet his own face in the
    // crowd: with ten found and him among them, nine stay.
    std::erase_if(crowd, [&](const Person& person) { return person.profileId == call.Sender(); });
    // Made-up players become the same Person as real ones and follow them, so one loop below fills
    // the reply for both.
    for (const MadeUpPlayer& player : population.Rivals(input.leaderboardIdSource, madeUpFaces, 0)) {
        crowd.push_back(population.PersonOf(player));
    }
    std::vector<BCUserData> users;
    for (const Person& person : crowd)
        users.push_back({person.profileId, person.name, person.picture, person.SocialSummary()});
    return {std::move(users)};
}
SERVER_CALL(Backend::FetchUserAvatars, FetchUserAvatars);

}  // namespace Zelk::server

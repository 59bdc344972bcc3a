/*
 * Builds the service on Cache.db in the writable folder and can empty it as a whole.
 */
#include "player/database/DbManager.h"

#include "core/context/Services.h"
#include "core/device/GameFacts.h"

namespace Zelk {

SERVICE(DbManager).MadeBy([](IContext& game) {
    return std::make_shared<DbManager>(game.Resolve<GameFacts>()->writableFolder / "Cache.db");
});

void DbManager::DropDatabase() {
    File().Transaction([&] { File().Clear(); });
    // Reached only once the rows are gone; a throw above keeps these as they were.
    _tables.clear();
}

void DbManager::LogNotFoundWarning(std::string_view id) {
    base::LogWarning("No data found in Database{}{}", id.empty() ? "" : " with id: ", id);
}

}  // namespace Zelk

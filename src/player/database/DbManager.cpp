#include "player/database/DbManager.h"

namespace Zelk {

void DbManager::DropDatabase() {
    File().Transaction([&] { File().Clear(); });
    _tables.clear();
}

void DbManager::LogNotFoundWarning(std::string_view id) {
    base::LogWarning("No data found in Database{}{}", id.empty() ? "" : " with id: ", id);
}

}  // namespace Zelk

// All FlatBuffers tables.
#include "Tables.h"

// Built on first use and kept, so the list is not made anew for each input.
static const auto& Tables() {
    static const auto tables = fuzz::TablesIn(Zelk::ConfigTable::Format::Flat);
    return tables;
}

std::vector<std::string> fuzz::Seeds() { return SeedsOf(Tables()); }

void fuzz::Feed(std::string_view bytes) { FeedTable(bytes, Tables()); }

// The record codec, through the rows of all protobuf tables.
#include "Tables.h"

static const auto& Tables() {
    static const auto tables = fuzz::TablesIn(Zelk::ConfigTable::Format::Proto);
    return tables;
}

std::vector<std::string> fuzz::Seeds() { return SeedsOf(Tables()); }

void fuzz::Feed(std::string_view bytes) { FeedTable(bytes, Tables()); }

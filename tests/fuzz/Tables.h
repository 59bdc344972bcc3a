#pragma once

#include "Fuzz.h"

#include "base/Describe.h"
#include "config/ConfigTable.h"

// What the targets that read tables share.
namespace fuzz {

// Something in every field, as deep as the type goes, so that the seeds reach all of a record.
inline void Fill(const base::Type& type, void* value, int depth = 0) {
    using enum base::Kind;
    if (type.kind == String) {
        *static_cast<std::string*>(value) = "a";
    } else if (type.kind == Real) {
        type.SetReal(value, 0.5);
    } else if (type.kind <= Enum) {
        type.SetInteger(value, 1);
    } else if (type.kind == Class) {
        for (const base::Member& member : type.described().Members()) {
            if (member.what == base::Member::What::Field) Fill(*member.type, member.At(value), depth + 1);
        }
    } else if (type.make && depth < 8) {
        Fill(*type.element, type.make(value), depth);
    } else if (type.insert && depth < 8) {
        base::Value key(type.key ? *type.key : base::TypeOf<int>()), element(*type.element);
        Fill(key.GetType(), key.At());
        Fill(*type.element, element.At(), depth);
        type.insert(value, key.At(), element.At());
    }
}

// The table with one such row, named "a".
inline std::shared_ptr<void> FilledRows(const Zelk::ConfigTable& table) {
    auto rows = table.MakeRows();
    Fill(*table.rows, rows.get());
    return rows;
}

// The first byte of an input picks the table that the rest is meant for.
inline const Zelk::ConfigTable& TableOf(std::string_view& bytes, const std::vector<Zelk::ConfigTable>& tables) {
    if (bytes.empty()) throw base::BadData("no table");
    const auto& table = tables[uint8_t(bytes[0]) % tables.size()];
    bytes.remove_prefix(1);
    return table;
}

inline std::vector<Zelk::ConfigTable> TablesIn(Zelk::ConfigTable::Format format) {
    std::vector<Zelk::ConfigTable> tables = Zelk::ConfigTables();
    std::erase_if(tables, [&](const Zelk::ConfigTable& table) { return table.format != format; });
    return tables;
}

inline std::vector<std::string> SeedsOf(const std::vector<Zelk::ConfigTable>& tables) {
    std::vector<std::string> seeds;
    for (const auto& table : tables) seeds.push_back(char(seeds.size()) + table.Write(FilledRows(table).get()));
    return seeds;
}

inline void FeedTable(std::string_view bytes, const std::vector<Zelk::ConfigTable>& tables) {
    const auto& table = TableOf(bytes, tables);
    const std::string written = table.Write(table.Read(bytes).get());
    try {
        Expect(table.Write(table.Read(written).get()) == written, "what was read is written without a loss");
    } catch (const base::BadData&) {
        Expect(false, "what was written can be read");
    }
}

}  // namespace fuzz

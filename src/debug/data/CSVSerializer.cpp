/*
 * Turns records of a described class into separated text and back. Write puts out a row of column
 * kinds, a row of names and then one row for each record. Read finds each field by the name in the
 * second row, so it needs text that was written with IncludeHeaders. The kinds are not checked on
 * reading; the class itself decides how a cell is parsed.
 */
#include "debug/data/CSVSerializer.h"

#include "base/Log.h"
#include "debug/data/ConfigViewUtil.h"

#include <algorithm>

namespace Zelk {

namespace {

// Gives one piece more than there are separators: "a,b," becomes "a", "b" and an empty one. The
// pieces point into the text and must not outlive it.
std::vector<std::string_view> SplitAt(char separator, std::string_view text) {
    std::vector<std::string_view> pieces;
    for (size_t end; (end = text.find(separator)) != text.npos; text.remove_prefix(end + 1)) {
        pieces.push_back(text.substr(0, end));
    }
    pieces.push_back(text);
    return pieces;
}

std::string ColumnKindOf(const base::Type& type) {
    if (type.kind == base::Kind::Bool) return "Bool";
    if (type.kind == base::Kind::Integer || type.kind == base::Kind::Real) return "Number";
    // An optional string counts as a string, but an optional of anything else is an "Object".
    if (type.kind == base::Kind::Optional && type.element->kind == base::Kind::String) return "String";
    return type.kind == base::Kind::String ? "String" : "Object";
}

std::string WriteCell(const base::Type& type, const void* value) {
    if (type.kind == base::Kind::Bool) return type.Integer(value) ? "1" : "0";
    // An optional without a value becomes an empty cell.
    if (type.get && !type.get(value)) return "";
    return ConfigViewUtil::ToViewString(type, value);
}

void ReadCell(std::string_view cell, const base::Type& type, void* value) {
    const std::string kind = ColumnKindOf(type);
    // All quotes at both ends are dropped, however many there are. For an optional, make supplies
    // the string inside it that is written to.
    if (kind == "String") {
        while (cell.starts_with('"')) cell.remove_prefix(1);
        while (cell.ends_with('"')) cell.remove_suffix(1);
        *static_cast<std::string*>(type.make ? type.make(value) : value) = cell;
    } else if (kind == "Bool" && (cell == "0" || cell == "1")) {
        type.SetInteger(value, cell == "1");
    } else if (kind == "Number" && cell.empty()) {
        // An empty cell of a number reads as 0, while an empty one of a Bool is an error.
        ConfigViewUtil::FromViewString("0", type, value);
    } else if (kind == "Bool" || !ConfigViewUtil::FromViewString(cell, type, value)) {
        throw base::BadData(fmt::format("Can't parse {} to type: {}", cell, type.Name()));
    }
}

}  // namespace

std::string CSVSerializer::Write(const base::Class& type, const std::vector<const void*>& records) const {
    std::vector<base::Member> columns = type.Members();
    std::erase_if(columns, [](const base::Member& member) { return member.what != base::Member::What::Field; });
    // Moves EditorItemName to the end and keeps the others in their order: Id, EditorItemName,
    // Coins become Id, Coins, EditorItemName.
    std::ranges::stable_partition(columns,
                                  [](const auto& column) { return column.name != std::string_view("EditorItemName"); });

    std::string text;
    const auto addRow = [&](auto cellOf) {
        for (const base::Member& column : columns) {
            const std::string cell = cellOf(column);
            // Cells are not escaped, so a separator inside one would shift the columns on reading.
            // This check covers the header rows too.
            if (cell.find_first_of({_settings.CellSeparator, _settings.RowSeparator}) != cell.npos) {
                throw base::BadData(fmt::format("a cell of {} holds a separator: {}", column.name, cell));
            }
            // The last cell gets a separator as well, so on reading each row ends with one empty
            // cell more, and so does the row of names.
            text += cell + _settings.CellSeparator;
        }
        text += _settings.RowSeparator;
    };
    if (_settings.IncludeHeaders) {
        addRow([](const base::Member& column) { return ColumnKindOf(*column.type); });
        addRow([](const base::Member& column) { return column.name; });
    }
    for (const void* record : records) {
        addRow([record](const base::Member& column) { return WriteCell(*column.type, column.At(record)); });
    }
    return text;
}

void CSVSerializer::Read(std::string_view text, const base::Class& type, const std::function<void(void*)>& take) const {
    // An error ends the reading at that row, but the records before it have already been handed
    // out.
    base::Guard([&] {
        const auto rows = SplitAt(_settings.RowSeparator, text);
        if (rows.size() < 2) throw base::BadData("the text has no row with the names of its columns");
        const auto names = SplitAt(_settings.CellSeparator, rows[1]);
        for (const std::string_view row : std::span(rows).subspan(2)) {
            // The text ends with a row separator, which leaves an empty piece behind it.
            if (row.empty()) continue;
            const auto cells = SplitAt(_settings.CellSeparator, row);
            // More cells would reach past the names. Fewer are accepted, and the fields without a
            // cell stay as the new record has them.
            if (cells.size() > names.size()) throw base::BadData("a row has more cells than there are columns");
            // Each record lasts for one turn of the loop, so the receiver must copy or move out
            // what it wants to keep.
            const base::Value record(type.type);
            for (size_t i = 0; i < cells.size(); i++) {
                const base::Member* field = type.Find(names[i]);
                // A column that the class does not know is skipped, and so is a field whose number
                // is 0.
                if (field && field->number != 0) ReadCell(cells[i], *field->type, field->At(record.At()));
            }
            take(record.At());
        }
    });
}

}  // namespace Zelk

#pragma once

#include "base/Type.h"
#include "config/ConfigDict.h"
#include "config/FlatTable.h"

#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace Zelk {

// A table as files and servers know it. The name is that of the rows, after "FB" if the format is FlatBuffers.
struct ConfigTable {
    enum class Format { Flat, Proto };

    std::string name;
    Format format;
    const base::Type* rows;  // ConfigDict<T>::Rows
    RepeatedRow repeated = RepeatedRow::Refuse;

    const base::Type& Row() const { return *rows->element->element; }

    // Throws BadData for what is no such table.
    std::shared_ptr<void> Read(std::string_view bytes) const;
    std::string Write(const void* rows) const;
    std::shared_ptr<void> MakeRows() const;
};

// All tables that the game server keeps up to date, apart from the texts, in the order in which they are loaded.
const std::vector<ConfigTable>& ConfigTables();
// What tells where the assets of this very build are. No server replaces these; they are read by their names.
const std::vector<ConfigTable>& LocalConfigTables();
// Also knows the texts, of which each language has a table of its own: "FBTextConfig-EN".
std::optional<ConfigTable> FindConfigTable(std::string_view name);

// The name of the table with such rows: "BoosterConfig", "FBSystemConfig". Empty if the game has none.
std::string GetKey(const std::type_info& row);
template <class T>
std::string GetKey() {
    return GetKey(typeid(T));
}

}  // namespace Zelk

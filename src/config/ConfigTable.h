#pragma once

#include "base/Type.h"
#include "config/ConfigDict.h"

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

    const base::Type& Row() const { return *rows->element->element; }

    // Throws BadData for what is no such table.
    std::shared_ptr<void> Read(std::string_view bytes) const;
    std::string Write(const void* rows) const;
    std::shared_ptr<void> MakeRows() const;
};

// All tables of the game, in the order in which they are loaded.
const std::vector<ConfigTable>& ConfigTables();
// Also knows the texts, of which each language has a table of its own: "FBTextConfig-EN".
std::optional<ConfigTable> FindConfigTable(std::string_view name);

}  // namespace Zelk

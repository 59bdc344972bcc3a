#pragma once

#include "base/Describe.h"

#include <functional>

namespace Zelk {

struct CSVSettings {
    char CellSeparator = ';', RowSeparator = '\n';
    bool IncludeHeaders = true;  // the kinds of the columns, then their names; without them it cannot be read back
};

// Described records as rows of a spreadsheet. Truth is 1 or 0, numbers and texts stand as they are, all else is JSON.
class CSVSerializer {
public:
    explicit CSVSerializer(CSVSettings settings = {}) : _settings(settings) {}

    // Cells are never quoted, so one that holds a separator throws BadData.
    template <class T>
    std::string Serialize(const std::vector<T>& records) const {
        std::vector<const void*> untyped;
        for (const T& record : records) untyped.push_back(&record);
        return Write(base::ClassOf<T>(), untyped);
    }

    // Fills the fields that have a number on the wire, by the names in the second row. The first mistake is logged and
    // ends the reading; the rows before it are returned.
    template <class T>
    std::vector<T> Deserialize(std::string_view text) const {
        std::vector<T> records;
        Read(text, base::ClassOf<T>(), [&](void* record) { records.push_back(std::move(*static_cast<T*>(record))); });
        return records;
    }

private:
    std::string Write(const base::Class& type, const std::vector<const void*>& records) const;
    void Read(std::string_view text, const base::Class& type, const std::function<void(void*)>& take) const;

    CSVSettings _settings;
};

}  // namespace Zelk

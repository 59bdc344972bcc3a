#pragma once

#include "base/Registry.h"
#include "config/ConfigTable.h"

// Tells the rows and the format of a table that ConfigTable.cpp names. Each topic has a file of its own, since a table
// takes a second to compile.
#define CONFIG_TABLE(Format, Row) REGISTER(::Zelk::CatalogEntry, #Row, {::Zelk::CatalogEntry::Format<Row>})

namespace Zelk {

struct CatalogEntry {
    ConfigTable (*make)();

    template <class T>
    static ConfigTable Proto() {
        return {std::string(base::ClassOf<T>().Name()), ConfigTable::Format::Proto,
                &base::TypeOf<typename ConfigDict<T>::Rows>()};
    }
    template <class T>
    static ConfigTable Flat() {
        const ConfigTable table = Proto<T>();
        return {"FB" + table.name, ConfigTable::Format::Flat, table.rows};
    }
    // A flat one that passes over a repeated row.
    template <class T>
    static ConfigTable Greedy() {
        ConfigTable table = Flat<T>();
        table.repeated = RepeatedRow::Skip;
        return table;
    }
};

}  // namespace Zelk

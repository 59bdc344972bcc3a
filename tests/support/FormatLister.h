/*
 * Writes the layout of saved records as text, so that a change of a field's number, name or type
 * shows as a changed line. List starts at one class; Add and Form call each other until the
 * classes reached through fields and bases are in the map, which also sorts them by name.
 */
#pragma once

#include "base/Describe.h"

#include <fmt/format.h>

#include <map>

namespace support {

// Lists every record that a class can reach, in the form of player/save_format.txt.
class FormatLister {
public:
    // A name with empty text counts as listed already, so Add passes over it and List prints
    // nothing for it.
    explicit FormatLister(const std::vector<std::string>& leftOut = {}) {
        for (const std::string& name : leftOut) _records[name];
    }

    std::string List(const base::Class& root) {
        Add(root);
        std::string text;
        for (const auto& [name, lines] : _records) text += lines;
        return text;
    }

private:
    void Add(const base::Class& record) {
        const std::string name(record.Name());
        // The name is entered before the fields are read, so that a record that contains itself
        // does not recurse forever.
        if (!_records.emplace(name, "").second) return;
        std::string lines = "\n" + name;
        if (record.NumberInBase()) lines += fmt::format(" in {} {}", record.Base()->Name(), record.NumberInBase());
        lines += "\n";
        for (const auto& field : record.OwnFields()) {
            lines += fmt::format("    {} {} {}\n", field.number, field.name, Form(*field.type, field.isPairs));
        }
        _records[name] = lines;
        if (record.Base()) Add(*record.Base());
    }

    std::string Form(const base::Type& type, bool isPairs) {
        using base::Kind;
        switch (type.kind) {
        case Kind::Bool:
            return "bool";
        case Kind::Integer:
            return fmt::format("{}int{}", type.isSigned ? "" : "u", type.size * 8);
        case Kind::Real:
            return type.size == 4 ? "float" : "double";
        case Kind::String:
            return "text";
        case Kind::Class:
            Add(type.described());
            return std::string(type.described().Name());
        case Kind::List:
            return "list<" + Form(*type.element, isPairs) + ">";
        case Kind::Map:
            return fmt::format("{}<{},{}>", isPairs ? "pairs" : "map", Form(*type.key, false),
                               Form(*type.element, isPairs));
        case Kind::Optional:
        case Kind::Pointer:
            // Both look like the bare element, so a change from one to the other does not show in
            // the list.
            return Form(*type.element, isPairs);
        default:
            // Keeps what follows the last colon or dot. Without either, npos + 1 is 0 and the
            // whole name stays.
            return type.Name().substr(type.Name().find_last_of(":.") + 1);
        }
    }

    std::map<std::string, std::string> _records;
};

}  // namespace support

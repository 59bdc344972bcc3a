// Writes the C++ records of a FlatBuffers schema: plain structs with a description, which is all that the game sees.
//     schema Match3.bfbs folder      makes folder/Match3.h and folder/Match3.cpp
#include "base/Error.h"
#include "base/File.h"

#include <flatbuffers/reflection_generated.h>
#include <fmt/format.h>

#include <algorithm>
#include <filesystem>
#include <iostream>
#include <map>
#include <set>

namespace {

using reflection::BaseType;
using reflection::Field;
using reflection::Object;

// Turns the tables declared in one schema file into the text of a header and a source file.
// Declare collects structs, descriptions and includes, and Write then joins them. The schema is
// held by reference and its objects by pointer, so its bytes must outlive the writer.
class Writer {
public:
    Writer(const reflection::Schema& schema, std::string name) : _schema(schema), _name(std::move(name)) {}

    std::string header, source;

    void Write() {
        // All tables have to be declared before any text is joined, because _spaces and _includes
        // fill up along the way.
        for (const Object* object : *_schema.objects()) Declare(object);
        std::string structs, described;
        for (const auto& [space, one] : _spaces) {
            structs += fmt::format("\nnamespace {0} {{\n{1}\n}}  // namespace {0}\n", space, one.structs);
            described += fmt::format("\nnamespace {0} {{\n\n{1}\n}}  // namespace {0}\n", space, one.described);
        }
        header = fmt::format("// Made from {}.fbs.\n#pragma once\n\n#include \"base/Describe.h\"\n", _name);
        for (const std::string& other : _includes) header += fmt::format("#include \"config/tables/{}.h\"\n", other);
        header += "\n#include <optional>\n#include <string>\n#include <vector>\n" + structs;
        source = fmt::format("// Made from {0}.fbs.\n#include \"config/tables/{0}.h\"\n{1}", _name, described);
    }

private:
    // The bare name of the file that declares the table, which tells own tables from included
    // ones: "//tables/Events.fbs" gives "Events".
    static std::string FileOf(const Object* object) {
        return std::filesystem::path(object->declaration_file()->str()).stem().string();
    }

    static std::vector<const Field*> FieldsOf(const Object* object) {
        std::vector<const Field*> fields;
        for (const Field* field : *object->fields()) {
            if (!field->deprecated()) fields.push_back(field);
        }
        // A binary schema keeps fields sorted by name; the id brings back their numbered order,
        // which IsPair relies on too.
        std::ranges::sort(fields, {}, &Field::id);
        return fields;
    }

    const Object* Table(const reflection::Type* type) const { return _schema.objects()->Get(type->index()); }

    // What a list holds: pairs of a key and a value are a map, a table around a list is that list.
    static bool IsPair(const Object* object) {
        auto fields = FieldsOf(object);
        return fields.size() == 2 && fields[0]->name()->str() == "Key" && fields[1]->name()->str() == "Value";
    }
    // FlatBuffers has no vectors of vectors, so a schema wraps the inner one in a table with a
    // single field. Such a wrapper is dropped from the C++ type.
    static bool IsList(const Object* object) {
        auto fields = FieldsOf(object);
        return fields.size() == 1 && fields[0]->type()->base_type() == BaseType::Vector &&
               fields[0]->type()->element() != BaseType::Obj;
    }

    std::string NameOf(const Object* object) {
        // Asking for a name also notes the include it needs, so types from other files should be
        // named through here.
        if (FileOf(object) != _name) _includes.insert(FileOf(object));
        std::string name = object->name()->str();
        for (size_t dot; (dot = name.find('.')) != std::string::npos;) name.replace(dot, 1, "::");
        return name;
    }

    // The base is passed separately because a vector keeps its element's base type in the same
    // Type object: ListOf calls this again with the same type and the element as base.
    std::string TypeOf(const reflection::Type* type, BaseType base) {
        switch (base) {
        case BaseType::Bool:
            return "bool";
        case BaseType::Int:
            return "int";
        case BaseType::Long:
            return "int64_t";
        case BaseType::Float:
            return "float";
        case BaseType::Double:
            return "double";
        case BaseType::String:
            return "std::string";
        case BaseType::Vector:
            return ListOf(type);
        case BaseType::Obj:
            // A table field may be absent from the data, and the optional keeps that apart from an
            // empty record.
            return fmt::format("std::optional<{}>", NameOf(Table(type)));
        default:
            throw base::BadData(_name + ".fbs uses a type that no record has");
        }
    }

    std::string ListOf(const reflection::Type* type) {
        if (type->element() != BaseType::Obj) return fmt::format("std::vector<{}>", TypeOf(type, type->element()));
        const Object* element = Table(type);
        auto fields = FieldsOf(element);
        // A vector of pairs with a string key and an int value becomes
        // base::OrderedMap<std::string, int>.
        if (IsPair(element)) {
            return fmt::format("base::OrderedMap<{}, {}>", TypeOf(fields[0]->type(), fields[0]->type()->base_type()),
                               TypeOf(fields[1]->type(), fields[1]->type()->base_type()));
        }
        // The wrapper's own field is resolved instead, so a vector of wrapped int vectors becomes
        // std::vector<std::vector<int>>.
        if (IsList(element)) return fmt::format("std::vector<{}>", ListOf(fields[0]->type()));
        return fmt::format("std::vector<{}>", NameOf(element));
    }

    // After all that it holds itself.
    void Declare(const Object* object) {
        // The insert stands last, so only tables that will be written are marked. It happens
        // before the fields are walked, which ends the recursion when tables refer to each other
        // in a circle.
        if (FileOf(object) != _name || IsPair(object) || IsList(object) || !_declared.insert(object).second) return;
        std::string fields, described;
        for (const Field* field : FieldsOf(object)) {
            const auto* type = field->type();
            // The base type must be checked as well as the index, since an enum field also has an
            // index, but into another list.
            if (type->index() >= 0 && (type->base_type() == BaseType::Obj || type->element() == BaseType::Obj)) {
                Declare(Table(type));
            }
            // The records start out with zeros or empty values, so any other default would be lost
            // without notice; it stops the run instead.
            if (field->default_integer() != 0 || field->default_real() != 0) {
                throw base::BadData(_name + ".fbs: " + field->name()->str() + " has a default other than 0");
            }
            std::string cpp = TypeOf(type, type->base_type());
            // Type names without a colon are the plain numbers, which need an initial value. Those
            // with one, such as std::string, start out empty by themselves.
            const char* zero = cpp == "bool" ? " = false" : cpp.find(':') == std::string::npos ? " = 0" : "";
            if (field->documentation()) {
                for (const auto* line : *field->documentation()) fields += fmt::format("    //{}\n", line->str());
            }
            fields += fmt::format("    {} {}{};\n", cpp, field->name()->str(), zero);
            // Ids count from 0 and FIELD from 1. The leading comma follows the struct's name, as
            // in DESCRIBE(Row, FIELD(1, Uid), FIELD(2, Goal)).
            described += fmt::format(", FIELD({}, {})", field->id() + 1, field->name()->str());
        }
        std::string full = NameOf(object);
        size_t colon = full.rfind("::");
        // "A::B::Row" is split at the last "::" into the namespace "A::B" and the name "Row".
        std::string space = full.substr(0, colon), name = full.substr(colon + 2);
        Space& into = _spaces[space];
        into.structs += "\n";
        if (object->documentation()) {
            for (const auto* line : *object->documentation()) into.structs += fmt::format("//{}\n", line->str());
        }
        into.structs += fmt::format("struct {} {{\n    DESCRIBED;\n{}}};\n", name, fields);
        into.described += fmt::format("DESCRIBE({}{});\n", name, described);
    }

    struct Space {
        std::string structs, described;
    };

    const reflection::Schema& _schema;
    std::string _name;
    // Rows stand after what they hold, which is in a namespace of a longer name.
    std::map<std::string, Space, std::greater<>> _spaces;
    std::set<std::string> _includes;
    std::set<const Object*> _declared;
};

}  // namespace

int main(int count, char** arguments) try {
    if (count != 3) throw base::BadCall("usage: schema <schema.bfbs> <folder>");
    std::filesystem::path file = arguments[1], folder = arguments[2];
    // The schema is read in place, so these bytes must stay alive until the writer is done.
    auto bytes = base::ReadFile(file);
    if (!bytes) throw base::NotFound("cannot read " + file.string());
    // The name of the .bfbs file must match that of its .fbs file, because only tables declared
    // under that name are written.
    Writer writer(*reflection::GetSchema(bytes->data()), file.stem());
    // Both texts are finished before the first file is written, so a schema that is refused leaves
    // the existing files as they were.
    writer.Write();
    base::WriteFile(folder / (file.stem().string() + ".h"), writer.header);
    base::WriteFile(folder / (file.stem().string() + ".cpp"), writer.source);
} catch (const std::exception& error) {
    std::cerr << error.what() << "\n";
    return 1;
}

#pragma once

#include "base/Describe.h"

#include <nlohmann/json_fwd.hpp>

#include <filesystem>
#include <string>
#include <vector>

namespace base {

using Json = nlohmann::ordered_json;

// Comments are allowed. An error tells the line.
Json ParseJson(std::string_view text, const std::string& source = "");
Json ReadJson(const std::filesystem::path& file);

// Fills described values from JSON. A class is an object, or a list of its fields in order ([10, 20] for a point);
// an enumeration is a name, or several for flags ("Ice, Sand"); an owned pointer may name a subclass as "$type".
// What does not fit is noted with its place ("rows[2].Price: unknown field 'Amuont'") and passed over.
class JsonReader {
public:
    virtual ~JsonReader() = default;

    void Read(const Json& json, const Type& type, void* value);
    template <class T>
    void Read(const Json& json, T& value) {
        Read(json, TypeOf<T>(), &value);
    }

    const std::vector<std::string>& Errors() const { return _errors; }

protected:
    // For those who know more about some types than base does, references above all. True: it is done.
    virtual bool ReadSpecial(const Json&, const Type&, void*) { return false; }
    void Fail(const std::string& what);
    void ReadFields(const Json& json, const Class& type, void* object);

private:
    void ReadValue(const Json& json, const Type& type, void* value);
    void ReadObject(const Json& json, const Class& type, void* object);
    void ReadPointer(const Json& json, const Type& type, void* value);
    std::string _place;
    std::vector<std::string> _errors;
};

// All or nothing: throws BadData with every error, one a line.
template <class T>
void FromJson(const Json& json, T& value);

Json ToJson(const Type& type, const void* value);
void WriteJson(const std::filesystem::path& file, const Json& json);

void ThrowIfAny(const std::vector<std::string>& errors);

template <class T>
void FromJson(const Json& json, T& value) {
    JsonReader reader;
    reader.Read(json, value);
    ThrowIfAny(reader.Errors());
}

}  // namespace base

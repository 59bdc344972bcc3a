/*
 * Fills described values from JSON and turns them back into it. Read asks ReadSpecial first and
 * then ReadValue, which chooses by the kind of the type and comes back to Read for what lies
 * inside. Mistakes do not stop the reading: Fail collects them in _errors, with the place that the
 * At objects on the stack have put together in _place, and ThrowIfAny makes one exception of them.
 * ToJson goes the other way through the same kinds.
 */
#include "base/JsonOrNull.h"

#include "base/File.h"

#include <fmt/format.h>
#include <nlohmann/json.hpp>

#include <algorithm>

namespace base {

namespace {

std::string Shown(const Json& json) {
    // With replace, bytes that are no UTF-8 become a replacement sign; by default dump would throw
    // while a mistake is being told.
    auto text = json.dump(-1, ' ', false, Json::error_handler_t::replace);
    return text.size() > 60 ? text.substr(0, 57) + "…" : text;
}

// A place in the data while it is being read: "rows[2].Price".
class At {
public:
    At(std::string& place, std::string_view part) : _place(place), _length(place.size()) {
        // After "rows", the part "[2]" joins without a dot and then "Price" with one:
        // "rows[2].Price".
        if (!place.empty() && !part.starts_with('[')) place += '.';
        place += part;
    }
    // Cuts the place back to what it was, also on an early return or continue. This works because
    // an inner At is gone before the outer one.
    ~At() { _place.resize(_length); }

private:
    std::string& _place;
    size_t _length;
};

}  // namespace

void WriteJson(const std::filesystem::path& file, const Json& json) {
    WriteFile(file, json.dump(1, '\t', false, Json::error_handler_t::replace) + "\n");
}

void ThrowIfAny(const std::vector<std::string>& errors) {
    if (errors.empty()) return;
    std::string all;
    for (const auto& error : errors) all += (all.empty() ? "" : "\n") + error;
    throw BadData(all);
}

void JsonReader::Fail(const std::string& what) { _errors.push_back(_place.empty() ? what : _place + ": " + what); }

void JsonReader::Read(const Json& json, const Type& type, void* value) {
    if (!ReadSpecial(json, type, value)) ReadValue(json, type, value);
}

void JsonReader::ReadValue(const Json& json, const Type& type, void* value) {
    auto wrong = [&](const char* expected) { Fail(std::string("needs ") + expected + ", not " + Shown(json)); };
    switch (type.kind) {
    case Kind::Bool:
        if (!json.is_boolean()) return wrong("true or false");
        return type.SetInteger(value, json.get<bool>());
    case Kind::Integer: {
        if (!json.is_number_integer()) return wrong("a whole number");
        // The old value is kept, because fitting is tested by storing the number and reading it
        // back.
        const int64_t number = json.get<int64_t>(), before = type.Integer(value);
        type.SetInteger(value, number);
        // A JSON number beyond int64 turns negative in number, and only an unsigned 8-byte field
        // may keep it. Otherwise the field must give back the same number. The sign is tested as
        // well, since -1 comes back from 64 unsigned bits as -1 and would seem to fit.
        bool fits = json.is_number_unsigned() && number < 0
                        ? !type.isSigned && type.size == 8
                        : type.Integer(value) == number && (type.isSigned || number >= 0);
        if (fits) return;
        type.SetInteger(value, before);
        return wrong("a smaller number");
    }
    case Kind::Real:
        if (!json.is_number()) return wrong("a number");
        return type.SetReal(value, json.get<double>());
    case Kind::String:
        if (!json.is_string()) return wrong("a text");
        *static_cast<std::string*>(value) = json.get<std::string>();
        return;
    case Kind::Enum: {
        // A number is taken without a look at the names; ToJson writes one where a value has no
        // name.
        if (json.is_number_integer()) return type.SetInteger(value, json.get<int64_t>());
        if (!json.is_string()) return wrong("a name");
        int64_t sum = 0;
        const auto& names = json.get_ref<const std::string&>();
        // For "Ice, Sand" start goes 0, 4, 10: the names end at 3 and at 9, the end of the text.
        // With <=, an empty text or a last comma still leads to the lookup of an empty name.
        for (size_t start = 0; start <= names.size();) {
            size_t end = std::min(names.find(',', start), names.size());
            std::string name = names.substr(start, end - start);
            name.erase(0, name.find_first_not_of(' '));
            auto one = type.enumeration().ValueOf(name);
            if (!one) return Fail(std::string(type.enumeration().Name()) + " has no '" + name + "'");
            sum |= *one;
            start = end + 1;
        }
        // An unknown name has returned before this, so the value then stays as it was.
        return type.SetInteger(value, sum);
    }
    case Kind::Class:
        return ReadObject(json, type.described(), value);
    case Kind::List:
        if (!json.is_array()) return wrong("a list");
        type.clear(value);
        for (size_t i = 0; i < json.size(); i++) {
            At at(_place, "[" + std::to_string(i) + "]");
            Value element(*type.element);
            Read(json[i], *type.element, element.At());
            // An element with mistakes goes in as well, so the others keep the index they have in
            // the JSON.
            type.insert(value, nullptr, element.At());
        }
        return;
    case Kind::Map:
        if (!json.is_object()) return wrong("an object");
        type.clear(value);
        for (const auto& [name, item] : json.items()) {
            At at(_place, name.empty() ? "''" : name);
            Value key(*type.key), element(*type.element);
            bool isText = type.key->kind == Kind::String || type.key->kind == Kind::Enum;
            const size_t errors = _errors.size();
            // JSON names are texts, so a key of another kind is read from the JSON inside its
            // name: "3" gives the number 3. A text or enumeration key keeps its name unparsed, or
            // "3" would no longer be a text.
            Json bare = isText ? Json() : ParseJsonOrNull(name);
            Read(bare.is_null() ? Json(name) : bare, *type.key, key.At());
            // Without a good key there is nowhere to put the element, so it is not read. The count
            // of errors tells, since Read returns nothing.
            if (_errors.size() > errors) continue;
            Read(item, *type.element, element.At());
            type.insert(value, key.At(), element.At());
        }
        return;
    case Kind::Optional:
        if (json.is_null()) return type.reset(value);
        return Read(json, *type.element, type.make(value));
    case Kind::Pointer:
        return ReadPointer(json, type, value);
    case Kind::Reference:
        // Reached only if ReadSpecial has not dealt with the reference.
        return Fail("references mean nothing here");
    case Kind::Value:
        if (!json.is_string()) return wrong("a text");
        if (!type.read(json.get_ref<const std::string&>(), value)) wrong(("a " + type.Name()).c_str());
        return;
    }
}

void JsonReader::ReadPointer(const Json& json, const Type& type, void* value) {
    if (json.is_null()) return type.reset(value);
    if (type.element->kind != Kind::Class) return Read(json, *type.element, type.make(value));
    const Class& base = type.element->described();
    const Class* made = &base;
    if (json.is_object() && json.contains("$type")) {
        std::string name = json["$type"].is_string() ? json["$type"].get<std::string>() : "";
        made = FindClass(name);
        if (!made || !made->Is(base)) return Fail("'" + name + "' is no " + base.FullName());
    }
    if (!made->creator.create) return Fail("needs a \"$type\": " + base.FullName() + " is only an interface");
    void* object = made->creator.create();
    // The pointer owns the object before its fields are read, so it is not lost if reading throws.
    // The pointer gets the address as the declared class, while ReadObject needs that of the made
    // class. ReadSpecial is not asked about the object itself, only about its fields.
    type.adopt(value, made->As(base, object));
    ReadObject(json, *made, object);
}

void JsonReader::ReadObject(const Json& json, const Class& type, void* object) {
    if (json.is_object()) return ReadFields(json, type, object);
    if (!json.is_array()) return Fail("needs an object, not " + Shown(json));
    // Counts the fields that were given a value. A short list leaves the remaining fields as they
    // were; [10, 20, 30] for two fields ends with next at 2, less than 3, and that is a mistake.
    size_t next = 0;
    for (const auto& member : type.Members()) {
        if (member.what != Member::What::Field || next == json.size()) continue;
        At at(_place, member.name);
        Read(json[next++], *member.type, member.At(object));
    }
    if (next < json.size()) Fail(type.FullName() + " has only " + std::to_string(next) + " fields");
}

void JsonReader::ReadFields(const Json& json, const Class& type, void* object) {
    for (const auto& [name, item] : json.items()) {
        if (name == "$type") continue;
        const Member* member = type.Find(name);
        if (!member) {
            Fail(type.FullName() + " has no field '" + name + "'");
            continue;
        }
        At at(_place, name);
        if (member->what == Member::What::Field) {
            Read(item, *member->type, member->At(object));
        } else {
            // What is no field has no place to read into, so the value is read apart and handed to
            // Set, and only if it brought no new mistakes.
            Value value(*member->type);
            const size_t errors = _errors.size();
            Read(item, *member->type, value.At());
            if (_errors.size() == errors && !member->Set(object, value.At())) Fail("can only be read");
        }
    }
}

Json ToJson(const Type& type, const void* value) {
    switch (type.kind) {
    case Kind::Bool:
        return type.Integer(value) != 0;
    case Kind::Integer:
        // Integer gives a signed number; without the cast, unsigned values from 2^63 up would be
        // written as negative.
        return type.isSigned ? Json(type.Integer(value)) : Json(uint64_t(type.Integer(value)));
    case Kind::Real:
        // The shortest number that reads back as the same float.
        if (type.size == sizeof(float)) return std::stod(fmt::format("{}", *static_cast<const float*>(value)));
        return type.Real(value);
    case Kind::String:
        return *static_cast<const std::string*>(value);
    case Kind::Enum: {
        auto name = type.enumeration().NameOf(type.Integer(value));
        return name.empty() ? Json(type.Integer(value)) : Json(name);
    }
    case Kind::Class: {
        Json object = Json::object();
        for (const auto& member : type.described().Members()) {
            if (member.what == Member::What::Field) object[member.name] = ToJson(*member.type, member.At(value));
        }
        return object;
    }
    case Kind::List: {
        Json list = Json::array();
        type.Each(value, [&](const void*, const void* element) { list.push_back(ToJson(*type.element, element)); });
        return list;
    }
    case Kind::Map: {
        Json object = Json::object();
        type.Each(value, [&](const void* key, const void* element) {
            Json name = ToJson(*type.key, key);
            object[name.is_string() ? name.get<std::string>() : name.dump()] = ToJson(*type.element, element);
        });
        return object;
    }
    case Kind::Optional: {
        const void* held = type.get(value);
        return held ? ToJson(*type.element, held) : Json();
    }
    case Kind::Pointer: {
        const void* held = type.get(value);
        if (!held) return {};
        const Class* real = type.dynamic ? type.dynamic(value) : nullptr;
        if (!real || real == &type.element->described()) return ToJson(*type.element, held);
        Json object{{"$type", real->Name()}};
        // Written as its real class, from the address of the whole object. "$type" was put in
        // first and stays in front, since Json keeps the order.
        object.update(ToJson(real->type, type.whole(value)));
        return object;
    }
    case Kind::Reference:
        return {};
    case Kind::Value:
        return type.write(value);
    }
    return {};
}

}  // namespace base

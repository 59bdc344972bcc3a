/*
 * Reads JSON into described values while forgiving small differences of form. Text goes through
 * Parse to Convert, where a TolerantReader walks the JSON and the type description side by side
 * and writes straight into the target. A value that does not fit is noted with its place and the
 * walk goes on, so one error can name several mismatches. Convert throws only after the walk, when
 * the target may already be partly filled.
 */
#include "core/log/BDebug.h"
#include "protocol/json/JsonConvertExtensions.h"

#include <nlohmann/json.hpp>

#include <algorithm>
#include <charconv>
#include <cmath>

namespace Zelk::JsonConvertExtensions {

namespace {

// A map with more keys than this ends the whole read with BadData, whereas mismatches beyond the
// eighth are merely not noted.
constexpr size_t mostKeysOfMap = 2000, mostMismatchesTold = 8;
constexpr std::string_view storedOnly = "stored only";

// The bytes are compared as unsigned char because tolower is undefined for the negative values
// that a plain char can have in UTF-8 text.
bool IsSameButForCase(std::string_view a, std::string_view b) {
    return std::ranges::equal(a, b, [](unsigned char x, unsigned char y) { return tolower(x) == tolower(y); });
}

// Null would come out as "string" too, but Read deals with null before any mismatch can be noted.
const char* GetTypeName(const base::Json& json) {
    if (json.is_object()) return "object";
    if (json.is_array()) return "list";
    if (json.is_boolean()) return "bool";
    if (json.is_number()) return json.is_number_integer() ? "int" : "float";
    return "string";
}

template <class Number>
std::optional<Number> NumberInText(const base::Json& json) {
    if (!json.is_string()) return std::nullopt;
    const auto& text = json.get_ref<const std::string&>();
    Number number{};
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
    // The number must fill the whole text: "12" gives 12, while "12a", " 12" and an empty text
    // give nothing.
    if (error != std::errc() || end != text.data() + text.size()) return std::nullopt;
    return number;
}

// Accepts 3, 3.0 and "3" as 3, but neither 3.5 nor true.
std::optional<int64_t> WholeNumberOf(const base::Json& json) {
    // Checked first, since reading such a number as int64_t would turn it negative.
    if (json.is_number_unsigned() && json.get<uint64_t>() > INT64_MAX) return std::nullopt;
    if (json.is_number_integer()) return json.get<int64_t>();
    if (!json.is_number_float()) return NumberInText<int64_t>(json);
    const double number = json.get<double>();
    // Converting a double outside the range of int64_t is undefined, and 9e18 lies just below its
    // end at about 9.22e18. NaN fails the first comparison.
    if (number != std::trunc(number) || std::abs(number) > 9e18) return std::nullopt;
    return int64_t(number);
}

// An exact name wins over one that differs in case. Find may also return a member that is no
// field, so ReadRecord checks the kind again.
const base::Member* FieldFor(const base::Class& record, std::string_view key) {
    if (const base::Member* exact = record.Find(key)) return exact;
    for (const base::Member& member : record.Members()) {
        if (member.what == base::Member::What::Field && IsSameButForCase(member.name, key)) return &member;
    }
    return nullptr;
}

class TolerantReader {
public:
    void Read(const base::Json& json, const base::Type& type, void* value) {
        using base::Kind;
        // Types that have a reset get it; others keep what they hold, such as a default.
        if (json.is_null()) {
            if (type.reset) type.reset(value);
            return;
        }
        switch (type.kind) {
        case Kind::Bool:
            return ReadBool(json, type, value);
        case Kind::Integer:
        case Kind::Enum:
            return ReadInteger(json, type, value);
        case Kind::Real:
            return ReadReal(json, type, value);
        case Kind::String:
            // A number or bool is taken as its JSON spelling, so 12 becomes "12" and true becomes
            // "true".
            if (json.is_structured()) return Mismatch("string", json);
            *static_cast<std::string*>(value) = json.is_string() ? json.get<std::string>() : json.dump();
            return;
        case Kind::Class:
            return ReadRecord(json, type.described(), value);
        case Kind::List:
            return ReadList(json, type, value);
        case Kind::Map:
            return ReadMap(json, type, value);
        case Kind::Optional:
        case Kind::Pointer:
            return Read(json, *type.element, type.make(value));
        case Kind::Value:
            // Comes before the check for a string because RawJson takes objects, lists and numbers
            // as well. It keeps the JSON form, so a text retains its quotes, while other value
            // types get the bare text.
            if (type == base::TypeOf<RawJson>()) return void(type.read(json.dump(), value));
            if (!json.is_string() || !type.read(json.get<std::string>(), value)) Mismatch("string", json);
            return;
        case Kind::Reference:
            throw base::BadCall("a reference cannot travel");
        }
    }

    std::vector<std::string> mismatches;

private:
    void Mismatch(const char* expected, const base::Json& found) {
        if (mismatches.size() == mostMismatchesTold) return;
        std::string place;
        // The keys "data", "[]" and "Name" give "data[].Name". List positions and map keys appear
        // only as brackets, which keeps content from the sender out of the message.
        for (const char* key : _place) (place += place.empty() || *key == '[' ? "" : ".") += key;
        mismatches.push_back(
            fmt::format("Type mismatch for key '{}'. Expected: {}, Found: {}", place, expected, GetTypeName(found)));
    }

    void ReadAt(const char* key, const base::Json& json, const base::Type& type, void* value) {
        _place.push_back(key);
        Read(json, type, value);
        _place.pop_back();
    }

    void ReadBool(const base::Json& json, const base::Type& type, void* value) {
        // Of texts only "true" and "false" in lower case count, and of numbers only 1 and 0; "1"
        // or 2 is a mismatch.
        if (json == true || json == "true" || json == 1) return type.SetInteger(value, true);
        if (json == false || json == "false" || json == 0) return type.SetInteger(value, false);
        Mismatch("bool", json);
    }

    void ReadInteger(const base::Json& json, const base::Type& type, void* value) {
        auto number = WholeNumberOf(json);
        // Names are tried only when the text is no number, so "2" gives the value 2 and "member"
        // finds MEMBER.
        if (!number && type.kind == base::Kind::Enum && json.is_string()) {
            for (const auto& item : type.enumeration().Items()) {
                if (IsSameButForCase(item.name, json.get_ref<const std::string&>())) number = item.value;
            }
        }
        if (number) type.SetInteger(value, *number);
        // Reading the value back shows whether the field could hold it. With 300 in an 8-bit field
        // another number comes back, which is a mismatch although the field has been written.
        if (!number || type.Integer(value) != *number) Mismatch("int", json);
    }

    void ReadReal(const base::Json& json, const base::Type& type, void* value) {
        const auto number = json.is_number() ? json.get<double>() : NumberInText<double>(json);
        // Slightly below the limits of float and double, about 3.4e38 and 1.8e308.
        const double largest = type.size == sizeof(float) ? 3e38 : 1e308;
        // The negated comparison also refuses NaN, which from_chars reads from the text "nan" and
        // which a plain test for larger would let through.
        if (!number || !(std::abs(*number) <= largest)) return Mismatch("float", json);
        type.SetReal(value, *number);
    }

    void ReadRecord(const base::Json& json, const base::Class& record, void* object) {
        if (!json.is_object()) return Mismatch("object", json);
        // The JSON's keys lead the loop, so a field that the sender left out keeps its value.
        for (const auto& [key, item] : json.get_ref<const base::Json::object_t&>()) {
            const base::Member* field = FieldFor(record, key);
            if (!field || field->what != base::Member::What::Field || field->mark == storedOnly) continue;
            ReadAt(field->name, item, *field->type, field->At(object));
        }
    }

    void ReadList(const base::Json& json, const base::Type& type, void* list) {
        if (!json.is_array()) return Mismatch("list", json);
        // Clearing makes the JSON replace the old items instead of adding to them. It follows the
        // check above, so a value of the wrong kind leaves the old list alone.
        type.clear(list);
        for (const base::Json& item : json) {
            base::Value element(*type.element);
            ReadAt("[]", item, *type.element, element.At());
            type.insert(list, nullptr, element.At());
        }
    }

    void ReadMap(const base::Json& json, const base::Type& type, void* map) {
        if (!json.is_object()) return Mismatch("object", json);
        if (json.size() > mostKeysOfMap) throw base::BadData("an object has too many keys");
        type.clear(map);
        for (const auto& [name, item] : json.get_ref<const base::Json::object_t&>()) {
            base::Value key(*type.key), element(*type.element);
            // JSON keys are texts, so the name is read as a JSON string into the key's type; for
            // an integer key "12" becomes 12.
            ReadAt("[]", base::Json(name), *type.key, key.At());
            ReadAt("[]", item, *type.element, element.At());
            type.insert(map, key.At(), element.At());
        }
    }

    // Holds borrowed pointers to field names from the descriptions and to the literal "[]", not to
    // keys of the JSON.
    std::vector<const char*> _place;
};

}  // namespace

base::Json Parse(std::string_view text) {
    try {
        return base::ParseJson(text);
    } catch (const base::BadData&) {  // its text would quote a value
        throw base::BadData("not valid JSON");
    }
}

void Convert(const base::Json& json, const base::Type& type, void* value) {
    TolerantReader reader;
    reader.Read(json, type, value);
    base::ThrowIfAny(reader.mismatches);
}

void DeserializeObject(std::string_view text, const base::Type& type, void* value) {
    Convert(Parse(text), type, value);
}

const base::Json* MemberOf(const base::Json& object, std::string_view key) {
    if (!object.is_object()) return nullptr;
    const base::Json* found = nullptr;
    for (const auto& [name, member] : object.get_ref<const base::Json::object_t&>()) {
        // An exact match replaces an earlier one that differs in case, and among the latter the
        // first stays. For "id", an object with "ID" and then "id" gives the member "id".
        if (name == key || (!found && IsSameButForCase(name, key))) found = &member;
    }
    return found && !found->is_null() ? found : nullptr;
}

void HandleDeserializationException(const std::exception& error, std::string_view tag, const base::Type& type) {
    BDebug::LogError(LogCat::General, "{}Json deserialization exception: {} while deserializing type {}",
                     tag.empty() ? "" : fmt::format("For {} : ", tag), error.what(), type.Name());
}

}  // namespace Zelk::JsonConvertExtensions

/*
 * Parses JSON text under bounds on depth and number of values. The library's parser reports to a
 * JsonBuilder, which keeps the objects and lists still open on a stack: Put hands a finished value
 * to the innermost one, and Close puts that into the one around it, until the outermost lands in
 * whole. Syntax errors come back through error and errorAt, from which ParseJson makes a BadData;
 * exceeded bounds throw one at once.
 */
#include "base/File.h"
#include "base/JsonOrNull.h"

#include <nlohmann/json.hpp>

#include <algorithm>
#include <numeric>

namespace base {

namespace {

// All JSON comes in here, also what strangers send. Copying, writing and reading a value take stack for each level, and
// a short text can ask for much memory.
constexpr size_t deepestNesting = 64, mostValues = 1'000'000;

using Members = std::vector<std::pair<std::string, Json>>;

// In one go: the library's object compares each new name with all others, and copies all that it holds when it grows.
// Of a repeated name the last value counts, at the place of the first.
Json ObjectOf(Members members) {
    std::vector<size_t> byName(members.size());
    std::iota(byName.begin(), byName.end(), 0);
    // Sorts places, not members, which stay in the order of the text. It must be stable: equal
    // names then stand side by side, the earlier first.
    std::ranges::stable_sort(byName, {}, [&](size_t place) -> const std::string& { return members[place].first; });
    std::vector<bool> isRepeat(members.size());
    // From the back, so that the last value moves forward step by step. With one name at 0, 1 and
    // 2, the value of 2 goes to 1 and then to 0, and 1 and 2 are marked as repeats.
    for (size_t i = byName.size(); i-- > 1;) {
        auto &earlier = members[byName[i - 1]], &later = members[byName[i]];
        if (earlier.first != later.first) continue;
        earlier.second = std::move(later.second);
        isRepeat[byName[i]] = true;
    }
    Json object = Json::object();
    auto& all = object.get_ref<Json::object_t&>();
    all.reserve(members.size());
    for (size_t i = 0; i < members.size(); i++) {
        if (!isRepeat[i]) all.emplace_back(std::move(members[i].first), std::move(members[i].second));
    }
    return object;
}

// Puts together what the parser finds.
class JsonBuilder final : public Json::json_sax_t {
public:
    Json whole;
    std::string error;
    size_t errorAt = 0;

    bool null() override { return Put(nullptr); }
    bool boolean(bool value) override { return Put(value); }
    bool number_integer(int64_t value) override { return Put(value); }
    bool number_unsigned(uint64_t value) override { return Put(value); }
    bool number_float(double value, const std::string&) override { return Put(value); }
    bool string(std::string& value) override { return Put(std::move(value)); }
    bool binary(Json::binary_t&) override { return false; }
    bool key(std::string& name) override {
        // The null holds the place until the value follows, which Put writes into the last member.
        _open.back().members.emplace_back(std::move(name), nullptr);
        return true;
    }
    bool start_object(size_t) override { return Open(true); }
    bool start_array(size_t) override { return Open(false); }
    bool end_object() override { return Close(); }
    bool end_array() override { return Close(); }
    bool parse_error(size_t position, const std::string&, const nlohmann::detail::exception& exception) override {
        constexpr int numberOverflow = 406;
        // The library's text begins with its own name and position.
        const std::string_view what = exception.what();
        // Of "…; expected ']'" this leaves "expected ']'". Without a semicolon it keeps what
        // follows the column, and failing that the whole text.
        size_t colon = what.rfind("; ");
        if (colon == what.npos) colon = what.find(": ", what.find("column"));
        error = exception.id == numberOverflow ? "a number is too large"
                : colon == what.npos           ? what
                                               : what.substr(colon + 2);
        errorAt = position;
        return false;
    }

private:
    struct Structure {
        bool isObject;
        Members members;
        Json::array_t items;
    };

    bool Put(Json value) {
        // Objects and lists count too, when they close.
        if (++_count > mostValues) throw BadData("the JSON holds too many values");
        if (_open.empty()) {
            whole = std::move(value);
        } else if (_open.back().isObject) {
            _open.back().members.back().second = std::move(value);
        } else {
            _open.back().items.push_back(std::move(value));
        }
        return true;
    }
    bool Open(bool isObject) {
        // Tested before the push: 64 levels may be open, the 65th throws.
        if (_open.size() == deepestNesting) throw BadData("the JSON is nested too deeply");
        _open.push_back({isObject, {}, {}});
        return true;
    }
    bool Close() {
        // Taken off the stack first, because Put gives the value to whatever is then on top.
        Structure closed = std::move(_open.back());
        _open.pop_back();
        return Put(closed.isObject ? ObjectOf(std::move(closed.members)) : Json(std::move(closed.items)));
    }

    std::vector<Structure> _open;
    size_t _count = 0;
};

std::string LineAt(std::string_view text, size_t byte) {
    byte = std::min(byte, text.size());
    return std::to_string(1 + std::count(text.begin(), text.begin() + ptrdiff_t(byte), '\n'));
}

}  // namespace

Json ParseJson(std::string_view text, const std::string& source) {
    JsonBuilder builder;
    // Strict, so nothing but space and comments may follow the value. Without the move the result
    // would be copied, since it is a member.
    if (Json::sax_parse(text, &builder, Json::input_format_t::json, true, true)) return std::move(builder.whole);
    // The position counts from 1 and includes the last byte read. That byte is left out, so an
    // error met at a line break belongs to the line it ends: position 5 counts the breaks in the
    // first 4 bytes.
    const size_t at = std::max<size_t>(builder.errorAt, 1) - 1;
    throw BadData(source + ":" + LineAt(text, at) + ": not valid JSON: " + builder.error);
}

Json ParseJsonOrNull(std::string_view text) {
    try {
        return ParseJson(text);
    } catch (const BadData&) {
        // The text "null" gives the same result, so a caller cannot tell the two apart.
        return {};
    }
}

Json ReadJson(const std::filesystem::path& file) {
    auto text = ReadFile(file);
    // A file that cannot be read gives NotFound and bad content BadData, so callers can tell them
    // apart.
    if (!text) throw NotFound("cannot read " + file.string());
    return ParseJson(*text, file.string());
}

}  // namespace base

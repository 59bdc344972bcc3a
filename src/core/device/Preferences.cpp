/*
 * Holds the values in memory and writes all of them to the file each time. A change sets a mark
 * and starts a short delay, after which a copy goes to the background writer. Save waits for that
 * writer, then writes on the calling thread. Only a Save that succeeds clears the mark; a
 * background write leaves it set.
 */
#include "core/device/Preferences.h"

#include "base/File.h"
#include "base/Json.h"
#include "base/Log.h"

#include <nlohmann/json.hpp>

namespace Zelk {

Preferences::Preferences(std::filesystem::path file) : _file(std::move(file)) { Load(); }

// Changes whose delay has not yet run out reach the disk here.
Preferences::~Preferences() { Save(); }

void Preferences::Load() {
    auto text = base::ReadFile(_file);
    if (!text) return;
    try {
        base::Json json = base::ParseJson(*text, _file.string());
        // Caught below, so a file that holds a list, say, is treated like one that cannot be
        // parsed.
        if (!json.is_object()) throw base::BadData("this is no object");
        for (auto& [key, value] : json.items()) {
            // Integers are asked for before numbers in general, which include them: otherwise 3
            // would be held as a double, and GetInt would return its fallback. Values of other
            // kinds, such as true or null, are dropped.
            if (value.is_string()) {
                _values[key] = value.get<std::string>();
            } else if (value.is_number_integer()) {
                _values[key] = value.get<int64_t>();
            } else if (value.is_number()) {
                _values[key] = value.get<double>();
            }
        }
    } catch (const std::exception& error) {
        // Somebody else has damaged it: start anew, but leave the old file for whoever looks into it.
        base::LogError("the preferences cannot be read and start anew: {}", error.what());
        base::SetAside(_file);
    }
}

std::string Preferences::GetString(std::string_view key, const std::string& fallback) const {
    auto* value = _values.Find(key);
    auto* text = value ? std::get_if<std::string>(value) : nullptr;
    return text ? *text : fallback;
}

int64_t Preferences::GetInt(std::string_view key, int64_t fallback) const {
    auto* value = _values.Find(key);
    auto* number = value ? std::get_if<int64_t>(value) : nullptr;
    return number ? *number : fallback;
}

double Preferences::GetFloat(std::string_view key, double fallback) const {
    auto* value = _values.Find(key);
    auto* number = value ? std::get_if<double>(value) : nullptr;
    return number ? *number : fallback;
}

void Preferences::Set(const std::string& key, Value value) {
    // A new entry starts as the integer 0. Without isNew, SetInt(key, 0) on a new key would look
    // like no change and not be written.
    auto [place, isNew] = _values.try_emplace(key);
    if (!isNew && place->second == value) return;
    place->second = std::move(value);
    NoteChange();
}

void Preferences::DeleteKey(std::string_view key) {
    if (_values.erase(key) > 0) NoteChange();
}

void Preferences::Rename(std::string_view key, const std::string& newKey) {
    const Value* value = _values.Find(key);
    // Nothing to move: newKey goes too, so it reads as absent just as key does.
    if (!value) return DeleteKey(newKey);
    // The value is copied before the old key goes, as the pointer leads into the map.
    Set(newKey, Value(*value));
    DeleteKey(key);
}

void Preferences::DeleteAll() {
    if (_values.empty()) return;
    _values.clear();
    NoteChange();
}

void Preferences::NoteChange() {
    constexpr double secondsToGather = 0.5;
    _changed = true;
    // A delay under way is not started anew, so a steady stream of changes cannot put off the
    // write.
    if (!_writing.IsActive()) _writing = Rx::Invoke(secondsToGather, {this, &Preferences::WriteInBackground});
}

template <class Values>
static void Write(const std::filesystem::path& file, const Values& values) {
    base::Json json = base::Json::object();
    for (auto& [key, value] : values) std::visit([&, &key = key](auto& held) { json[key] = held; }, value);
    base::WriteJson(file, json);
}

// If the disk refuses, the next Save still has all to write.
void Preferences::WriteInBackground() {
    // The copy lets the map change while a worker writes. After a Save within the delay there is
    // nothing to do.
    if (_changed) _writer.Add([file = _file, values = _values] { Write(file, values); });
}

void Preferences::Save() {
    if (!_changed) return;
    _writer.Finish();  // an older state must not come after this one
    base::Guard([&] {
        Write(_file, _values);
        _changed = false;
    });
}

}  // namespace Zelk

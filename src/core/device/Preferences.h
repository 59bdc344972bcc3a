#pragma once

#include "base/Object.h"
#include "base/OrderedMap.h"
#include "core/device/BackgroundWriter.h"
#include "core/time/Rx.h"

#include <filesystem>
#include <string>
#include <variant>

namespace Zelk {

// What the game keeps on this device between runs: small values under names, in one JSON file.
// A value of another kind reads as the fallback. Changes are on the disk after Save, when this is destroyed, or by
// themselves a moment later: the phone may end the game without a word.
class Preferences : public base::Service {
public:
    explicit Preferences(std::filesystem::path file);
    ~Preferences() override;

    bool HasKey(std::string_view key) const { return _values.contains(key); }
    std::string GetString(std::string_view key, const std::string& fallback = {}) const;
    int64_t GetInt(std::string_view key, int64_t fallback = 0) const;
    double GetFloat(std::string_view key, double fallback = 0) const;

    void SetString(const std::string& key, std::string value) { Set(key, std::move(value)); }
    void SetInt(const std::string& key, int64_t value) { Set(key, value); }
    void SetFloat(const std::string& key, double value) { Set(key, value); }
    void DeleteKey(std::string_view key);
    void Rename(std::string_view key, const std::string& newKey);  // in the place of what was there
    void DeleteAll();

    void Save();  // a disk that refuses is logged; the next Save tries again

private:
    using Value = std::variant<int64_t, double, std::string>;
    void Load();
    void Set(const std::string& key, Value value);
    void NoteChange();
    void WriteInBackground();

    std::filesystem::path _file;
    base::OrderedMap<std::string, Value> _values;
    bool _changed = false;  // since the last Save
    DelayedCall _writing;
    BackgroundWriter _writer;
};

}  // namespace Zelk

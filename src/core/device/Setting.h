#pragma once

#include "base/Event.h"
#include "core/device/Preferences.h"

namespace Zelk {

// One of the preferences, read once. A new value is on the disk before anybody hears of it.
template <class T>
class Setting {
public:
    Setting(Preferences& preferences, std::string name, const T& fallback = {})
        : _preferences(&preferences), _name(std::move(name)) {
        if constexpr (isText) {
            _value = preferences.GetString(_name, fallback);
        } else {
            _value = T(preferences.GetInt(_name, fallback));
        }
    }

    const T& Value() const { return _value; }
    void Set(T value) {
        if (value == _value) return;
        _value = std::move(value);
        if constexpr (isText) {
            _preferences->SetString(_name, _value);
        } else {
            _preferences->SetInt(_name, _value);
        }
        _preferences->Save();
        ValueChanged(_value);
    }
    base::Event<const T&> ValueChanged;

private:
    static constexpr bool isText = std::is_same_v<T, std::string>;

    base::Ref<Preferences> _preferences;
    std::string _name;
    T _value{};
};

using IntSetting = Setting<int>;
using BoolSetting = Setting<bool>;
using StringSetting = Setting<std::string>;

namespace ServerSettings {
// Where the game's servers are; `usual` is the address of the build's environment.
inline StringSetting RPCUrl(Preferences& preferences, const std::string& usual) {
    return {preferences, "Server/URL", usual};
}
}  // namespace ServerSettings

namespace LoginSettings {
inline StringSetting Type(Preferences& preferences) { return {preferences, "Login/type"}; }
}  // namespace LoginSettings

}  // namespace Zelk

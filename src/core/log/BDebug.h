#pragma once

#include "base/Enum.h"
#include "base/Log.h"

#include <atomic>

namespace Zelk {

// What a line of the log is about.
// clang-format off
ENUM_OF(int64_t, LogCat, General = 1ll << 1, City = 1ll << 2, WorldCity = 1ll << 3, LogWatch = 1ll << 4,
        Poi = 1ll << 5, Config = 1ll << 6, Store = 1ll << 7, FileLogger = 1ll << 8,
        Social = 1ll << 9, Rpc = 1ll << 10, Tutorial = 1ll << 11, Gacha = 1ll << 12,
        Iap = 1ll << 13, Profile = 1ll << 14, Quest = 1ll << 15, AsyncCommand = 1ll << 16,
        Login = 1ll << 17, Match3 = 1ll << 18, Ui = 1ll << 19, AssetBundle = 1ll << 20,
        Notification = 1ll << 21, Player = 1ll << 22, Wallet = 1ll << 23, CoreViews = 1ll << 24,
        Resources = 1ll << 25, Narrative = 1ll << 26, Analytics = 1ll << 27, Input = 1ll << 28,
        Spine = 1ll << 29, ScriptActions = 1ll << 30, Lua = 1ll << 31, Globe = 1ll << 32,
        Promotions = 1ll << 33, SimpleAction = 1ll << 34, DailyEvent = 1ll << 35, Audio = 1ll << 36,
        CrashService = 1ll << 37, Hud = 1ll << 38, Modals = 1ll << 39, HelpDesk = 1ll << 40,
        Ads = 1ll << 41, DeepLink = 1ll << 42, Events = 1ll << 43, Vibration = 1ll << 44,
        Reward = 1ll << 45, Scheduling = 1ll << 46, Leaderboards = 1ll << 47, VantorRave = 1ll << 48,
        Consent = 1ll << 49, Flow = 1ll << 50, Collection = 1ll << 51,
        All = (1ll << 60) - 1);
// clang-format on
FLAGS(LogCat);

// The log by categories:  BDebug::LogError(LogCat::Config, "no table {}", name).
// Errors are always written; the rest only for the categories that are switched on, and costs one test otherwise.
class BDebug {
public:
    // Which categories a developer wants to read: their names in MOSSGATE_LOG ("Config, Wallet" or "All"). Without
    // that, the ones given here.
    static void Initialize(LogCat categories = LogCat{});
    static bool IsOn(LogCat category) { return HasAny(category, _logMask); }

    template <class... Args>
    static void Log(LogCat category, fmt::format_string<Args...> text, Args&&... args) {
        if (IsOn(category)) Write(base::LogLevel::Info, category, fmt::format(text, std::forward<Args>(args)...));
    }
    template <class... Args>
    static void LogWarning(LogCat category, fmt::format_string<Args...> text, Args&&... args) {
        if (IsOn(category)) Write(base::LogLevel::Warning, category, fmt::format(text, std::forward<Args>(args)...));
    }
    template <class... Args>
    static void LogError(LogCat category, fmt::format_string<Args...> text, Args&&... args) {
        Write(base::LogLevel::Error, category, fmt::format(text, std::forward<Args>(args)...));
        AnyErrorPendingToView = true;
    }

    static inline std::atomic<bool> AnyErrorPendingToView = false;  // until somebody opens the log viewer

private:
    static void Write(base::LogLevel level, LogCat category, const std::string& text);
    static inline LogCat _logMask{};
};

}  // namespace Zelk

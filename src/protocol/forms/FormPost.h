#pragma once

#include <optional>
#include <string>
#include <string_view>

namespace Zelk {

struct GameSettings;

// The game server's older protocol. A request is a form, a reply a JSON object; both have "data", which is JSON in a
// text, and its "cksum".
namespace FormPost {

inline constexpr const char* Path = "/rpc";
inline constexpr const char* ERROR_SESSIONENDED = "ERR_SESS_END";
inline constexpr const char* ERROR_FORCESYNC = "ERR_FORCE_SYNC";

// Where the ad network tells the game server of a watched film.
inline constexpr const char* WatchedVideoPath = "/ads/watched";
// The body of that report. It names the viewer and is signed, so it belongs in no log.
std::string WatchedVideoReport(const GameSettings& settings, const std::string& userId);
// The viewer's user id; nothing unless the report is signed for that one.
std::optional<std::string> ViewerOfReport(const GameSettings& settings, std::string_view report);

// 40 hexadecimal digits, in lower case.
std::string Checksum(const GameSettings& settings, std::string_view data);

}  // namespace FormPost

}  // namespace Zelk

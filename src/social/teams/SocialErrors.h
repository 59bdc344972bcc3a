/*
 * Gathers the text ids that a failed team action hands back, so that callers share one constant
 * instead of repeating the string. Some values differ from the names of their constants, so look
 * at the value when searching for a text.
 */
#pragma once

// The ids of the texts that tell a player why something has failed.
namespace Zelk::SocialErrors {

inline constexpr const char* SERVER_AWAY_ERROR = "DEFAULT_NO_CONNECTION_DESC";  // so nobody knows what has happened
// SocialManager::ClaimIap answers with this when the claim does not succeed.
inline constexpr const char* LOST_ON_THE_WAY = "GENERIC_MODAL_CONNECTION_ERROR_MESSAGE";
inline constexpr const char* CREATE_TEAM_ERROR = "CREATE_TEAM_ERROR";
inline constexpr const char* EDIT_TEAM_ERROR = "EDIT_TEAM_ERROR";
inline constexpr const char* JOIN_TEAM_ERROR = "JOIN_TEAM_ERROR";
inline constexpr const char* JOIN_TEAM_ERROR_FULL_TEAM = "JOIN_TEAM_ERROR_FULL_TEAM";
inline constexpr const char* JOIN_TEAM_ERROR_KICKED_FROM_TEAM = "JOIN_TEAM_ERROR_KICKED_OUT";
inline constexpr const char* LEAVE_TEAM_ERROR = "LEAVE_TEAM_ERROR";
inline constexpr const char* LEAVE_TEAM_NOT_IN_TEAM_ERROR = "LEAVE_TEAM_NOT_IN_TEAM_ERROR";
inline constexpr const char* LEAVE_TEAM_DIFFERENT_TEAM_ERROR = "LEAVE_TEAM_DIFFERENT_TEAM_ERROR";
inline constexpr const char* KICK_PLAYER_ERROR = "KICK_PLAYER_ERROR";
inline constexpr const char* MAKE_PLAYER_ADMIN_ERROR = "MAKE_PLAYER_ADMIN_ERROR";
inline constexpr const char* REMOVE_PLAYER_ADMIN_ERROR = "REMOVE_PLAYER_ADMIN_ERROR";
inline constexpr const char* TEAMS_ASK_FOR_LIVE_ERROR = "TEAMS_ASK_FOR_LIVE_ERROR";
// Comes back whenever CanAskForLives says no, so also while the lives are full.
inline constexpr const char* TEAMS_ASK_FOR_LIVES_COOLDOWN_ERROR = "TEAMS_ASK_FOR_LIVES_COOLDOWN_ERROR";
inline constexpr const char* TEAMS_NUDGE_ERROR = "TEAMS_NUDGE_ERROR";
// Likewise the answer when no joined, unfinished co-op event is running.
inline constexpr const char* TEAMS_NUDGE_COOLDOWN_ERROR = "TEAMS_NUDGE_COOLDOWN_ERROR";
// SendHelp uses this for a bad request and HELP_TOO_LATE for a late one; its other errors count as
// success.
inline constexpr const char* SEND_HELP_ERROR = "SEND_HELP_ERROR";
inline constexpr const char* HELP_TOO_LATE = "TEAM_HELP_TOO_LATE";
inline constexpr const char* SEND_MESSAGE_ERROR = "TEAM_CHAT_MESSAGE_ERROR";
inline constexpr const char* TEAMS_IMAGE_UPLOAD_ERROR = "TEAMS_IMAGE_UPLOAD_ERROR";
inline constexpr const char* ATTACHMENT_FILE_ERROR = "ATTACHMENT_FILE_ERROR";  // {0} is the file
inline constexpr const char* ATTACHMENT_FILE_SIZE_LIMIT = "ATTACHMENT_FILE_SIZE_LIMIT";

}  // namespace Zelk::SocialErrors

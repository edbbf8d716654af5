// Where a deep link came from.
#pragma once
#include "platform/foundation/api/layers.h"

namespace Lexaro {

namespace DeepLinkRefs::RefTypes {
// The texts are in camel case while the constants are in capitals, so "pushNotification" can't be
// had by lowering the case of PUSH_NOTIFICATION. Links have to carry these exact texts.
inline constexpr std::string_view ORGANIC = "organic";
inline constexpr std::string_view PUSH_NOTIFICATION = "pushNotification";
inline constexpr std::string_view EMAIL = "email";
inline constexpr std::string_view SOCIAL = "social";
}

namespace DeepLinkRefs::RefSubTypes {
// The subtype narrows down the type. The two lists share no text, so a value by itself shows which
// list it belongs to.
inline constexpr std::string_view GENERAL = "general";
inline constexpr std::string_view FTUE = "ftue";
inline constexpr std::string_view TURN_WAITING = "turnWaiting";
inline constexpr std::string_view GAME_START = "gameStart";
inline constexpr std::string_view GAME_END = "gameEnd";
inline constexpr std::string_view GAME_EVENT = "gameEvent";
inline constexpr std::string_view GAME_SALE = "gameSale";
inline constexpr std::string_view CHAT_WAITING = "chatWaiting";
// The Facebook subtypes share the prefix "fb", followed by a capital letter.
inline constexpr std::string_view FB_FRIEND_INVITE = "fbFriendInvite";
inline constexpr std::string_view FB_ADS = "fbAds";
inline constexpr std::string_view FB_NOTIFICATION = "fbNotification";
inline constexpr std::string_view FB_SHARE = "fbShare";
inline constexpr std::string_view TOURNAMENT_PUSH = "tournamentPush";
inline constexpr std::string_view USER_ONLINE = "userOnline";
}

}

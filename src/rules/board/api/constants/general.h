// Constants that belong to no feature.
#pragma once
#include "platform/foundation/api/layers.h"

namespace Lexaro {

namespace Constants {
inline constexpr std::string_view DefaultDisplayName = "Guest";
}

namespace Constants::General {
inline constexpr std::string_view DefaultPlayerName = "You";
inline constexpr int MINUTES_IN_A_DAY = 1440;
inline constexpr int MIN_TURNS_GAME_UPDATES_STATS = 4;
inline constexpr int MIN_TURNS_GAME_UPDATES_STATS_WEB = 2;
}

namespace Constants::GameRooms {
inline constexpr std::string_view SocialLeaderBoardsCategory = "game_room";
}

namespace Constants::SocialInvites {
inline constexpr std::string_view ChannelParameterIdentifier = "channel";
inline constexpr std::string_view ContextParameterIdentifier = "context";
inline constexpr std::string_view SocialInviteGameCreationFunnel = "Social Invite";
inline constexpr std::string_view InviteIdParameterIdentifier = "invite_id";
inline constexpr std::string_view AddressBookChannelIdentifier = "address_book";
inline constexpr std::string_view AddressBookContext = "abc_address_book_contacts";
inline constexpr std::string_view FriendsPageContext = "friends_page";
}

namespace LexaroFeatures {
inline constexpr std::string_view BatchChallengeUpdates = "BatchChallengeUpdates";
inline constexpr std::string_view Progression = "Progression";
}

namespace ConfigKeys {
inline constexpr std::string_view FIRST_SCENE = "GameConfigurations.Client.FirstScene";
inline constexpr std::string_view FIRST_ASSETS = "GameConfigurations.Client.InitialBundlesToLoad";
}

}

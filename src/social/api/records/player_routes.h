// The requests about players, their profiles, settings and friends.
#pragma once
#include "metagame/api/records/vanity.h"
#include "platform/foundation/api/endpoint.h"
#include "platform/foundation/api/records/game_lists.h"
#include "platform/foundation/api/records/users.h"
#include "social/api/records/friends.h"
#include "social/api/records/invites.h"
#include "social/api/records/players.h"
#include "social/api/records/profile.h"
#include "social/api/records/rating.h"

namespace Lexaro::Api {

// The player goes into the path, whereas GetPlayer sends a PlayerRequest in the body.
inline constexpr Endpoint<void, ProfileResponse> GetProfile{Get, "profile/get/{}"};
inline constexpr Endpoint<PlayerRequest, PlayerResponse> GetPlayer{Post, "player/get"};
// Gives the same PlayerResponse as GetPlayer but finds the player by the text in the slot, so no
// request record is needed.
inline constexpr Endpoint<void, PlayerResponse> GetPlayerBySecret{Get, "player/secret/{}"};
// Shares PlayerListResponse with GetPlayers and SearchPlayers, so one handler can read all three
// answers.
inline constexpr Endpoint<PlayerRandomRequest, PlayerListResponse> GetRandomPlayers{Post, "player/random"};
inline constexpr Endpoint<PlayerListRequest, PlayerListResponse> GetPlayers{Post, "player/list"};
inline constexpr Endpoint<PlayerSearchRequest, PlayerListResponse> SearchPlayers{Post, "player/search"};
inline constexpr Endpoint<void, LexaroScoreResponse> GetRating{Get, "lexaro-score/{}"};

// Same path as DeletePicture; only the method tells them apart, so it must not be changed on its
// own.
inline constexpr Endpoint<ImageUpload, ImageUploadResponse> SetPicture{Put, "me/picture"};
inline constexpr Endpoint<> DeletePicture{Delete, "me/picture"};
inline constexpr Endpoint<LanguageUpdateRequest> SetLanguages{Put, "me/languages"};
// Sets the language for game rooms and takes another record than SetLanguages, which works on the
// player's list of languages.
inline constexpr Endpoint<LanguageRequest> SetGameRoomLanguage{Put, "me/language/gameroom"};
inline constexpr Endpoint<SetDefaultGameModeRequest> SetGameMode{Put, "me/defaultgamemode"};
// Returns no record, like the other setters here apart from SetPicture, so the caller keeps its
// own copy up to date.
inline constexpr Endpoint<PlayerSettingsRequest> SetSettings{Put, "me/settings"};
inline constexpr Endpoint<PrivacyRequest> SetPrivacy{Put, "me/privacy"};
inline constexpr Endpoint<EquipVanityItemRequest> EquipVanity{Post, "vanityitems/equip"};
inline constexpr Endpoint<RemoveVanityItemRequest> RemoveVanity{Post, "vanityitems/remove"};

// A Post because the wishes for the suggestions are sent as a record. The answer can name the time
// of the next refresh.
inline constexpr Endpoint<SuggestedPlayersRequest, SuggestedUsersResponse> SuggestPlayers{
    Post, "me/suggested_players"};
// Gives a number and not the players themselves.
inline constexpr Endpoint<void, FavoritesCountResponse> CountFavorites{Get, "me/favorites/count"};
// Adding and removing share a path with the player in the slot; Post adds and Delete removes.
inline constexpr Endpoint<> AddFavorite{Post, "me/favorites/{}"};
inline constexpr Endpoint<> RemoveFavorite{Delete, "me/favorites/{}"};
inline constexpr Endpoint<> DisconnectFacebook{Post, "me/fblogout"};
// The request travels in the body, since its filters, search and page would not fit the slots of a
// path.
inline constexpr Endpoint<FriendsModuleRequest, FriendsModuleResponse> ListFriends{Post, "me/friends"};
// Sends several such requests in one call and gets a list of answers. Prefer it when a screen
// needs more than one list at once.
inline constexpr Endpoint<FriendsModuleMultiRequest, FriendsModuleMultiResponse> ListFriendsBatch{
    Post, "me/friends/multiple"};

}

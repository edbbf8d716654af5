// The requests about games.
#pragma once
#include "metagame/api/records/progression.h"
#include "metagame/api/records/vanity.h"
#include "platform/foundation/api/endpoint.h"
#include "rules/play/api/records/game.h"
#include "rules/play/api/records/game_requests.h"
#include "social/api/records/reactions.h"

namespace Lexaro::Api {

// The two routes for creating a game take the same request and give the same answer; the path
// alone differs, with the room's id in place of {}. LexaroHxGameRequestFactory writes both paths
// as plain text, so a changed path has to be changed there too.
inline constexpr Endpoint<LexaroGameCreateRequest, GameDetailDto> CreateGame{Post, "hxgame"};
inline constexpr Endpoint<LexaroGameCreateRequest, GameDetailDto> CreateRoomGame{Post, "game_room/{}/match"};
inline constexpr Endpoint<LexaroGameListRequest, HarbixGamesListResponse> ListGames{Post, "hxgame/list"};
inline constexpr Endpoint<LexaroGameListRequest, HarbixGameHistory> ListGameHistory{Post, "hxgame/history"};
inline constexpr Endpoint<void, RefundResponse> RefundGames{Post, "hxgame/refund"};
inline constexpr Endpoint<void, GameDetailDto> GetGame{Get, "hxgame/{}"};
// The path is that of GetGame. The verb tells them apart: Get reads the game, Post plays the
// events in the body.
inline constexpr Endpoint<ProcessEventsRequest, GameDetailDto> TakeTurn{Post, "hxgame/{}"};
inline constexpr Endpoint<void, GameDetailDto> ShowGameResults{Get, "hxgame/{}/showgameresults"};
inline constexpr Endpoint<> NudgeOpponent{Get, "hxgame/{}/nudge"};
inline constexpr Endpoint<void, EottNextGameResponse> GetNextGame{Get, "eott-next-game"};
inline constexpr Endpoint<void, BotGetResponse> ListBots{Get, "bots"};
// No answer type is given; PeerDataUpdaterService sends it without a callback.
inline constexpr Endpoint<PeerDataRequest> SendPeerData{Post, "player/peer-data-update"};
// The values are the language, and the words with commas between them.
inline constexpr Endpoint<void, WordDefinitionResponse> DefineWords{Get, "definitions/{}/{}"};

}

// The match of the day. An opponent is drawn for each player every day. A player who starts a game with this
// opponent from the card of the day, and scores enough points in it, finds a prize in the inbox.
#pragma once
#include "server/core/call.h"

namespace Lexaro {
struct BasePlayer;
struct FriendsModuleUser;
struct GameDetailDto;
struct LexaroGameCreateRequest;
}

namespace Lexaro::Server {

// The user id of the caller's opponent, or 0 if none has been drawn today.
int FindOpponentOfTheDay(Call& call);
// Returns the match to offer to the caller. Draws the opponent from the players in `candidates`, if none has
// been drawn today. Returns null if the opponent isn't in `candidates`, or if the caller has already started
// this match or another game with the same player.
Ref<FriendsModuleUser> OfferMatchOfTheDay(Call& call, const std::vector<Ref<BasePlayer>>& candidates);
// Whether the request comes from the card of an earlier day, which shows another opponent.
bool IsOfAnotherDay(Call& call, const LexaroGameCreateRequest& request);
void RecordMatchOfTheDay(Call& call, const GameDetailDto& game);  // called after each turn

}

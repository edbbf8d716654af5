// One opponent a day, drawn for each player: who begins a game with him there and scores enough, finds a prize in the inbox.
#pragma once
#include "server/core/call.h"

namespace Lexaro {
struct BasePlayer;
struct FriendsModuleUser;
struct GameDetailDto;
struct LexaroGameCreateRequest;
}

namespace Lexaro::Server {

// 0: none is drawn yet
int OpponentOfTheDay(Call& call);
// null once it has been begun
Ref<FriendsModuleUser> FindMatchOfTheDay(Call& call, const std::vector<Ref<BasePlayer>>& ready);
// the card that he has tapped
bool IsOfAnotherDay(Call& call, const LexaroGameCreateRequest& request);
// after each turn
void CountMatchOfTheDay(Call& call, const GameDetailDto& game);

}

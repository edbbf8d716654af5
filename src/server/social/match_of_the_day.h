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

int OpponentOfTheDay(Call& call);                                                                     // 0: none is drawn yet
Ref<FriendsModuleUser> FindMatchOfTheDay(Call& call, const std::vector<Ref<BasePlayer>>& ready);  // null once it has been begun
bool IsOfAnotherDay(Call& call, const LexaroGameCreateRequest& request);                              // the card that he has tapped
void CountMatchOfTheDay(Call& call, const GameDetailDto& game);                                      // after each turn

}

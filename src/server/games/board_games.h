// What the modes have in common whose games are played on a board.
#pragma once
#include "rules/play/posted_actions.h"
#include "server/core/call.h"

namespace Lexaro {
class HxGameProgressManager;
struct LexaroGameCreateRequest;
}

namespace Lexaro::Server {

inline constexpr int FreeBoosts = 1;  // of each kind, for each player
inline constexpr int MinutesBetweenNudges = 60;

// ---- A new game ----

Text NewGameId();

// The player, who begins, then those whom he has asked for, or whom the server finds for him. Throws CommonException.
std::vector<int> FindPlayers(Call& call, const LexaroGameCreateRequest& request, size_t most);

Ref<GameDetailDto> NewBoardGame(
    const LexaroGameCreateRequest& request, const std::vector<int>& players, GameMode mode);
// with boosters
Ref<GameDetailDto> NewModernGame(const LexaroGameCreateRequest& request, const std::vector<int>& players);
// in what its players are told of it
void NoteRequest(GameDetailDto& game, const LexaroGameCreateRequest& request);
void DealRacks(const Ref<GameDetailDto>& game, GameLocale locale);  // its first action
// deals them, with all that a game on a board offers
void BeginGame(Call& call, const Ref<GameDetailDto>& game);
Ref<Response> KeepGame(Call& call, const Ref<GameDetailDto>& game);  // and tells the others

// ---- A running one ----

Ref<Error> WhyRefusedOnBoard(Call& call, GameDetailDto& game, const Ref<ActionBase>& action, Posts posts);
template <Posts posts>
Ref<Error> WhyRefusedOnBoard(Call& call, GameDetailDto& game, const Ref<ActionBase>& action) {
    return WhyRefusedOnBoard(call, game, action, posts);
}
// by the server's clock alone
Ref<Error> WhyRefusedInTime(Call& call, GameDetailDto& game, const Ref<ActionBase>& action, Posts posts);
template <Posts posts>
Ref<Error> WhyRefusedInTime(Call& call, GameDetailDto& game, const Ref<ActionBase>& action) {
    return WhyRefusedInTime(call, game, action, posts);
}
void NothingFollows(Call& call, GameDetailDto& game);
// its players have all the time in the world, or their clients watch it
void NeverRunsOut(HxGameProgressManager& manager);
void PayForTurns(Call& call, GameDetailDto& game);  // statistics, quests and stars
void PayWithBox(Call& call, GameDetailDto& game);  // and a prize box for the winner
// as it stands, for good; the words that he has laid are paid
void LeaveGame(Call& call, const Text& id);
void TellOthers(Call& call, const GameDetailDto& game);
void NoteInvitation(GameDetailDto& game);  // to whoever was asked to it and has not answered yet
void EndOverdueGame(Call& call, const Text& id);  // the clock of whoever is on turn has run out
void BeginTurnsAnew(Call& call);  // in all games with such clocks, when the date has moved

}

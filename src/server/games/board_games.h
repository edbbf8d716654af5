// What all modes share whose games are played on a board: creating a game, checking its turns, paying the
// players and ending it.
#pragma once
#include "rules/play/posted_actions.h"
#include "server/core/call.h"

namespace Lexaro {
class HxGameProgressManager;
struct LexaroGameCreateRequest;
}

namespace Lexaro::Server {

inline constexpr int FreeBoosts = 1;  // of each type, for each player
inline constexpr int MinutesBetweenNudges = 60;

// ---- A new game ----

Text NewGameId();

// The user ids of all players, `maxPlayers` at most. The caller comes first and begins. The others are the
// opponents that the request names, or that the server picks. Throws CommonException if an opponent doesn't
// exist or can't play with the caller.
std::vector<int> FindPlayers(Call& call, const LexaroGameCreateRequest& request, size_t maxPlayers);

Ref<GameDetailDto> NewBoardGame(
    const LexaroGameCreateRequest& request, const std::vector<int>& players, GameMode mode);
// A game in GameMode::MODERN, with boosts and the power meter.
Ref<GameDetailDto> NewModernGame(const LexaroGameCreateRequest& request, const std::vector<int>& players);
// Copies details of the request to the game's record, which all players receive.
void CopyRequestDetails(GameDetailDto& game, const LexaroGameCreateRequest& request);
// Changes the game's random seed until all players will get playable racks, or until it has tried often
// enough. Call this before DealRacks.
void ChooseRandomSeed(const Ref<GameDetailDto>& game);
void DealRacks(const Ref<GameDetailDto>& game, GameLocale locale);  // by applying the game's first action
// Adds the features that board games have in common, such as stars and daily points, and deals the racks.
void BeginGame(Call& call, const Ref<GameDetailDto>& game);
// Saves a new game and notifies the other players. Returns the answer for the caller.
Ref<Response> SaveNewGame(Call& call, const Ref<GameDetailDto>& game);

// ---- A running game ----

// Returns why the caller can't take this action now, or null if it is admitted. `isPosted` accepts the
// actions that clients of the mode may send. If the action extends the game, its price is taken here.
Ref<Error> AdmitBoardAction(
    Call& call, GameDetailDto& game, const Ref<ActionBase>& action, ActionFilter isPosted);
// A version for Mode::AdmitAction.
template <ActionFilter isPosted>
Ref<Error> AdmitBoardAction(Call& call, GameDetailDto& game, const Ref<ActionBase>& action) {
    return AdmitBoardAction(call, game, action, isPosted);
}
// The same for modes with a time limit: the action gets the date of the server's clock, whatever date the
// client has sent.
Ref<Error> AdmitTimedAction(
    Call& call, GameDetailDto& game, const Ref<ActionBase>& action, ActionFilter isPosted);
template <ActionFilter isPosted>
Ref<Error> AdmitTimedAction(Call& call, GameDetailDto& game, const Ref<ActionBase>& action) {
    return AdmitTimedAction(call, game, action, isPosted);
}
// For modes that have no progress to update, or that pay nothing.
void DoNothing(Call& call, GameDetailDto& game);
// For modes that have no time limit, or whose clients enforce it.
void IgnoreTimeout(HxGameProgressManager& manager);
// Counts the latest turns for statistics, quests and events, and pays the players' rewards for them.
void PayForTurns(Call& call, GameDetailDto& game);
void PayForTurnsAndWin(Call& call, GameDetailDto& game);  // PayForTurns, and a prize box for the winner
// Removes the game from the caller's list. The rewards for the words played so far are paid first.
void LeaveGame(Call& call, const Text& id);
// Notifies the other players that the game has changed, and lets a computer player on turn start to think.
void NotifyOthers(Call& call, const GameDetailDto& game);
// Sets the game's status: Requested until the invited player has played or accepted, then Playing.
void UpdateInvitationStatus(GameDetailDto& game);
// Ends a game in which the player on turn has run out of time.
void EndOverdueGame(Call& call, const Text& id);
// Restarts the current turn of all games with clocks. Called after the server's date has jumped.
void RestartTurns(Call& call);

}

// Answers questions about the match that is open on the board: its turns, in the order in which they were
// made, and how many of them the player has seen. OpenMatch (match/core/open_match.h) holds the match itself.
#pragma once
#include "base/answer.h"
#include "framework/mvvm/base_service.h"
#include "match/core/api/enums/turns.h"
#include "rules/play/api/enums/boosts.h"

namespace Lexaro {

struct GameDetailDto;
struct LexaroPlayerData;
struct LexaroTurnData;

class ILexaroTurnService : public virtual IBaseService {
public:
    using TurnList = std::vector<Ref<LexaroTurnData>>;

    virtual const TurnList& Turns() const = 0;
    virtual Ref<::Lexaro::GameDetailDto> GameDetailDto() const = 0;  // the newest record
    // Fetches the record from the server. Answers false if that fails, or if the server lacks a move.
    virtual void Refresh(Answer<bool> callback) = 0;

    // ---- Past turns; null when there is none ----

    // Whether the player's last turn is complete, but not confirmed by the server yet.
    virtual bool GetPendingLocalTurn() const = 0;
    virtual bool HasTurns() const = 0;  // boosts don't count
    virtual bool IsMyTurn() const = 0;
    virtual Ref<LexaroTurnData> GetLastNoticableTurn() const = 0;
    virtual Ref<LexaroTurnData> GetLastWordPlayedTurn() const = 0;
    virtual Ref<LexaroTurnData> GetGameOverTurn() const = 0;
    virtual TurnList GetBoostsUsed() const = 0;  // the player's, since the last word, newest first
    virtual Ref<LexaroTurnData> GetBoostUsed(BoostType type) const = 0;  // the player's, since the last turn
    virtual Ref<LexaroTurnData> GetCelebrationTurnType(CelebrationTurnType type) const = 0;
    virtual Ref<LexaroPlayerData> GetNextActivePlayerData(int currentUserId) const = 0;

    // ---- What the board has shown. It is saved on this device for each game. ----

    virtual bool HasGame(const Text& gameId) const = 0;
    virtual void SaveTurn(const Text& gameId, const Text& opponentTurnsShown) = 0;
    // How many of the opponent's turns the board has shown; -1 if it has never shown the game.
    virtual int GetTurnIndex(const Text& gameId) const = 0;
    virtual void ValidateSavedTurn(const Text& gameId, int opponentUserId) = 0;
    // The position in Turns() of the newest turn that the player has seen.
    virtual void SetLastSeenTurnIndex(const Ref<::Lexaro::GameDetailDto>& game, const Text& actionId) = 0;
    // Moves that position on to the player's own last turn, if that is newer, and returns it.
    virtual int GetLastSeenTurnIndex(const Ref<::Lexaro::GameDetailDto>& game) = 0;
    virtual bool CanShowMatchTransition(const Ref<::Lexaro::GameDetailDto>& game) const = 0;
    virtual bool IsChallenger(const Ref<::Lexaro::GameDetailDto>& game) const = 0;
};

}

// Questions about the match on the board (match/core/open_match.h holds it): its turns, in the order in which they were made,
// and how far they have been shown.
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
    // from the server; false while it does not have all moves
    virtual void Refresh(Answer<bool> callback) = 0;

    // ---- Looking back; null when there is none ----

    // the player's last turn is complete, and the server has not confirmed it
    virtual bool GetPendingLocalTurn() const = 0;
    virtual bool HasTurns() const = 0;  // other than boosts
    virtual bool IsMyTurn() const = 0;
    virtual Ref<LexaroTurnData> GetLastNoticableTurn() const = 0;
    virtual Ref<LexaroTurnData> GetLastWordPlayedTurn() const = 0;
    virtual Ref<LexaroTurnData> GetGameOverTurn() const = 0;
    virtual TurnList GetBoostsUsed() const = 0;  // by the player since the last word, newest first
    virtual Ref<LexaroTurnData> GetBoostUsed(BoostType type) const = 0;  // by the player since the last turn
    virtual Ref<LexaroTurnData> GetCelebrationTurnType(CelebrationTurnType type) const = 0;
    virtual Ref<LexaroPlayerData> GetNextActivePlayerData(int currentUserId) const = 0;

    // ---- What the board has shown, kept on this device for each game ----

    virtual bool HasGame(const Text& gameId) const = 0;
    virtual void SaveTurn(const Text& gameId, const Text& opponentTurnsShown) = 0;
    // how many turns of the opponent; -1 for a game never shown
    virtual int GetTurnIndex(const Text& gameId) const = 0;
    virtual void ValidateSavedTurn(const Text& gameId, int opponentUserId) = 0;
    virtual void SetLastSeenTurnIndex(const Ref<::Lexaro::GameDetailDto>& game, const Text& actionId) = 0;
    virtual int GetLastSeenTurnIndex(const Ref<::Lexaro::GameDetailDto>& game) = 0;
    virtual bool CanShowMatchTransition(const Ref<::Lexaro::GameDetailDto>& game) const = 0;
    virtual bool IsChallenger(const Ref<::Lexaro::GameDetailDto>& game) const = 0;
};

}

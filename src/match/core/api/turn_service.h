// The turns of the game on the board, in the order in which they were made, and what the board waits for.
#pragma once
#include "base/signal.h"
#include "framework/mvvm/base_service.h"
#include "match/core/api/enums/turns.h"
#include "platform/foundation/api/records/response.h"
#include "rules/play/api/enums/boosts.h"

namespace Lexaro {

struct GameDetailDto;
struct LexaroPlayerData;
struct LexaroTurnData;

struct TurnUpdateModel {
    Ref<LexaroTurnData> turn;
    Ref<GameDetailDto> dto;  // the record in which it stands
};

class ILexaroTurnService : public virtual IBaseService {
public:
    using TurnList = std::vector<Ref<LexaroTurnData>>;
    using TurnCallback = Function<void(const TurnUpdateModel&)>;

    // ---- The game: its record is registered, then Init reads it ----

    virtual void RegisterDto(Ref<GameDetailDto> game) = 0;
    virtual void Init() = 0;
    virtual void Destroy() = 0;
    virtual void OnDtoHydrate(const Ref<ResponseOf<GameDetailDto>>& response) = 0;  // a newer record; an older one is dropped
    virtual void ClearTurns(const Ref<GameDetailDto>& game) = 0;  // reads them anew; nobody waits for turns any more
    virtual void Refresh(Answer<bool> callback) = 0;  // from the server; false while it does not have all moves

    virtual const TurnList& Turns() const = 0;
    virtual Ref<::Lexaro::GameDetailDto> GameDetailDto() const = 0;
    Signal<> OnNewRecord;  // it is held, and its turns are read

    // ---- Waiting: called at once when it is there, else once when it comes ----

    virtual void GetTurn(int turnIndex, TurnCallback callback) = 0;                      // one of the player's own
    virtual void GetOpponentTurn(const Text& afterActionId, TurnCallback callback) = 0;  // the next that the board shows
    virtual bool HasOpponentTurn(const Text& afterActionId) const = 0;
    virtual void RegisterGameOverCallback(TurnCallback callback) = 0;  // stays
    virtual void RegisterOpponentFound(Function<void(int userId)> callback) = 0;
    virtual void RegisterAntesResolved(Function<void()> callback) = 0;  // stays
    virtual void UnregisterCallbacks() = 0;

    // ---- The player's turn that the server has not confirmed ----

    virtual void SetPendingLocalTurn(Ref<LexaroTurnData> turn) = 0;
    virtual bool GetPendingLocalTurn() const = 0;       // there is one, and it is complete
    virtual int GetSelfCompleteTurnIndex() const = 0;   // of the next one

    // ---- Looking back; null when there is none ----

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
    virtual int GetTurnIndex(const Text& gameId) const = 0;  // how many turns of the opponent; -1 for a game never shown
    virtual void ValidateSavedTurn(const Text& gameId, int opponentUserId) = 0;
    virtual void SetLastSeenTurnIndex(const Ref<::Lexaro::GameDetailDto>& game, const Text& actionId) = 0;
    virtual int GetLastSeenTurnIndex(const Ref<::Lexaro::GameDetailDto>& game) = 0;
    virtual bool CanShowMatchTransition(const Ref<::Lexaro::GameDetailDto>& game) const = 0;
    virtual bool IsChallenger(const Ref<::Lexaro::GameDetailDto>& game) const = 0;
};

}

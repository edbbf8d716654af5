// Answers questions about the turns of the open match, and remembers how far the board has shown each game.
#pragma once
#include "match/core/api/game_service.h"
#include "match/core/api/turn_service.h"
#include "modes/api/live_pvp_service.h"
#include "platform/foundation/common_service_factory.h"
#include "platform/games/api/game_data_service.h"
#include "platform/games/api/game_events.h"

namespace Lexaro {

struct ClassicLexaroDataParcel;

// Deletes what the device remembers of a game: which turns the board has shown, and how the tiles lay.
void ForgetGame(const Text& gameId);

// Keeps no turns of its own: queries go to the match that the game service holds, and progress
// goes to the device's preferences, which outlast the match.
class LexaroTurnService : public BaseService, public ILexaroTurnService, public Tracked {
public:
    LexaroTurnService();

    // Empty if no match is open, so callers can loop over it without a check.
    const TurnList& Turns() const override;
    Ref<::Lexaro::GameDetailDto> GameDetailDto() const override;
    void Refresh(Answer<bool> callback) override;

    bool GetPendingLocalTurn() const override;
    bool HasTurns() const override;
    bool IsMyTurn() const override;
    Ref<LexaroTurnData> GetLastNoticableTurn() const override;
    Ref<LexaroTurnData> GetLastWordPlayedTurn() const override;
    Ref<LexaroTurnData> GetGameOverTurn() const override;
    TurnList GetBoostsUsed() const override;
    Ref<LexaroTurnData> GetBoostUsed(BoostType type) const override;
    Ref<LexaroTurnData> GetCelebrationTurnType(CelebrationTurnType type) const override;
    Ref<LexaroPlayerData> GetNextActivePlayerData(int currentUserId) const override;

    bool HasGame(const Text& gameId) const override;
    void SaveTurn(const Text& gameId, const Text& opponentTurnsShown) override;
    int GetTurnIndex(const Text& gameId) const override;
    void ValidateSavedTurn(const Text& gameId, int opponentUserId) override;
    void SetLastSeenTurnIndex(const Ref<::Lexaro::GameDetailDto>& game, const Text& actionId) override;
    // Not const, because reading can move the saved mark forward to the player's own newest turn.
    int GetLastSeenTurnIndex(const Ref<::Lexaro::GameDetailDto>& game) override;
    bool CanShowMatchTransition(const Ref<::Lexaro::GameDetailDto>& game) const override;
    bool IsChallenger(const Ref<::Lexaro::GameDetailDto>& game) const override;

private:
    void OnGamesUpdated(const GamesUpdatedEvent& event);
    // Has to be asked again after waiting for the server, since a move may have started meanwhile.
    bool AcceptsServerRecords() const;

    // Defined in the .cpp file, so it can be used just there. The condition gets the turn itself,
    // not a Ref; the result is null if no turn meets it.
    template <class Condition>
    Ref<LexaroTurnData> FindNewestTurn(const Condition& condition) const;

    // Fetches records, and knows whether moves are still on their way.
    Service<IGameDataService> _gameData;
    Service<ILexaroGameService> _gameService;
    Service<ILivePVPService> _livePvp;
    // Holds the registrations from the constructor, one of which captures `this`.
    Connections _lasting;
};

}

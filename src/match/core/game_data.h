// What the client derives from the record of the open match: whose turn it is, by which rules it is played,
// how many turns and how much time are left, and what the player may do.
#pragma once
#include "match/core/api/enums/turns.h"
#include "match/core/api/rules_types.h"
#include "rules/play/api/records/boost_parcels.h"
#include "rules/play/api/records/classic_parcels.h"
#include "rules/play/api/records/game.h"
#include "rules/play/api/records/ladder_parcels.h"
#include "rules/play/api/records/limit_parcels.h"

namespace Lexaro {

struct LexaroTurnData;

class LexaroGameData : public Object {
public:
    using TurnList = std::vector<Ref<LexaroTurnData>>;

    static constexpr int SWAP_MINIMUM = 7;     // tiles that must be in the bag for an exchange
    static constexpr int FORFEITLOSS_MAX = 3;  // after more turns than this, giving up is always a loss
    static constexpr int MIN_WIDTH_ZOOM = 12;  // columns that a board must have to be zoomed

    explicit LexaroGameData(int userId) : SelfUserId(userId) {}

    void Refresh(Ref<::Lexaro::GameDetailDto> game);
    // `pendingLocalTurn`: the player has made a turn that the server hasn't confirmed yet.
    void CalculateTurnCounts(const TurnList& turns, bool pendingLocalTurn);
    void CalculateEndTurnTime(const Ref<LexaroTurnData>& lastShownTurn);

    // ---- The game ----

    const int SelfUserId;
    Ref<::Lexaro::GameDetailDto> GameDetailDto;  // the record itself, which BoardRules shares and changes
    ::Lexaro::LexaroRulesType LexaroRulesType{};
    ::Lexaro::GameLocale GameLocale{};
    Text TournamentId;
    std::optional<std::vector<double>> ScriptedRandom;  // random numbers for a tutorial's own game

    // Parts of the record. Each is null if the game doesn't have it.
    Ref<::Lexaro::ClassicLexaroDataParcel> ClassicLexaroDataParcel;
    Ref<BoostsDataParcel> BoostDataParcel;
    Ref<::Lexaro::SitNGoDataParcel> SitNGoDataParcel;
    Ref<WordPowerMeterDataParcel> WordPowerDataParcel;
    Ref<::Lexaro::GauntletDataParcel> GauntletDataParcel;
    Ref<::Lexaro::BlitzTimerDataParcel> BlitzTimerDataParcel;
    Ref<::Lexaro::AdventureDataParcel> AdventureDataParcel;

    Text GameId() const { return GameDetailDto ? GameDetailDto->GameId : Text(); }
    ::Lexaro::GameMode GameMode() const {
        return GameDetailDto ? GameDetailDto->GameMode : ::Lexaro::GameMode{};
    }
    ::Lexaro::GameType GameType() const {
        return GameDetailDto ? GameDetailDto->GameType : ::Lexaro::GameType{};
    }
    ::Lexaro::GameOverReason GameOverReason() const {
        return GameDetailDto ? GameDetailDto->GameOverReason : ::Lexaro::GameOverReason{};
    }
    ::Lexaro::CurrentPlayer CurrentPlayer() const;
    Ref<::Lexaro::BoardLayout> BoardLayout() const {
        return ClassicLexaroDataParcel ? ClassicLexaroDataParcel->BoardLayout : nullptr;
    }
    int TilesLeft() const;  // in the bag
    bool IsTournament() const { return TournamentId != nullptr; }

    // ---- Turns ----

    bool HasTurnLimit = false;
    bool FirstTurn = false;  // no turn was completed yet
    bool LastTurn = false;   // the player's last turn has come
    bool ShowTurnMessage = false;
    // How many turns there are and how many of them are left: in all, for the player, and for the opponent.
    int TurnCount = 0, Turn = 0;
    int SelfTurnCount = 0, SelfTurn = 0;
    int OpponentTurnCount = 0, OpponentTurn = 0;
    int SelfPlayedTurnCount = 0, OpponentPlayedTurnCount = 0;

    int GetUsedExtends() const;
    int GetNumMaximumExtensions() const;
    int ExtensionsRemaining() const;
    bool IsOvertimeAvailable() const;

    // ---- Time ----

    bool HasTimer = false;
    float TimeLimit = 0;  // seconds for a turn, or for a whole solo round
    float StartingTimeLimit = 0;  // TimeLimit at the beginning, before a round was extended
    float BufferTime = 0;  // seconds that a turn may be late
    DateTime ExpirationTime;  // when a solo round against the clock ends
    std::optional<DateTime> LastTurnDate;
    DateTime EndTurnTime;  // by the device's clock
    // By the server's clock. After this, the turn is over, even if the board is still showing something.
    DateTime MaxTurnTime;
    int AutoPassesLeft = 0;

    int StaleTime() const { return SitNGoDataParcel ? SitNGoDataParcel->StaleTime : 0; }
    int GetNumConsecutiveAutopasses(int userId) const;

    // ---- What the player may do, and is shown ----

    bool IsGameTurnBased() const { return LexaroRulesTypeExtensions::IsGameTypeTurnBased(LexaroRulesType); }
    bool IsGameTimed() const { return LexaroRulesTypeExtensions::IsGameTypeTimed(LexaroRulesType); }
    bool ShouldShowUpsell() const;
    bool ShouldShowEott() const;
    bool CanCancel() const;
    bool IsForfeitLoss() const;
    bool CanZoom() const;
    bool CanTileSwap() const { return TilesLeft() >= SWAP_MINIMUM; }

private:
    void ReadTimer();
    void ReadTurnLimit();
    void ReadLastTurnDate();
    void CalculateLastTurn();
    bool ShouldShowTurnMessageGauntlet(int turn, int numTurns) const;

    DateTime _lastRefreshTime;  // by the server's clock
    DateTime _roundEnd;  // ExpirationTime when EndTurnTime was last calculated
};

}

// The open match: its record, the rules that are applied to it, its turns, and how far the board has shown
// them. The game service makes one when a match begins. The search for a duel has one of its own, until an
// opponent is found. New records come in only by these calls:
//
//   match->UpdateRecord(record);  // a newer record of this match; it refuses older ones, and those of other matches
//   match->Open(record);  // replaces whatever was known
//
// The board plays in Record. Only while it still has to show a turn of the opponent, it keeps the record from
// before that turn.
#pragma once
#include "base/signal.h"
#include "match/core/api/turn_service.h"
#include "match/core/board_rules.h"

namespace Lexaro {

class LexaroGameData;

struct TurnUpdateModel {
    Ref<LexaroTurnData> turn;
    Ref<GameDetailDto> record;  // the record that contains the turn
};

std::vector<Ref<ActionBase>> ActionsOf(const GameDetailDto& game);  // empty for games without a board

class OpenMatch : public Object, public Referable {
public:
    using TurnList = ILexaroTurnService::TurnList;
    using TurnCallback = Function<void(const TurnUpdateModel&)>;

    explicit OpenMatch(int ownId);

    // ---- New records ----

    void Open(Ref<GameDetailDto> record);  // also drops all callbacks
    void UpdateRecord(Ref<GameDetailDto> record);
    // For a record that contradicts what was known. The board starts again from it.
    void RestartFrom(Ref<GameDetailDto> record);
    Signal<> OnNewRecord;  // raised when Record and Turns are up to date

    // ---- What is known ----

    // The newest record: from the server, or with the player's last move.
    const Ref<GameDetailDto>& Record() const { return _record; }
    const TurnList& Turns() const { return _turns; }  // all turns in Record, the oldest first
    int GetSelfCompleteTurnIndex() const { return _nextOwnTurnIndex; }  // the index of the player's next turn

    const Ref<LexaroGameData> Data;  // what the client derives from the record
    Ref<LexaroTurnData> UnconfirmedTurn;  // the player's last turn, until the server's record has it
    Ref<LexaroTurnData> LastShownTurn;  // the newest turn that the board has shown, or null
    std::unique_ptr<BoardRules> Rules;  // for the record that the board shows; null without a board

    // ---- Callbacks. Those for a turn are called once: now if the turn is known, or else when it comes. ----

    void GetTurn(int turnIndex, TurnCallback callback);  // a turn of the player's own
    // The first turn after that action which the board has to show.
    void GetOpponentTurn(const Text& afterActionId, TurnCallback callback);
    bool HasOpponentTurn(const Text& afterActionId) const {
        return FindOpponentTurn(afterActionId) != nullptr;
    }
    // Unlike the others, this callback and the one for antes can be called more than once.
    void RegisterGameOverCallback(TurnCallback callback) { _gameOverCallback = std::move(callback); }
    // `userId` is only set in duels, and 0 in other modes.
    void RegisterOpponentFound(Function<void(int userId)> callback) {
        _opponentFoundCallback = std::move(callback);
    }
    void RegisterAntesResolved(Function<void()> callback) { _antesResolvedCallback = std::move(callback); }
    void UnregisterCallbacks();

private:
    bool AreTurnsWrong(const GameDetailDto& game) const;
    void ReadTurns(const Ref<GameDetailDto>& game);
    void NotifyOpponentFound(const GameDetailDto& game);
    Ref<LexaroTurnData> CreateTurn(const Ref<ActionBase>& action, const GameDetailDto& game);
    Ref<LexaroPlayerData> PlayerOf(int userId, std::string_view actionName) const;
    bool IsCloseGame(const GameDetailDto& game) const;
    void NotifyOfTurn(const Ref<LexaroTurnData>& turn, bool isOwn);
    Ref<LexaroTurnData> FindOpponentTurn(const Text& afterActionId) const;

    Ref<GameDetailDto> _record;
    TurnList _turns;
    int _nextOwnTurnIndex = 0;

    TurnCallback _ownTurnCallback, _opponentTurnCallback, _gameOverCallback;
    Function<void(int)> _opponentFoundCallback;
    Function<void()> _antesResolvedCallback;
};

}

// The match that is open: its record, the rules that play in it, its turns, and how far the board has shown them. The game
// service makes it when a match begins, and the search for a duel one of its own until then; nobody else keeps any of this. The
// record comes in by one door:
//
//   match->Take(record);  // news of this match: of another one, or older, it is refused
//   match->Open(record);  // all anew, whatever was held
//
// The board plays in Record. Only while a turn of the opponent is still to be shown, it stays with the one before.
#pragma once
#include "base/signal.h"
#include "match/core/api/turn_service.h"
#include "match/core/board_rules.h"

namespace Lexaro {

class LexaroGameData;

struct TurnUpdateModel {
    Ref<LexaroTurnData> turn;
    Ref<GameDetailDto> dto;  // the record in which it stands
};

std::vector<Ref<ActionBase>> ActionsOf(const GameDetailDto& game);  // none when it is of another kind

class OpenMatch : public Object, public Referable {
public:
    using TurnList = ILexaroTurnService::TurnList;
    using TurnCallback = Function<void(const TurnUpdateModel&)>;

    explicit OpenMatch(int ownId);

    // ---- The door ----

    void Open(Ref<GameDetailDto> record);  // nobody waits for turns any more
    void Take(Ref<GameDetailDto> record);
    void StartAgain(Ref<GameDetailDto> record);  // the server's history is another one: the board is told
    Signal<> OnNewRecord;  // it is held, and its turns are read

    // ---- What is known ----

    // the newest, from the server or with the player's last move
    const Ref<GameDetailDto>& Record() const { return _record; }
    const TurnList& Turns() const { return _turns; }  // all in Record, in their order
    int GetSelfCompleteTurnIndex() const { return _nextOwnIndex; }  // of the player's next one

    const Ref<LexaroGameData> Data;  // what the client makes of the record
    Ref<LexaroTurnData> Unconfirmed;  // the player's last one, while the server does not have it
    Ref<LexaroTurnData> Shown;  // the newest that the board shows; null before the first
    std::unique_ptr<BoardRules> Rules;  // in the record that the board shows; null until there is a board

    // ---- Waiting: called at once when it is there, else once when it comes ----

    void GetTurn(int turnIndex, TurnCallback callback);  // one of the player's own
    void GetOpponentTurn(const Text& afterActionId, TurnCallback callback);  // the next that the board shows
    bool HasOpponentTurn(const Text& afterActionId) const {
        return FindOpponentTurn(afterActionId) != nullptr;
    }
    // stays
    void RegisterGameOverCallback(TurnCallback callback) { _gameOverCallback = std::move(callback); }
    void RegisterOpponentFound(Function<void(int userId)> callback) { _opponentFound = std::move(callback); }
    void RegisterAntesResolved(Function<void()> callback) { _antesResolved = std::move(callback); }  // stays
    void UnregisterCallbacks();

private:
    bool AreTurnsWrong(const GameDetailDto& game) const;
    void Read(const Ref<GameDetailDto>& game);
    void TellOpponentFound(const GameDetailDto& game);
    Ref<LexaroTurnData> TurnOf(const Ref<ActionBase>& action, const GameDetailDto& game);
    Ref<LexaroPlayerData> PlayerOf(int userId, std::string_view what) const;
    bool IsCloseGame(const GameDetailDto& game) const;
    void TellTurn(const Ref<LexaroTurnData>& turn, bool isOwn);
    Ref<LexaroTurnData> FindOpponentTurn(const Text& afterActionId) const;

    Ref<GameDetailDto> _record;
    TurnList _turns;
    int _nextOwnIndex = 0;

    TurnCallback _selfCallback, _opponentCallback, _gameOverCallback;
    Function<void(int)> _opponentFound;
    Function<void()> _antesResolved;
};

}

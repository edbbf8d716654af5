// For tests and benchmarks: the whole client on the match screen, played with the pointer against the real server.
//
//   RunningMatch match;
//   match.Open();          // starts the client, creates a game and enters it: it is the player's turn
//   match.LayWord();       // one that the rack allows
//   match.Tap("Play");
//   match.AwaitTurn();     // the opponent has answered
#pragma once
#include "app/startup/testing.h"
#include "engine/math.h"
#include "match/board/api/board_manager.h"
#include "match/core/board_model.h"

namespace Lexaro {

class RunningMatch : public RunningGame {
public:
    // ---- Getting there ----

    // the seed decides on the racks and the opponent's moves
    void Open(GameMode mode = GameMode::CLASSIC, int seed = 7);
    Ref<GameDetailDto> Create(GameMode mode = GameMode::CLASSIC, std::vector<int> opponents = {11},
        GameLocale locale = GameLocale::English_US);
    void Enter(const Text& gameId, Where where = Where::current());  // until its round has started
    void Show(const Ref<GameDetailDto>& game);  // one that the server does not have

    // ---- The match; these throw outside one ----

    static bool IsOnBoard();
    static IBoardManager& Manager();
    static BoardModel& Board() { return *Manager().BoardModel(); }
    static std::string Rack();  // slot by slot: "ta_e..s", with a blank and two free slots

    void AwaitState(BoardManagerStates state, Where where = Where::current());
    void AwaitTurn(Where where = Where::current());  // the player's next one; or the end of the game
    void GiveUp(Where where = Where::current());  // a match pays for its words at its end

    static Text BestWord();  // to be typed: it brings most, and has no blanks; or none

    // ---- With the pointer ----

    static Vec2 At(TileLayer layer, int index);  // on the screen
    void Carry(Vec2 from, Vec2 to);
    void Lay(const Text& letter, int square, bool asBlank = false);
    bool LayWord(double skill = 1);  // 1 the best, 0 any; false when there is none
    // in the menu, which it opens
    void Choose(std::initializer_list<std::string_view> buttons, Where where = Where::current());
};

}

// For tests and benchmarks: runs the whole client with a match on the screen. The test plays with the
// pointer, against the real server.
//
//   RunningMatch match;
//   match.StartMatch();    // starts the client, creates a game and enters it
//   match.LayWord();       // lays the best word that the rack allows
//   match.Tap("Play");
//   match.AwaitTurn();     // until the opponent has answered
#pragma once
#include "app/startup/testing.h"
#include "engine/math.h"
#include "match/board/api/board_manager.h"
#include "match/core/board_model.h"

namespace Lexaro {

class RunningMatch : public RunningGame {
public:
    // ---- Entering a match ----

    // Starts the client. The seed determines the racks and the opponents' moves in the next games.
    void StartWithSeed(int seed = 7);
    void StartMatch(GameMode mode = GameMode::CLASSIC, int seed = 7);  // also creates a game and enters it
    Ref<GameDetailDto> CreateGame(GameMode mode = GameMode::CLASSIC, std::vector<int> opponents = {11},
        GameLocale locale = GameLocale::English_US);
    // Enters a game from the player's list. Returns when its round has started.
    void EnterGame(const Text& gameId, Where where = Where::current());
    void ShowGame(const Ref<GameDetailDto>& game);  // for a game that the server doesn't have

    // ---- The match ----

    static bool IsOnBoard();
    // Throws if no match is on the screen. So do the functions below.
    static IBoardManager& Manager();
    static BoardModel& Board() { return *Manager().BoardModel(); }
    // The letters from slot to slot, such as "ta_e..s", which has a blank and two free slots.
    static std::string Rack();

    void AwaitState(BoardManagerStates state, Where where = Where::current());
    void AwaitTurn(Where where = Where::current());  // until the player's next turn, or the end of the match
    void AwaitRack(Where where = Where::current());  // the same, and until the rack has appeared
    // Resigns, which ends the match. Only then does the server pay for its words.
    void GiveUp(Where where = Where::current());

    // The word that scores most without a blank, so that the test can type it. Empty if there is none.
    static Text BestWord();

    // ---- With the pointer ----

    // A place on the screen. Squares count row by row, from 0 in the upper left corner.
    static Vec2 PositionOf(TileLayer layer, int index);
    void Drag(Vec2 from, Vec2 to);
    void TapAt(Vec2 position) { Drag(position, position); }
    void LayTile(const Text& letter, int square, bool asBlank = false);
    // Lays a word. With the skill 1 it is the best one, with 0 any. Returns false if the rack allows no word.
    bool LayWord(double skill = 1);
    // Lays a word, plays it, and returns at the player's next turn, or at the end of the match.
    void PlayAWord(double skill = 1, Where where = Where::current());
    // Opens the menu, and taps these buttons in it.
    void ChooseInMenu(std::initializer_list<std::string_view> buttons, Where where = Where::current());
};

}

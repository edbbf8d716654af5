// The client's side of the squares and tiles that only adventures have. The rules decide what they do, and
// the client reads the results from the game's record.
#pragma once
#include "base/routine.h"
#include "modes/api/adventures_board.h"

namespace Lexaro {

class BoardModel;
class BoardTiles;
struct GoldenTile;

class SpecialSquares final : public IAdventuresBoard {
public:
    void GenerateTiles(BoardSquares& squares) override;
    void ModifyScores(int userId, const std::vector<Ref<TileModel>>& keptTiles,
        const std::vector<Ref<TileModel>>& drawnTiles) override;
};

// Animates what the player's last word has set off. The kinds follow one another: generators, the premium
// squares that they have made, golden tiles, and changing premium squares.
class EndTurnAnimationsController {
public:
    explicit EndTurnAnimationsController(BoardModel& board);
    Routine Run();

private:
    void ActivateGenerators();
    void ScatterPremiums();
    void SendGoldenTiles();
    void ChangePremiums();

    std::vector<int> PremiumsMadeBy(int generator) const;
    // Makes Run() wait for one more animation. Returns the callback for the end of this animation.
    template <class... Args>
    auto AwaitAnimation() {
        ++*_animationCount;
        return [running = _animationCount](Args...) { --*running; };
    }

    BoardModel& _board;
    std::vector<int> _coveredSquares;  // the squares that the last word has covered, ascending
    // How many animations of the current kind Run() is waiting for. Each kind has a number of its own, so an
    // animation that ends too late doesn't disturb the next kind.
    std::shared_ptr<int> _animationCount;
};

// How many squares are still missing on the way to the finish line. The largest int if there is no way.
int SquaresToFinishLine(const BoardTiles& tiles);

// Names the squares, so that tutorials can find them: "FtueElement_StartingPoint_0" is the first free start.
void RenameSquaresForFtue(const BoardTiles& tiles);

}

// The client's side of the squares and tiles that only adventures have. The rules decide; this reads what they have noted.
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
    void ModifyScores(int userId, const std::vector<Ref<TileModel>>& kept,
        const std::vector<Ref<TileModel>>& drawn) override;
};

// Shows what the player's last word has set off, one kind after the other: generators, the premiums that they have made,
// golden tiles, and the premiums that change.
class EndTurnAnimationsController {
public:
    explicit EndTurnAnimationsController(BoardModel& board);
    Routine Run();

private:
    void ActivateGenerators();
    void ScatterPremiums();
    void SendGoldenTiles();
    void ChangePremiums();

    std::vector<int> GeneratedBy(int generator) const;
    template <class... Args>
    auto Count() {  // of one more animation that is waited for: what it calls at its end
        ++*_running;
        return [running = _running](Args...) { --*running; };
    }

    BoardModel& _board;
    std::vector<int> _played;  // squares, ascending
    std::shared_ptr<int> _running;
};

// The fewest squares that are still to be covered up to the finish line; the largest number when no way leads there.
int SquaresToFinishLine(const BoardTiles& tiles);

// Gives the squares names by which tutorials find them: "FtueElement_StartingPoint_0" is the first start that is free.
void RenameSquaresForFtue(const BoardTiles& tiles);

}

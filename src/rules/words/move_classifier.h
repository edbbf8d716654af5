// Tells what kind of move a word is. The word must not be on the board yet: it puts a new tile on each empty
// square that it covers.
#pragma once
#include "rules/board/api/records/board_state.h"
#include "rules/modes/api/enums/coaching_assessment.h"
#include "rules/words/found_move.h"

namespace Lexaro {

WordSquares SquaresOf(const Move& move);

// A square of a board. Outside the board, IsValid() is false.
class MoveSquare {
public:
    MoveSquare(const BoardLayout& layout, const BoardState& state, int column, int row)
        : _layout(&layout), _state(&state), _column(column), _row(row) {}

    bool IsValid() const {
        return _column >= 0 && _row >= 0 && _column < _layout->Width && _row < _layout->Height;
    }
    int Index() const { return _row * _layout->Width + _column; }
    int Column() const { return _column; }
    int Row() const { return _row; }
    bool HasTile() const { return IsValid() && _state->HasTileOnIndex(Index()); }
    bool IsEmpty() const { return IsValid() && !HasTile(); }
    const Square& operator*() const { return _layout->Squares[Index()]; }
    const Square* operator->() const { return &**this; }

    MoveSquare Step(int columns, int rows) const {
        return {*_layout, *_state, _column + columns, _row + rows};
    }
    // Along() steps in the direction of a word, Aside() at a right angle to it.
    MoveSquare Along(bool isVertical, int steps) const {
        return isVertical ? Step(0, steps) : Step(steps, 0);
    }
    MoveSquare Aside(bool isVertical, int steps) const { return Along(!isVertical, steps); }

private:
    const BoardLayout* _layout;
    const BoardState* _state;
    int _column, _row;
};

std::vector<MoveSquare> GenerateSquares(
    const BoardLayout& layout, const BoardState& state, const WordSquares& word);

class MoveClassifier {
public:
    MoveClassifier(const BoardLayout& layout, const BoardState& state) : _layout(layout), _state(state) {}

    EducationMoveFeatures GetMoveFeatures(const WordSquares& word, bool isBingo) const;

    // Whether the word adds a letter to a crossing word that already has two letters or more.
    bool IsHook(const WordSquares& word) const;
    // The number of words that the move forms if it lies alongside other tiles, otherwise 0.
    int IsParallel(const WordSquares& word) const;
    bool UsesPremiumSquare(const WordSquares& word) const;  // the start square doesn't count

private:
    const BoardLayout& _layout;
    const BoardState& _state;
};

}

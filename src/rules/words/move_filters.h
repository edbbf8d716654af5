// Filters that select some of the moves that the generator finds, or pass them on to other filters.
#pragma once
#include "rules/words/move_risk_evaluator.h"

namespace Lexaro {

// ---- The best move ----

// Keeps the move with the highest score. Of several such moves, the one with the lowest risk wins, then the
// one that was found first.
class MaxValidMovesFilter : public IDawgScannerMoveFilter {
public:
    MaxValidMovesFilter(const BoardLayout& layout, const BoardState& state, GameLocale locale)
        : _layout(layout), _classifier(layout, state), _riskEvaluator(layout, state, locale) {}
    void Add(const FoundMove& move) final;

    std::optional<::Lexaro::Move> Move;

protected:
    // Derived classes can restrict the choice.
    virtual bool IsCandidate(const FoundMove&) const { return true; }
    const MoveClassifier& Classifier() const { return _classifier; }

private:
    int RiskOf(const FoundMove& move) const;

    const BoardLayout& _layout;
    MoveClassifier _classifier;
    MoveRiskEvaluator _riskEvaluator;
    int _currentMoveRisk = 0;
};

// Considers only moves that don't use a certain tile, which is better kept on the rack. The tile is given
// as the number of its letter, or as Dawg::Blank.
class MaxValidMoveWithoutUndesiredTileFilter : public MaxValidMovesFilter {
public:
    MaxValidMoveWithoutUndesiredTileFilter(
        const BoardLayout& layout, const BoardState& state, GameLocale locale, int undesiredTile)
        : MaxValidMovesFilter(layout, state, locale),
          _layout(layout),
          _state(state),
          _undesiredTile(undesiredTile) {}

private:
    bool IsCandidate(const FoundMove& move) const override;

    const BoardLayout& _layout;
    const BoardState& _state;
    int _undesiredTile;
};

// ---- Other filters ----

// Finds the squares on which at least one move lays a tile.
class MovesMapFilter : public IDawgScannerMoveFilter {
public:
    MovesMapFilter(const BoardLayout& layout, const BoardState& state)
        : Result(layout.Squares.size()), _layout(layout), _state(state) {}
    void Add(const FoundMove& move) override;
    std::vector<bool> Result;  // by square

private:
    const BoardLayout& _layout;
    const BoardState& _state;
};

// Passes each move to several filters, so that one search is enough for all.
class CompositeDawgScannerMoveFilter : public IDawgScannerMoveFilter {
public:
    CompositeDawgScannerMoveFilter() = default;
    CompositeDawgScannerMoveFilter(std::vector<IDawgScannerMoveFilter*> filters)
        : _filters(std::move(filters)) {}
    void AddFilter(IDawgScannerMoveFilter& filter) { _filters.push_back(&filter); }
    void Add(const FoundMove& move) override {
        for (auto* filter : _filters) filter->Add(move);
    }

protected:
    std::vector<IDawgScannerMoveFilter*> _filters;
};

}

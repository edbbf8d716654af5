// Filters that keep a choice of the moves found, or pass it on.
#pragma once
#include "rules/words/move_risk_evaluator.h"

namespace Lexaro {

// ---- The best move of a kind: the highest score, among equal ones the lowest risk, then the first found ----

class MaxValidMovesFilter : public IDawgScannerMoveFilter {
public:
    MaxValidMovesFilter(const BoardLayout& layout, const BoardState& state, GameLocale locale)
        : _layout(layout), _classifier(layout, state), _riskEvaluator(layout, state, locale) {}
    void Add(const FoundMove& move) final;

    std::optional<::Lexaro::Move> Move;

protected:
    virtual bool IsOfKind(const FoundMove&) const { return true; }
    const MoveClassifier& Classifier() const { return _classifier; }

private:
    int RiskOf(const FoundMove& move) const;

    const BoardLayout& _layout;
    MoveClassifier _classifier;
    MoveRiskEvaluator _riskEvaluator;
    int _currentMoveRisk = 0;
};

// Without a tile that had better stay on the rack: a letter's number, or Dawg::Blank.
class MaxValidMoveWithoutUndesiredTileFilter : public MaxValidMovesFilter {
public:
    MaxValidMoveWithoutUndesiredTileFilter(
        const BoardLayout& layout, const BoardState& state, GameLocale locale, int undesiredTile)
        : MaxValidMovesFilter(layout, state, locale),
          _layout(layout),
          _state(state),
          _undesiredTile(undesiredTile) {}

private:
    bool IsOfKind(const FoundMove& move) const override;

    const BoardLayout& _layout;
    const BoardState& _state;
    int _undesiredTile;
};

// ---- Others ----

// The squares on which some move lays a tile.
class MovesMapFilter : public IDawgScannerMoveFilter {
public:
    MovesMapFilter(const BoardLayout& layout, const BoardState& state)
        : Result(layout.Squares.size()), _layout(layout), _state(state) {}
    void Add(const FoundMove& move) override;
    std::vector<bool> Result;

private:
    const BoardLayout& _layout;
    const BoardState& _state;
};

// Several choices from one search.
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

// More filters for moves found (rules/words/move_filters.h): the best of other kinds, and some that pass moves on.
#pragma once
#include "rules/words/move_filters.h"

namespace Lexaro {

// Like the four structs after it, this one only decides which moves count. The constructor and the
// rest of the behaviour are inherited from MaxValidMovesFilter.
struct MaxBingoMoveFilter : MaxValidMovesFilter {
    using MaxValidMovesFilter::MaxValidMovesFilter;
    bool IsOfKind(const FoundMove& move) const override { return move.isBingo; }
};
struct MaxHookMoveFilter : MaxValidMovesFilter {
    using MaxValidMovesFilter::MaxValidMovesFilter;
    bool IsOfKind(const FoundMove& move) const override { return Classifier().IsHook(move); }
};
struct MaxParallelMoveFilter : MaxValidMovesFilter {
    using MaxValidMovesFilter::MaxValidMovesFilter;
    // The result of IsParallel is used as a yes or no, so anything but zero counts.
    bool IsOfKind(const FoundMove& move) const override { return Classifier().IsParallel(move); }
};
struct MaxParallelHookMoveFilter : MaxValidMovesFilter {
    using MaxValidMovesFilter::MaxValidMovesFilter;
    // Both conditions must hold for the same move. IsParallel is not evaluated if the move is no
    // hook.
    bool IsOfKind(const FoundMove& move) const override { return Classifier().IsHook(move) && Classifier().IsParallel(move); }
};
struct MaxScoringSpotMoveFilter : MaxValidMovesFilter {
    using MaxValidMovesFilter::MaxValidMovesFilter;
    bool IsOfKind(const FoundMove& move) const override { return Classifier().UsesPremiumSquare(move); }
};

// Passes on the words that another list has too, such as the common ones.
class OnlySpecificDawgMoves : public IDawgScannerMoveFilter {
public:
    // The inner filter is held by reference and must live at least as long as this one. The same
    // holds for ExactLengthWordMovesFilter.
    OnlySpecificDawgMoves(Ref<Dawg> dawg, IDawgScannerMoveFilter& inner) : _dawg(std::move(dawg)), _inner(inner) {}
    void Add(const FoundMove& move) override {
        // Other moves are dropped silently, so the inner filter's result covers only words in both
        // lists.
        if (_dawg->HasWord(move.Word())) _inner.Add(move);
    }

private:
    Ref<Dawg> _dawg;
    IDawgScannerMoveFilter& _inner;
};

class ExactLengthWordMovesFilter : public IDawgScannerMoveFilter {
public:
    ExactLengthWordMovesFilter(int length, IDawgScannerMoveFilter& inner) : _length(length), _inner(inner) {
        // A length that is too small fails when the filter is made, not later as a search without
        // results. A length of 2 is still accepted.
        if (length < 2) throw InvalidOperation("Minimum length is 2");
    }
    void Add(const FoundMove& move) override {
        if (move.length == _length) _inner.Add(move);
    }

private:
    int _length;
    IDawgScannerMoveFilter& _inner;
};

// Several choices from one search.
class CompositeDawgScannerMoveFilter : public IDawgScannerMoveFilter {
public:
    // The list is taken over, but the filters in it still belong to the caller. They must outlive
    // this object, and none may be null.
    CompositeDawgScannerMoveFilter(std::vector<IDawgScannerMoveFilter*> filters) : _filters(std::move(filters)) {}
    void Add(const FoundMove& move) override {
        // Each filter sees every move, in the order of the list, whatever the others do with it.
        // As this class is a filter too, it can be nested or wrapped.
        for (auto* filter : _filters) filter->Add(move);
    }

private:
    std::vector<IDawgScannerMoveFilter*> _filters;
};

}

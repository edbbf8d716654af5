// More filters of moves: for whoever plans a turn by what its words do on the board.
#pragma once
#include "platform/foundation/random.h"
#include "rules/words/dawg_board_scanner.h"
#include "rules/words/move_filters.h"

namespace Lexaro {

// ---- The best move of a kind ----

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
    bool IsOfKind(const FoundMove& move) const override { return Classifier().IsParallel(move); }
    int WordsFormed() const { return Move ? Classifier().IsParallel(SquaresOf(*Move)) : 0; }
};
struct MaxParallelHookMoveFilter : MaxValidMovesFilter {
    using MaxValidMovesFilter::MaxValidMovesFilter;
    bool IsOfKind(const FoundMove& move) const override {
        return Classifier().IsHook(move) && Classifier().IsParallel(move);
    }
};
struct MaxScoringSpotMoveFilter : MaxValidMovesFilter {
    using MaxValidMovesFilter::MaxValidMovesFilter;
    bool IsOfKind(const FoundMove& move) const override { return Classifier().UsesPremiumSquare(move); }
};

// ---- Others ----

// Any move of the band, each as likely as the others; without one the nearest outside, the higher of two equally near.
class ScoreInRangeMoveFilter : public IDawgScannerMoveFilter {
public:
    ScoreInRangeMoveFilter(const BoardLayout& layout, int randomSeed, int min, int max);
    void Add(const FoundMove& move) override;
    std::optional<Move> Selected() const;

private:
    const BoardLayout& _layout;
    PseudoRandom _random;
    int _min, _max;
    int _count = 0;  // of moves in the band
    std::optional<Move> _selected, _biggestMin, _smallestMax;
};

// Passes on the words that another list has too, such as the common ones.
class OnlySpecificDawgMoves : public IDawgScannerMoveFilter {
public:
    OnlySpecificDawgMoves(Ref<Dawg> dawg, IDawgScannerMoveFilter& inner)
        : _dawg(std::move(dawg)), _inner(inner) {}
    void Add(const FoundMove& move) override {
        if (_dawg->HasWord(move.Word())) _inner.Add(move);
    }
    IDawgScannerMoveFilter& Inner() const { return _inner; }

private:
    Ref<Dawg> _dawg;
    IDawgScannerMoveFilter& _inner;
};

class ExactLengthWordMovesFilter : public IDawgScannerMoveFilter {
public:
    ExactLengthWordMovesFilter(int length, IDawgScannerMoveFilter& inner) : _length(length), _inner(inner) {
        if (length < 2) throw InvalidOperation("Minimum length is 2");
    }
    void Add(const FoundMove& move) override {
        if (move.length == _length) _inner.Add(move);
    }
    template <class M>
    M& Inner() const {
        if (auto* inner = dynamic_cast<M*>(&_inner)) return *inner;
        throw InvalidOperation(
            Concat("Inner ", TypeName(typeid(_inner)), " is not of type ", TypeName(typeid(M)), "."));
    }

private:
    int _length;
    IDawgScannerMoveFilter& _inner;
};

// Several choices from one search, to be found again by their type.
class SearchableMoveFilters : public CompositeDawgScannerMoveFilter {
public:
    using CompositeDawgScannerMoveFilter::CompositeDawgScannerMoveFilter;

    template <class M>
    bool HasFilter() const {  // directly
        return std::ranges::any_of(
            _filters, [](auto* filter) { return dynamic_cast<M*>(filter) != nullptr; });
    }
    // Those within others first; null for none.
    template <class M>
    M* GetFilter(Callee<bool(M&)> fits = [](M&) { return true; }) const {
        for (auto* filter : _filters) {
            auto* narrowed = dynamic_cast<OnlySpecificDawgMoves*>(filter);
            if (auto* inner = narrowed ? dynamic_cast<M*>(&narrowed->Inner()) : nullptr;
                inner && fits(*inner)) {
                return inner;
            }
            auto* nested = dynamic_cast<SearchableMoveFilters*>(narrowed ? &narrowed->Inner() : filter);
            if (auto* inner = nested ? nested->template GetFilter<M>(fits) : nullptr) return inner;
        }
        for (auto* filter : _filters) {
            if (auto* own = dynamic_cast<M*>(filter); own && fits(*own)) return own;
        }
        return nullptr;
    }
    template <class M>
    M& GetFilterOrFail(Callee<bool(M&)> fits = [](M&) { return true; }) const {
        if (auto* found = GetFilter<M>(fits)) return *found;
        throw InvalidOperation(Concat("Cannot find filter of type ", TypeName(typeid(M)), "."));
    }
};

// ---- A few of all moves, which count nothing for blanks that lie in words across ----

std::vector<Move> ScanHigherScoreMoves(const DawgBoardScanner& scanner, const BoardLayout& layout,
    const BoardState& state, Rack rack, size_t maxMoves, int maxOverlapTiles);
std::vector<Move> ScanMidScoreMoves(const DawgBoardScanner& scanner, const BoardLayout& layout,
    const BoardState& state, Rack rack, size_t maxMoves, int scoreRange, int scoreMedianDifference);

}

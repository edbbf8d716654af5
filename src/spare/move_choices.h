// More filters for the moves that a search finds (rules/words/move_filters.h). They select moves by what the
// word does on the board, by score, by length or by word list.
#pragma once
#include "platform/foundation/random.h"
#include "rules/words/dawg_board_scanner.h"
#include "rules/words/move_filters.h"

namespace Lexaro {

// ---- The best move of a kind ----

struct MaxBingoMoveFilter : MaxValidMovesFilter {
    using MaxValidMovesFilter::MaxValidMovesFilter;
    bool IsCandidate(const FoundMove& move) const override { return move.isBingo; }
};
struct MaxHookMoveFilter : MaxValidMovesFilter {
    using MaxValidMovesFilter::MaxValidMovesFilter;
    bool IsCandidate(const FoundMove& move) const override { return Classifier().IsHook(move); }
};
struct MaxParallelMoveFilter : MaxValidMovesFilter {
    using MaxValidMovesFilter::MaxValidMovesFilter;
    bool IsCandidate(const FoundMove& move) const override { return Classifier().IsParallel(move); }
    int WordsFormed() const { return Move ? Classifier().IsParallel(SquaresOf(*Move)) : 0; }
};
struct MaxParallelHookMoveFilter : MaxValidMovesFilter {
    using MaxValidMovesFilter::MaxValidMovesFilter;
    bool IsCandidate(const FoundMove& move) const override {
        return Classifier().IsHook(move) && Classifier().IsParallel(move);
    }
};
struct MaxScoringSpotMoveFilter : MaxValidMovesFilter {
    using MaxValidMovesFilter::MaxValidMovesFilter;
    bool IsCandidate(const FoundMove& move) const override { return Classifier().UsesPremiumSquare(move); }
};

// ---- Others ----

// Selects a random move whose score lies between `min` and `max`. If there is none, selects the move whose
// score is nearest to that range. Of two equally near moves, the one with the higher score is selected.
class ScoreInRangeMoveFilter : public IDawgScannerMoveFilter {
public:
    ScoreInRangeMoveFilter(const BoardLayout& layout, int randomSeed, int min, int max);
    void Add(const FoundMove& move) override;
    std::optional<Move> Selected() const;

private:
    const BoardLayout& _layout;
    PseudoRandom _random;
    int _min, _max;
    int _count = 0;  // moves within the range
    std::optional<Move> _selected;
    std::optional<Move> _nearestBelow, _nearestAbove;  // outside the range
};

// Passes on only the moves whose words are in another word list, too, such as the list of common words.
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

// Several filters for one search. Each of them can be found by its type afterwards.
class SearchableMoveFilters : public CompositeDawgScannerMoveFilter {
public:
    using CompositeDawgScannerMoveFilter::CompositeDawgScannerMoveFilter;

    // Looks only at this object's own filters, not at filters within them.
    template <class M>
    bool HasFilter() const {
        return std::ranges::any_of(
            _filters, [](auto* filter) { return dynamic_cast<M*>(filter) != nullptr; });
    }
    // Looks within the filters first, and then at the filters themselves. Returns null if none fits.
    template <class M>
    M* GetFilter(Callee<bool(M&)> fits = [](M&) { return true; }) const {
        for (auto* filter : _filters) {
            auto* narrowed = dynamic_cast<OnlySpecificDawgMoves*>(filter);
            auto* inner = narrowed ? dynamic_cast<M*>(&narrowed->Inner()) : nullptr;
            if (inner && fits(*inner)) return inner;
            auto* nested = dynamic_cast<SearchableMoveFilters*>(narrowed ? &narrowed->Inner() : filter);
            auto* found = nested ? nested->template GetFilter<M>(fits) : nullptr;
            if (found) return found;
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

// ---- A few of all moves. In their scores, blanks on the board are worth nothing in crossing words. ----

// Returns the moves with the highest scores. Each of them shares at most `maxOverlapTiles` squares with each
// of the others.
std::vector<Move> ScanHigherScoreMoves(const DawgBoardScanner& scanner, const BoardLayout& layout,
    const BoardState& state, Rack rack, size_t maxMoves, int maxOverlapTiles);
// Returns moves of medium score. The first one is in the middle of all moves sorted by score, or is the first
// move with `scoreMedianDifference` points more than that (or else the nearest lower score). The scores of
// the others differ from it by up to `scoreRange` points.
std::vector<Move> ScanMidScoreMoves(const DawgBoardScanner& scanner, const BoardLayout& layout,
    const BoardState& state, Rack rack, size_t maxMoves, int scoreRange, int scoreMedianDifference);

}

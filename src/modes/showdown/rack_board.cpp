/*
 * Moves a round's tiles between the rack and the word, deals new ones, and finds and chooses words
 * for the player. A tile is a shared object that sits in one of the two rows and is found there by
 * identity, not by its letter. The rack has a fixed size with null for gaps, while the word is a
 * list without gaps, no longer than the slots. The dealer makes the random choices, and the
 * controller turns its results into tile objects. The word search works on letters alone, so a
 * found word must be matched to tiles afterwards.
 */
#include "modes/showdown/rack_board.h"

#include "base/strings.h"
#include "base/unicode.h"
#include "platform/foundation/log.h"
#include "rules/board/character_mappings.h"
#include "rules/play/api/records/boost_parcels.h"

namespace Lexaro {

using Status = ShowdownPremiumTileStatus;

// The tiles must not be null, which is why the rack goes through RackTiles first.
static std::vector<Text> LettersOf(const ShowdownTiles& tiles) {
    std::vector<Text> letters;
    for (auto& tile : tiles) letters.push_back(tile->Letter);
    return letters;
}

ShowdownRackBoardController::ShowdownRackBoardController(
    const ShowdownModule& rules, int randomSeed, SpecialTilesConfig specialTiles)
    : _rules(rules), _dealer(rules, randomSeed, std::move(specialTiles)), _rack(_dealer.RackSize) {}

ShowdownTiles ShowdownRackBoardController::RackTiles() const {
    auto tiles = _rack;
    std::erase(tiles, Ref<ShowdownTileModel>());
    return tiles;
}

ShowdownTiles ShowdownRackBoardController::GetAllTiles() const {
    auto tiles = RackTiles();
    tiles.insert(tiles.end(), _word.begin(), _word.end());
    return tiles;
}

Text ShowdownRackBoardController::GeneratedWord() const {
    return Join(LettersOf(_word), "");
}

int ShowdownRackBoardController::GeneratedWordScore() const {
    std::vector<int> scores;
    for (auto& tile : _word) scores.push_back(tile->Score);
    return ShowdownScoreCalculator::CalculateScore(scores, Slots());
}

// ---- Dealing ----

static Ref<ShowdownTileModel> ModelOf(const ShowdownTile& tile) {
    return Make<ShowdownTileModel>(tile.Status, tile.Letter, tile.Score);
}

void ShowdownRackBoardController::FlushBoardAndAddTiles() {
    // Only the tiles left in the rack are reported, so those in the word count as used up.
    const auto deal = _dealer.RefillRack(LettersOf(RackTiles()));
    // If the dealer adds nothing, the word stays where it is and no tile is lost.
    if (deal.AddedTiles.empty()) return;
    _word.clear();
    // AddToRack needs a free gap for each tile. If a rack of 7 has 4 tiles left, at most 3 can be
    // added.
    for (auto& tile : deal.AddedTiles) AddToRack(ModelOf(tile));
    // This comes after the new tiles are in place, so that a special tile among them passes its
    // status on to its replacement.
    if (!deal.ReplacementRack.empty()) ReplaceRack(deal.ReplacementRack);
}

void ShowdownRackBoardController::ReplaceTilesKeepingPremiumStatus() {
    // Premium tiles in the word must be back in the rack, or their status would be lost in the
    // exchange.
    RecallTiles();
    ReplaceRack(_dealer.ReplaceRack());
}

// Expects a new tile for each place. A premium tile's status and score stay at its place and only
// the letter changes; at other places the new tile is taken as dealt. The tiles are new objects,
// so a reference to an old one no longer matches anything in the rack.
void ShowdownRackBoardController::ReplaceRack(const std::vector<ShowdownTile>& rack) {
    for (size_t i = 0; i < _rack.size(); ++i) {
        const auto old = std::exchange(_rack[i], ModelOf(rack[i]));
        if (!old || !old->IsPremiumTile()) continue;
        _rack[i]->PremiumStatus = old->PremiumStatus;
        _rack[i]->Score = old->Score;
    }
}

// ---- Moves ----

bool ShowdownRackBoardController::MoveTileToBoardPosition(
    size_t position, const Ref<ShowdownTileModel>& tile) {
    const auto moved = tile;  // a copy, because `tile` may refer to an element of _rack or _word
    if (auto place = std::ranges::find(_rack, moved); place != _rack.end()) {
        // Only a tile from the rack needs a free slot. One that is already in the word can be
        // moved even when all slots are taken.
        if (_word.size() == Slots().size()) return false;
        *place = nullptr;
    } else if (!std::erase(_word, moved)) {
        return false;
    }
    // The position applies after the tile has been taken out: moving C in CATS to 2 gives ATCS. It
    // is capped because AddTileToBoard passes the old length, which is one too many if the tile
    // came from the word.
    _word.insert(_word.begin() + ptrdiff_t(std::min(position, _word.size())), moved);
    return true;
}

// Taken by value, because erasing from _word would change a tile referred to there. The tile goes
// to the first gap, which needn't be the one it left. A tile outside the word is ignored.
void ShowdownRackBoardController::MoveTileToRack(Ref<ShowdownTileModel> tile) {
    if (std::erase(_word, tile)) AddToRack(tile);
}

void ShowdownRackBoardController::RecallTiles() {
    // The word is emptied before its tiles are put back, so no tile is in both rows.
    for (auto& tile : std::exchange(_word, {})) AddToRack(tile);
}

// ---- The gilder ----

bool ShowdownRackBoardController::IsGilderBoostAvailable() const {
    return std::ranges::any_of(GetAllTiles(), [](auto& tile) { return tile->PremiumStatus != Status::GOLD; });
}

Ref<ShowdownTileModel> ShowdownRackBoardController::GildTile() {
    // This also covers the case of no tiles at all, for which the minimum below would be
    // undefined.
    if (!IsGilderBoostAvailable()) {
        Log::Warn("Tried to use glider booster while all tiles are already golden");
        return nullptr;
    }
    auto tiles = GetAllTiles();
    // Statuses are ranked by their order in the enum. With two normal tiles and a gold one, the
    // dealer chooses between the two normal ones.
    const Status lowestStatus =
        std::ranges::min(tiles, {}, [](auto& tile) { return tile->PremiumStatus; })->PremiumStatus;
    std::erase_if(tiles, [&](auto& tile) { return tile->PremiumStatus != lowestStatus; });
    // The list is a copy, but its elements refer to the real tiles, so the change shows in the
    // rack or the word.
    auto& target = tiles[_dealer.ChooseGoldenTile(tiles.size())];
    target->PremiumStatus = Status::GOLD;
    target->Score = _dealer.SpecialTiles.GoldTile().Score;
    return target;
}

// ---- Finding words ----

std::vector<Move> ShowdownVadiRiveer::GetPossibleMovesWithBoardScores(
    const ShowdownTiles& rack, std::span<const PremiumTileType> slots) const {
    return FindShowdownWords(_scanner, LettersOf(rack), slots);
}

ShowdownTiles ShowdownVadiRiveer::ConvertDawgMoveToShowdownWord(
    const Move& move, const ShowdownTiles& rack) const {
    ShowdownTiles word;
    // A move's word has one character for each tile, even where the tile's letter is written with
    // several, so each character is converted before the comparison.
    for (char16_t character : ToUtf16(move.word)) {
        const Text letter =
            CharacterMappings::ConvertAllToMultiCharacters(_scanner.Locale(), FromUtf16({&character, 1}));
        // A tile already used is skipped, so a word with two E's needs two E tiles.
        auto tile = std::ranges::find_if(
            rack, [&](auto& free) { return free->Letter == letter && !std::ranges::count(word, free); });
        if (tile == rack.end()) {
            Log::Error("cant form word with available tiles, this should never happen",
                {{"word_raw", move.word}, {"rack", Join(LettersOf(rack), "")}});
            return {};
        }
        word.push_back(*tile);
    }
    return word;
}

Move ShowdownQuickWord::GetMoveFromPossibleMoves(
    std::vector<Move> moves, const BoostsDataParcel& limits, IRandom& random) {
    // The binary searches below need ascending scores. Equal scores keep their order, so the same
    // input and random number give the same word.
    std::ranges::stable_sort(moves, {}, &Move::score);
    float sum = 0;
    for (auto& move : moves) sum += move.score;
    // Scores of 10, 20 and 33 give an average of 21. With factors of 0.5 and 1.2 and an absolute
    // minimum of 12, the limits are 12 and 25, so only 20 qualifies.
    const float average = std::trunc(sum / float(moves.size()));
    const float maxScore = std::trunc(limits.MaxPercentOfAvgScoreQuickWord * average);
    const float minScore = std::max(
        float(limits.AbsMinQuickWordScore), std::trunc(limits.MinPercentOfAvgScoreQuickWord * average));
    const auto firstInRange = std::ranges::lower_bound(moves, minScore, {}, &Move::score);
    const auto firstAbove = std::ranges::upper_bound(moves, maxScore, {}, &Move::score);
    if (firstInRange < firstAbove) return firstInRange[random.Next(int(firstAbove - firstInRange))];
    // No score lies between the limits. `minScore` can even be higher than `maxScore`.
    if (firstInRange > firstAbove || firstInRange == moves.end()) {
        // With scores of 10, 20 and 30, a maximum of 15 and a minimum of 25, this returns 20, the
        // lowest score above the maximum. If no score exceeds the maximum, the best word is taken.
        return firstAbove == moves.end() ? moves.back() : *firstAbove;
    }
    // All scores are too high, so the lowest is the closest. This also ensures that the next lines
    // have an element before firstInRange.
    if (firstInRange == moves.begin()) return *firstInRange;
    // Compares the distances to the limits, and a tie goes to the higher score. For scores of 10
    // and 30 with limits of 15 and 22, the distances are 5 and 8, so 10 is chosen.
    const bool isFirstCloser = minScore - firstInRange[-1].score >= firstInRange->score - maxScore;
    return isFirstCloser ? *firstInRange : firstInRange[-1];
}

}

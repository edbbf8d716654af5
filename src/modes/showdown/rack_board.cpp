#include "modes/showdown/rack_board.h"

#include "base/unicode.h"
#include "modes/api/records/showdown.h"
#include "platform/foundation/algorithms.h"
#include "rules/board/api/records/board.h"
#include "rules/board/api/records/board_state.h"
#include "rules/board/character_mappings.h"
#include "rules/play/api/records/boost_parcels.h"
#include "rules/words/bots/bot_move_helper.h"

namespace Lexaro {

using Status = ShowdownPremiumTileStatus;

static std::vector<Text> LettersOf(const ShowdownTiles& tiles) {
    std::vector<Text> letters;
    for (auto& tile : tiles) letters.push_back(tile->Letter);
    return letters;
}

ShowdownRackBoardController::ShowdownRackBoardController(const ShowdownModule& rules, int randomSeed, SpecialTilesConfig specialTiles)
    : _rules(rules), _random(randomSeed), _config(specialTiles), _slots(rules.Level().PremiumSquares) {
    if (std::ssize(_slots) != rules.Level().WordSize) Log::Error("The premium tiles list is not the same size as the rack");
    _slots.resize(std::min(size_t(rules.Level().WordSize), MAX_SIZE));
    _rack.resize(std::min(size_t(rules.Level().RackSize), MAX_SIZE));
}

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

Text ShowdownRackBoardController::GeneratedWord() const { return Join(LettersOf(_word), ""); }

int ShowdownRackBoardController::GeneratedWordScore() const {
    std::vector<int> scores;
    for (auto& tile : _word) scores.push_back(tile->Score);
    return ShowdownScoreCalculator::CalculateScore(scores, _slots);
}

// ---- Dealing ----

ShowdownTiles ShowdownRackBoardController::Draw(size_t count) {
    const auto drawn = _rules.Draw(count, LettersOf(RackTiles()), _random);
    if (!drawn) throw InvalidOperation("The round's bag has too few tiles for a rack");
    ShowdownTiles tiles;
    for (auto& [locale, letter] : *drawn) {
        tiles.push_back(Make<ShowdownTileModel>(Status::NORMAL, letter, CharacterMappings::GetScoreForLetter(locale, letter)));
    }
    return tiles;
}

void ShowdownRackBoardController::FlushBoardAndAddTiles() {
    const auto tiles = Draw(_rack.size() - RackTiles().size());
    if (tiles.empty()) return;
    auto& special = *tiles[_word.empty() ? 0 : size_t(_random.Next(int(tiles.size())))];
    const auto& kind = _config.Pick(_random);
    special.PremiumStatus = kind.Type;
    special.Score = kind.Score;
    _word.clear();
    for (auto& tile : tiles) AddToRack(tile);
}

void ShowdownRackBoardController::ReplaceTilesKeepingPremiumStatus() {
    RecallTiles();
    const auto old = std::exchange(_rack, {});
    _rack = Draw(old.size());
    for (size_t i = 0; i < old.size(); ++i) {
        if (!old[i] || !old[i]->IsPremiumTile()) continue;
        _rack[i]->PremiumStatus = old[i]->PremiumStatus;
        _rack[i]->Score = old[i]->Score;
    }
}

// ---- Moves ----

bool ShowdownRackBoardController::MoveTileToBoardPosition(size_t position, const Ref<ShowdownTileModel>& tile) {
    const auto moved = tile;  // the reference may be into a row
    if (auto place = std::ranges::find(_rack, moved); place != _rack.end()) {
        if (_word.size() == _slots.size()) return false;
        *place = nullptr;
    } else if (!std::erase(_word, moved)) {
        return false;
    }
    _word.insert(_word.begin() + ptrdiff_t(std::min(position, _word.size())), moved);
    return true;
}

void ShowdownRackBoardController::MoveTileToRack(Ref<ShowdownTileModel> tile) {
    if (std::erase(_word, tile)) AddToRack(tile);
}

void ShowdownRackBoardController::RecallTiles() {
    for (auto& tile : std::exchange(_word, {})) AddToRack(tile);
}

// ---- The gilder ----

bool ShowdownRackBoardController::IsGilderBoostAvailable() const {
    return std::ranges::any_of(GetAllTiles(), [](auto& tile) { return tile->PremiumStatus != Status::GOLD; });
}

Ref<ShowdownTileModel> ShowdownRackBoardController::Gild() {
    if (!IsGilderBoostAvailable()) return Log::Warn("Tried to use glider booster while all tiles are already golden"), nullptr;
    auto tiles = GetAllTiles();
    const Status plainest = std::ranges::min(tiles, {}, [](auto& tile) { return tile->PremiumStatus; })->PremiumStatus;
    std::erase_if(tiles, [&](auto& tile) { return tile->PremiumStatus != plainest; });
    auto target = PickRandom(tiles, _random);
    target->PremiumStatus = Status::GOLD;
    target->Score = _config.GoldTile().Score;
    return target;
}

// ---- Finding words ----

std::vector<Move> ShowdownVadiRiveer::GetPossibleMovesWithBoardScores(const ShowdownTiles& rack, std::span<const PremiumTileType> slots) const {
    using enum PremiumTileType;
    BoardLayout row;
    row.Width = int16_t(slots.size());
    row.Height = 1;
    for (PremiumTileType slot : slots) {
        const bool isStart = row.Squares.empty();
        auto& square = row.Squares.emplace_back();
        square.IsStart = isStart;
        square.TileMultiplier = isStart ? 1 : slot == DOUBLE_LETTER ? 2 : slot == TRIPLE_LETTER ? 3 : 1;
        square.WordMultiplier = isStart || slot == DOUBLE_WORD ? 2 : slot == TRIPLE_WORD ? 3 : 1;
    }
    auto moves = _scanner.Scan(row, BoardState(row), BotMoveHelper::CreateRack(_scanner.Locale(), LettersOf(rack)));
    std::erase_if(moves, [&](auto& move) { return move.GetLength(_scanner.Locale()) < 2; });
    return moves;
}

ShowdownTiles ShowdownVadiRiveer::ConvertDawgMoveToShowdownWord(const Move& move, const ShowdownTiles& rack) const {
    ShowdownTiles word;
    for (char16_t character : ToUtf16(move.word)) {
        const Text letter = CharacterMappings::ConvertAllToMultiCharacters(_scanner.Locale(), FromUtf16({&character, 1}));
        auto tile = std::ranges::find_if(rack, [&](auto& free) { return free->Letter == letter && !std::ranges::count(word, free); });
        if (tile == rack.end()) {
            Log::Error("cant form word with available tiles, this should never happen", {{"word_raw", move.word}, {"rack", Join(LettersOf(rack), "")}});
            return {};
        }
        word.push_back(*tile);
    }
    return word;
}

Move ShowdownQuickWord::GetMoveFromPossibleMoves(std::vector<Move> moves, const BoostsDataParcel& limits, IRandom& random) {
    std::ranges::stable_sort(moves, {}, &Move::score);
    float sum = 0;
    for (auto& move : moves) sum += move.score;
    const float average = std::trunc(sum / float(moves.size()));
    const float most = std::trunc(limits.MaxPercentOfAvgScoreQuickWord * average);
    const float least = std::max(float(limits.AbsMinQuickWordScore), std::trunc(limits.MinPercentOfAvgScoreQuickWord * average));
    const auto first = std::ranges::lower_bound(moves, least, {}, &Move::score), above = std::ranges::upper_bound(moves, most, {}, &Move::score);
    if (first < above) return first[random.Next(int(above - first))];
    if (first > above || first == moves.end()) return above == moves.end() ? moves.back() : *above;
    return first == moves.begin() || least - first[-1].score >= first->score - most ? *first : first[-1];
}

}

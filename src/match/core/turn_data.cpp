/*
 * Describes one turn of a match, whether it is still being tried, is already recorded, or is a
 * boost that shows tiles. The constructors and Hydrate methods gather words, tiles, squares and
 * score into Words, LaidSquares and TurnScore, and the Calculate methods answer questions from
 * these. Tile scores are shared out only after Words and TurnScore are filled, because they are
 * derived from both. Boosts go another way: the constructor only sets the turn's type, and their
 * tiles arrive later through a Hydrate method that replaces Words.
 */
#include "match/core/turn_data.h"

#include "base/unicode.h"
#include "match/core/player_data.h"
#include "platform/foundation/log.h"
#include "rules/modes/api/records/coaching_assessment.h"
#include "rules/play/api/records/coaching_actions.h"
#include "rules/play/api/records/game_over_actions.h"
#include "rules/play/api/records/player_actions.h"
#include "rules/play/api/records/turn_actions.h"
#include "rules/play/tile_placement.h"
#include "social/api/records/statistics.h"

namespace Lexaro {

namespace {

using Tiles = std::vector<Ref<Tile>>;

Tiles TilesFromRecord(const std::vector<Ref<TransferTile>>& sent, GameLocale locale) {
    Tiles tiles;
    for (auto& tile : sent) tiles.push_back(tile->ToTile());
    DictionaryManager::SetupTiles(tiles, locale);
    return tiles;
}

// Flags of 0 carry no letter, so unlike TilesFromRecord this needs neither a locale nor
// SetupTiles.
Tiles TilesWithoutLetters(const std::vector<int>& boardIndexes) {
    Tiles tiles;
    for (int index : boardIndexes) tiles.push_back(Make<Tile>(uint8_t(0), index));
    return tiles;
}

Tiles TilesWithoutLetters(const std::vector<Ref<TransferTile>>& sent) {
    std::vector<int> indexes;
    for (auto& tile : sent) indexes.push_back(tile->BoardIndex.value_or(0));
    return TilesWithoutLetters(indexes);
}

// The tiles that a boost shows on the board. Where it only marks squares, they have no letters.
Tiles TilesShownBy(const BoostUsageAction& boost, GameLocale locale) {
    // The kind of boost is found by trying one class after the other. A boost of any other class
    // ends at the last line with no tiles, which gives a word without tiles in HydrateBoostData.
    if (auto* word = dynamic_cast<const QuickWordAction*>(&boost)) {
        return TilesFromRecord(word->Tiles, locale);
    }
    if (auto* word = dynamic_cast<const EducationQuickWordBoostAction*>(&boost)) {
        // ResultMove can be null, and then there is nothing to show.
        return word->ResultMove ? TilesFromRecord(word->ResultMove->Tiles, locale) : Tiles();
    }
    if (auto* radar = dynamic_cast<const WordRadarAction*>(&boost)) {
        return TilesWithoutLetters(radar->RadarTiles);
    }
    if (auto* hint = dynamic_cast<const WordHintAction*>(&boost)) return TilesWithoutLetters(hint->HintTiles);
    if (auto* finder = dynamic_cast<const VadiRiveerRadarAction*>(&boost)) {
        return TilesWithoutLetters(finder->AvailableTiles);
    }
    if (auto* spy = dynamic_cast<const EducationWordSpyBoostAction*>(&boost)) {
        return TilesWithoutLetters(spy->ResultHighlightBoardIndexes);
    }
    return {};
}

int WordLength(const LexaroWordData& word) {
    // Counts UTF-16 units instead of bytes, so a letter such as Ñ counts once although it takes
    // two bytes in UTF-8.
    return int(Utf16Length(word.Word));
}

}

// ---- Tiles and words ----

// The bits of a square's flags that say what the square multiplies. The first bit only marks a start square.
constexpr uint8_t MultiplierBits = 0x1E;

// The mask drops the start bit and any bit above the multipliers: 0x05 becomes 0x04.
// CalculateSquareModifier compares the whole value, so a leftover bit would make a multiplier fall
// through to DEFAULT.
LexaroTileData::LexaroTileData(Ref<Tile> tile, uint8_t squareFlags)
    : TileModifier(::Lexaro::TileModifier(squareFlags & MultiplierBits)), Data(std::move(tile)) {}

SquareModifier LexaroTileData::CalculateSquareModifier() const {
    using enum ::Lexaro::TileModifier;
    switch (TileModifier) {
        case DOUBLE_LETTER: return SquareModifier::DOUBLE_LETTER;
        case DOUBLE_WORD: return SquareModifier::DOUBLE_WORD;
        case START: return SquareModifier::START;
        case TRIPLE_LETTER: return SquareModifier::TRIPLE_LETTER;
        case TRIPLE_WORD: return SquareModifier::TRIPLE_WORD;
        default: return SquareModifier::DEFAULT;
    }
}

LexaroWordData::LexaroWordData(const PlayedWord& word, ::Lexaro::PlayWordStatus status, GameLocale locale)
    : PlayWordStatus(status), IsBingo(word.IsBingoWord), Score(word.Score), Word(word.Word) {
    auto tiles = TilesFromRecord(word.Tiles, locale);
    for (size_t i = 0; i < tiles.size(); ++i) {
        // SquareFlags may be shorter than the list of tiles. The remaining tiles then get 0, which
        // means no multiplier.
        Tiles.push_back(
            Make<LexaroTileData>(tiles[i], i < word.SquareFlags.size() ? word.SquareFlags[i] : 0));
    }
    // Must come after the loop, since the direction is read from Tiles.
    CalculateDirection();
}

// For tiles that a boost shows: no score, status or text is set here, and every square counts as
// plain.
LexaroWordData::LexaroWordData(const std::vector<Ref<Tile>>& tiles) {
    for (auto& tile : tiles) Tiles.push_back(Make<LexaroTileData>(tile, 0));
    CalculateDirection();
}

void LexaroWordData::CalculateDirection() {
    using enum ::Lexaro::WordDirection;
    if (Tiles.size() > 1) {
        // Only the first two tiles decide, so they must be in reading order. On a board 15 squares
        // wide, 112 and 113 are horizontal, while 112 and 127 are vertical. Any other pair counts
        // as vertical too, and a single tile leaves the direction at its initial value.
        WordDirection = Tiles[1]->BoardIndex() == Tiles[0]->BoardIndex() + 1 ? HORIZONTAL : VERTICAL;
    }
}

Ref<LexaroTileData> LexaroWordData::FindTile(int boardIndex) const {
    auto found = std::ranges::find(Tiles, boardIndex, [](auto& tile) { return tile->BoardIndex(); });
    return found == Tiles.end() ? nullptr : *found;
}

// ---- Making a turn ----

LexaroTurnData::LexaroTurnData(Ref<LexaroPlayerData> player, ::Lexaro::PlayWordStatus status)
    : PlayerData(std::move(player)), PlayWordStatus(status) {}

LexaroTurnData::LexaroTurnData(int index, Ref<LexaroPlayerData> player, ::Lexaro::TurnType type)
    : PlayerData(std::move(player)), TurnType(type), TurnIndex(index) {}

LexaroTurnData::LexaroTurnData(int index, Ref<LexaroPlayerData> player, const TilePlacement& placement,
    const BoardLayout& layout, GameLocale locale)
    : PlayerData(std::move(player)),
      PlayWordStatus(::Lexaro::PlayWordStatus(placement.State)),
      TurnIndex(index) {
    // Invalid words add to TurnScore as well, so a rejected placement still has a score to show.
    auto addWords = [&](const std::vector<TilePlacedEventArgs>& words, ::Lexaro::PlayWordStatus status) {
        for (auto& word : words) {
            TurnScore += word.WordScore;
            LaidSquares = word.ActivatedSquares;
            Words.push_back(Make<LexaroWordData>(*word.GetPlayedWord(layout), status, locale));
        }
    };
    // Valid words come first. LastWordWith searches from the end, so a square shared by a valid
    // and an invalid word is reported with the invalid one.
    addWords(placement.ValidWords, ::Lexaro::PlayWordStatus::VALID);
    addWords(placement.InvalidWords, ::Lexaro::PlayWordStatus::ERROR);
    CalculateTileScores();
    CelebrationState = GetCelebrationState(TurnScore);
}

LexaroTurnData::LexaroTurnData(
    int index, Ref<LexaroPlayerData> player, const Ref<ActionBase>& action, GameLocale locale)
    : PlayerData(std::move(player)),
      PlayWordStatus(::Lexaro::PlayWordStatus::PLAYED),
      ActionId(action->Id),
      TurnIndex(index) {
    using enum ::Lexaro::TurnType;
    // The action must not be null. Only the default branch can add words; the other types are
    // fully described by TurnType and, for a resignation, by TimedModeSyncFailed.
    switch (action->ActionType()) {
        case ActionType::GAME_OVER:
            TurnType = GAME_OVER;
            if (auto resignation = action.As<ResignAction>()) {
                TimedModeSyncFailed = resignation->TimedModeSyncFailed;
            }
            break;
        case ActionType::USE_BOOST: TurnType = BOOST; break;
        case ActionType::TOURNAMENT_ACTION: TurnType = RESHUFFLE; break;
        case ActionType::LEAVE:
            TurnType = action.Is<PlayerLeaveByResignOutOfTurnAction>() ? MULTIPLAYER_LEAVE_OUT_OF_TURN
                                                                       : MULTIPLAYER_LEAVE;
            break;
        default: ReadCompleteTurn(action, locale);
    }
}

void LexaroTurnData::ReadCompleteTurn(const Ref<ActionBase>& action, GameLocale locale) {
    using enum ::Lexaro::TurnType;
    // This writes to the action itself, so everyone who holds the same action sees the new number.
    if (auto turn = action.As<CompleteTurnActionBase>()) turn->TurnNumber = TurnIndex;
    // An automatic pass is recognised only inside the check for a pass, because it is a special
    // case of one.
    if (action.Is<PassTurnAction>()) TurnType = action.Is<AutoPassAction>() ? AUTOPASS : PASS;
    if (auto swap = action.As<SwapTilesAction>()) {
        TurnType = SWAP;
        TilesSwapped = int(swap->Tiles.size());
    }
    auto play = action.As<PlayTilesAction>();
    // Passes and swaps end here, without words or score. A play sets no TurnType, so it keeps the
    // initial one.
    if (!play) return;
    TilesPlayed = int(play->Tiles.size());
    for (auto& tile : play->Tiles) LaidSquares.push_back(tile->BoardIndex.value_or(0));
    for (auto& word : play->WordsPlayed) {
        // One bingo word is enough to make the whole turn a bingo.
        Bingo |= word->IsBingoWord;
        Words.push_back(Make<LexaroWordData>(*word, ::Lexaro::PlayWordStatus::VALID, locale));
    }
    // The score is taken from the action and not summed up from Words, as it is for a placement.
    TurnScore = play->Score();
    CalculateTileScores();
    CelebrationState = GetCelebrationState(TurnScore);
}

// Every square gets an equal share of the turn's score, and the last one also what remains.
void LexaroTurnData::CalculateTileScores() {
    auto squares = CalculateTileIndicies(WordRequestType::ALL);
    // Without tiles there is nothing to share, and the division below would be by zero.
    if (squares.empty()) return;
    int count = int(squares.size());
    for (auto& word : Words) {
        for (auto& tile : word->Tiles) {
            // With 23 points on 5 squares, each gets 4 and the last one 4 + 3 = 7. A square where
            // two words cross is counted once, but both words hold a tile for it, and both tiles
            // get the same share. Adding up the tiles of all words can therefore exceed TurnScore.
            const int rest = tile->BoardIndex() == squares.back() ? TurnScore % count : 0;
            tile->TileScore = TurnScore / count + rest;
        }
    }
}

void LexaroTurnData::HydrateDailyPointsEarned(const Ref<DailyPointsEarnedAction>& action) {
    // Without an action the earlier value stays.
    if (action) DailyPointsEarned = action->DailyPointsEarned;
}

void LexaroTurnData::HydrateBoostData(const BoostUsageAction& boost, GameLocale locale) {
    BoostType = boost.BoostType();
    Words = {Make<LexaroWordData>(TilesShownBy(boost, locale))};
}

void LexaroTurnData::HydrateVadiRiveerSelect(const Ref<ActionBase>& selection, GameLocale locale) {
    BoostType = ::Lexaro::BoostType::VadiRiveerBoost;
    // The selection must be a VadiRiveerSelectAction, since the result of the cast is used
    // directly.
    Words = {
        Make<LexaroWordData>(TilesFromRecord(selection.As<VadiRiveerSelectAction>()->WordTiles, locale))};
}

// ---- What the turn was ----

CurrentPlayer LexaroTurnData::CurrentPlayer() const {
    if (PlayerData) return PlayerData->CurrentPlayer;
    // A turn without a player is logged and treated as the player's own, so callers get a usable
    // value in any case.
    Log::Error("Trying to get CurrentPlayer with a null PlayerData",
        {{"play_word_status", int(PlayWordStatus)}, {"turn_type", TurnType}, {"action_id", ActionId}});
    return ::Lexaro::CurrentPlayer::SELF;
}

bool LexaroTurnData::HasErrorStatus() const {
    return PlayWordStatus != ::Lexaro::PlayWordStatus::VALID &&
        PlayWordStatus != ::Lexaro::PlayWordStatus::PLAYED;
}

bool LexaroTurnData::IsCompleteTurn() const {
    using enum ::Lexaro::TurnType;
    // Boosts, reshuffles, departures and the end of the game don't count as complete turns.
    return TurnType == PLAY || TurnType == SWAP || TurnType == PASS || TurnType == AUTOPASS;
}

LexaroTurnData::WordList LexaroTurnData::CalculateWords(WordRequestType type) const {
    if (type == WordRequestType::ALL) return Words;
    auto status =
        type == WordRequestType::VALID ? ::Lexaro::PlayWordStatus::VALID : ::Lexaro::PlayWordStatus::ERROR;
    WordList words;
    // The order of Words is kept, and the list shares its word objects with the turn, so a change
    // to a word shows in both.
    std::ranges::copy_if(
        Words, std::back_inserter(words), [&](auto& word) { return word->PlayWordStatus == status; });
    return words;
}

Ref<LexaroWordData> LexaroTurnData::CalculateMainWord(WordRequestType type) const {
    auto words = CalculateWords(type);
    if (words.empty()) return nullptr;
    // Of several words with the highest score, the first one wins.
    return *std::ranges::max_element(words, {}, [](auto& word) { return word->Score; });
}

Ref<LexaroWordData> LexaroTurnData::CalculateLaidWord(WordRequestType type) const {
    auto words = CalculateWords(type);
    auto countLaid = [&](auto& word) {
        return std::ranges::count_if(LaidSquares, [&](int square) { return word->ContainsTile(square); });
    };
    if (words.empty()) return nullptr;
    // Pairs compare by their first part, so the number of laid tiles decides and the score only
    // breaks ties. A word with 3 laid tiles and 8 points beats a crossing word with 1 laid tile
    // and 20 points.
    return *std::ranges::max_element(
        words, {}, [&](auto& word) { return std::pair(countLaid(word), word->Score); });
}

Ref<LexaroWordData> LexaroTurnData::CalculateLongestWord(int longestWordQualifier) const {
    Ref<LexaroWordData> longest;
    for (auto& word : Words) {
        // The word must be longer than the qualifier, not just as long. With a qualifier of 4 and
        // lengths 4, 6 and 6, the first word of length 6 is returned; if none exceeds 4, the
        // result is null.
        if (WordLength(*word) <= longestWordQualifier) continue;
        longestWordQualifier = WordLength(*word);
        longest = word;
    }
    return longest;
}

int LexaroTurnData::CalculateWordLength() const {
    // Starts at 1, so a turn without words still counts as one step in CalculateTimeDelay.
    int length = 1;
    for (auto& word : Words) length = std::max(length, WordLength(*word));
    return length;
}

std::vector<int> LexaroTurnData::CalculateTileIndicies(WordRequestType type) const {
    std::vector<int> indexes;
    for (auto& word : CalculateWords(type)) {
        for (auto& tile : word->Tiles) {
            // Lists each square once, in the order of its first appearance. CalculateTileScores
            // relies on both: the size is its divisor, and the last entry gets the remainder.
            if (std::ranges::count(indexes, tile->BoardIndex()) == 0) indexes.push_back(tile->BoardIndex());
        }
    }
    return indexes;
}

std::vector<int> LexaroTurnData::CalculateTileIndiciesForSmartCamera() const {
    std::vector<int> indexes;
    for (auto& word : Words) {
        // Unlike CalculateTileIndicies, this keeps duplicates: a square where two words cross is
        // listed twice.
        for (auto& tile : word->Tiles) indexes.push_back(tile->BoardIndex());
    }
    std::ranges::sort(indexes);
    return indexes;
}

Ref<LexaroWordData> LexaroTurnData::LastWordWith(int boardIndex) const {
    auto words = std::views::reverse(Words);
    auto found = std::ranges::find_if(words, [&](auto& word) { return word->ContainsTile(boardIndex); });
    return found == words.end() ? nullptr : *found;
}

int LexaroTurnData::CalculateWordIndex(int boardIndex) const {
    auto word = LastWordWith(boardIndex);
    // The position counts from 1, because 0 means that no word covers the square. In a word on
    // 112, 113 and 114, square 114 gives 3.
    if (!word) return 0;
    return int(std::ranges::find(word->Tiles, word->FindTile(boardIndex)) - word->Tiles.begin()) + 1;
}

Ref<LexaroTileData> LexaroTurnData::GetTileData(int boardIndex) const {
    auto word = LastWordWith(boardIndex);
    return word ? word->FindTile(boardIndex) : nullptr;
}

std::vector<std::vector<Ref<StatWordLetter>>> LexaroTurnData::CalculateStatWordLetters(
    const Culture& culture) const {
    std::vector<std::vector<Ref<StatWordLetter>>> words;
    for (auto& word : Words) {
        // Words without tiles are skipped, so the positions in the result may differ from those in
        // Words.
        if (word->Tiles.empty()) continue;
        auto& letters = words.emplace_back();
        for (auto& tile : word->Tiles) {
            // The copy refers to the same object as the entry in the list, so the values set below
            // reach the result.
            auto letter = letters.emplace_back(Make<StatWordLetter>());
            letter->Letter = culture.ToUpper(tile->Letter());
            letter->Score = tile->Score();
            letter->Modifier = tile->TileModifier;
        }
    }
    return words;
}

float LexaroTurnData::CalculateTimeDelay() const {
    using enum ::Lexaro::TurnType;
    // A play of a 5-letter word waits 3 + 0.2 * 5 = 4 seconds, and a swap of 7 tiles 3 + 0.2 * 8 =
    // 4.6. All other turns take a single step, which makes 3.2.
    int steps = 1;
    if (TurnType == SWAP) {
        steps = TilesSwapped + 1;
    } else if (TurnType == PLAY) {
        steps = CalculateWordLength();
    }
    constexpr float pauseSeconds = 3;
    constexpr float secondsPerStep = 0.2f;
    return pauseSeconds + secondsPerStep * steps;
}

CELEBRATION_STATES LexaroTurnData::GetCelebrationState(int score) {
    using enum CELEBRATION_STATES;
    // The limits must be tested from the highest down, since a score of 50 passes all of them.
    // Each limit belongs to its own tier: 40 is TIER_THREE, 39 still TIER_TWO.
    if (score >= 50) return TIER_FOUR;
    if (score >= 40) return TIER_THREE;
    if (score >= 30) return TIER_TWO;
    if (score >= 20) return TIER_ONE;
    return TIER_ZERO;
}

}

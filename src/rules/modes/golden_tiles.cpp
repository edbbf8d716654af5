/*
 * Tracks which letters of each player are golden, from the square that earned them to the play
 * that uses them. BeforeAction checks the golden tiles that an action names, and ProcessAction
 * runs the same check again to get the remaining list and store it. After that, a play can earn
 * new golden tiles from the letters just drawn, and a reshuffle gives the existing ones new
 * letters. The lists are kept per player in the golden tile parcel.
 */
#include "rules/modes/golden_tiles.h"

#include "platform/foundation/random_choices.h"
#include "rules/board/api/common_exception.h"
#include "rules/board/api/lexaro_errors.h"
#include "rules/board/api/records/board.h"
#include "rules/board/tile.h"
#include "rules/play/api/records/boost_actions.h"
#include "rules/play/api/records/classic_parcels.h"
#include "rules/play/api/records/game_state.h"
#include "rules/play/api/records/player_actions.h"
#include "rules/play/api/records/turn_actions.h"
#include "rules/play/rack_tiles.h"

namespace Lexaro {

using Flags = GameModuleProcessFlags;

void GoldenTileGameModule::Init(const DataParcels& parcels, const GameModuleParameters& parameters) {
    BaseGameModule::Init(parcels, parameters);
    _goldenTiles = GetParcelOrFail<GoldenTileDataParcel>(parcels);
    _game = GetParcelOrFail<ClassicLexaroDataParcel>(parcels);
    _header = GetParcelOrFail<GameHeaderDataParcel>(parcels);
    _random = parameters.Random;
}

// A wrong claim leaves this method as an exception, before ProcessAction changes the stored tiles.
bool GoldenTileGameModule::BeforeAction(const Ref<ActionBase>& action, Flags) {
    GoldenTilesLeftAfter(action);  // only to check the golden tiles that the action names
    return true;
}

Ref<ActionBase> GoldenTileGameModule::ProcessAction(const Ref<ActionBase>& action, Flags flags) {
    // Simulated actions are checked by BeforeAction, but they neither use up nor earn golden
    // tiles.
    if (flags != Flags::None) return nullptr;
    auto& tilesByPlayer = _goldenTiles->GeneratedTilesPerPlayer;
    if (tilesByPlayer.Contains(action->UserId)) {
        // Used tiles go out before AwardGoldenTiles adds new ones, so this check doesn't see tiles
        // earned by the same play.
        auto tilesLeft = GoldenTilesLeftAfter(action);
        if (tilesLeft.empty()) {
            tilesByPlayer.Remove(action->UserId);
        } else {
            tilesByPlayer.Set(action->UserId, tilesLeft);
        }
    }
    if (auto play = action.As<PlayTilesAction>()) AwardGoldenTiles(*play);
    if (auto reshuffle = action.As<RackReshuffleAction>()) {
        UpdateLetters(reshuffle->UserId, reshuffle->TilesReceived);
    }
    return nullptr;
}

// Other actions give an empty list, which makes GoldenTilesLeftAfter return the player's tiles
// unchanged.
static std::vector<Ref<TransferTile>> TilesOf(const Ref<ActionBase>& action) {
    if (auto play = action.As<PlayTilesAction>()) return play->Tiles;
    if (auto swap = action.As<SwapTilesAction>()) return swap->Tiles;
    if (auto boost = action.As<SwapTilesBaseBoostAction>()) return boost->Tiles;
    return {};
}

// An action names the golden tiles that it uses by the squares that made them golden. Other tiles must not
// have a score of their own.
std::vector<Ref<GoldenTile>> GoldenTileGameModule::GoldenTilesLeftAfter(const Ref<ActionBase>& action) const {
    // This is a copy. Erasing from it leaves the parcel alone until ProcessAction stores the
    // result.
    auto tilesLeft = _goldenTiles->GeneratedTilesPerPlayer.Get(action->UserId);
    auto tiles = TilesOf(action);
    if (tiles.empty()) return tilesLeft;
    // As a set, it lets a square that is named twice claim one golden tile, not two.
    OrderedSet<int> namedSquares;
    for (auto& subAction : action->SubActions) {
        auto clear = subAction.As<ClearGoldenTileSubAction>();
        if (!clear || tilesLeft.empty()) continue;
        for (int source : clear->GoldenTileSourceBoardIds) namedSquares.Add(source);
    }
    auto letterOf = [&](const TransferTile& tile) {
        return Tile::IsBlankTile(tile.Flags)
            ? Text(Tile::BLANK_LETTER)
            : Text(Tile::GetLetterForFlag(_header->Locale, tile.Flags).value_or(""));
    };
    for (int source : namedSquares) {
        auto goldenTile =
            std::ranges::find(tilesLeft, source, [](auto& tile) { return tile->SourceBoardIndex; });
        if (goldenTile == tilesLeft.end()) {
            throw CommonException(LexaroErrors::GoldenTile::UnavailableGoldenTile);
        }
        auto hasSameLetter = [&](auto& tile) { return letterOf(*tile) == (*goldenTile)->Letter; };
        // If several tiles have the letter, the one with the golden score is meant.
        auto usedTile = std::ranges::find_if(tiles,
            [&](auto& tile) { return hasSameLetter(tile) && tile->ScoreOverride == (*goldenTile)->Score; });
        // A tile may be sent without the golden score, so the letter alone is enough here.
        if (usedTile == tiles.end()) usedTile = std::ranges::find_if(tiles, hasSameLetter);
        if (usedTile == tiles.end()) throw CommonException(LexaroErrors::GoldenTile::NotInPlayedTiles);
        // A tile with the golden score is now accounted for. One found by its letter alone stays
        // in the list, so that a different score on it still has to pass the loop below.
        if ((*usedTile)->ScoreOverride == (*goldenTile)->Score) tiles.erase(usedTile);
        tilesLeft.erase(goldenTile);
    }
    auto player = PlayerOf(*_game, action->UserId);
    // Blanks that the player has made with a boost may have a score, too.
    int specialBlanks = player ? player->SpecialBlankTiles : 0;
    // Each special blank excuses one blank with a score: with one special blank, a second scored
    // blank throws.
    for (auto& tile : tiles) {
        if (!tile->ScoreOverride) continue;
        if (!Tile::IsBlankTile(tile->Flags) || specialBlanks <= 0) {
            throw CommonException(LexaroErrors::GoldenTile::UnavailableGoldenTile);
        }
        --specialBlanks;
    }
    return tilesLeft;
}

void GoldenTileGameModule::AwardGoldenTiles(const PlayTilesAction& play) {
    OrderedSet<int> coveredSquares;
    for (auto& tile : play.Tiles) {
        if (tile->BoardIndex && std::ranges::count(_goldenTiles->BoardIndexes, *tile->BoardIndex)) {
            coveredSquares.Add(*tile->BoardIndex);
        }
    }
    // Leaving before the shuffle means that a play without golden squares takes nothing from the
    // random generator.
    if (coveredSquares.Count() == 0) return;
    // Shuffles a copy, so the action keeps its letters in the order in which they were received.
    auto letters = play.TilesReceived;
    ShuffleInPlace(letters, *_random);
    auto letter = letters.begin();
    for (int square : coveredSquares) {
        // Near the end of the bag there may be fewer letters than squares: two squares and one
        // letter make one golden tile.
        if (letter == letters.end()) break;
        auto tile = _goldenTiles->GeneratedTilesPerPlayer[play.UserId].emplace_back(Make<GoldenTile>());
        tile->SourceBoardIndex = square;
        tile->Letter = *letter;
        ++letter;
        tile->Score = _goldenTiles->GoldenTileScore;
    }
}

void GoldenTileGameModule::UpdateLetters(int userId, std::span<const Text> newLetters) {
    auto* playerTiles = _goldenTiles->GeneratedTilesPerPlayer.Find(userId);
    // With too few letters, the golden tiles keep their old ones. Otherwise two golden tiles and
    // seven new letters pair up with the first two letters.
    if (!playerTiles || newLetters.size() < playerTiles->size()) return;
    for (size_t i = 0; i < playerTiles->size(); ++i) (*playerTiles)[i]->Letter = newLetters[i];
}

}

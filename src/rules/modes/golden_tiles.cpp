#include "rules/modes/golden_tiles.h"

#include "platform/foundation/algorithms.h"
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
    _golden = GetParcelOrFail<GoldenTileDataParcel>(parcels);
    _classic = GetParcelOrFail<ClassicLexaroDataParcel>(parcels);
    _header = GetParcelOrFail<GameHeaderDataParcel>(parcels);
    _random = parameters.Random;
}

bool GoldenTileGameModule::BeforeAction(const Ref<ActionBase>& action, Flags) {
    LeftAfter(action);  // only to check the golden tiles that the action names
    return true;
}

Ref<ActionBase> GoldenTileGameModule::ProcessAction(const Ref<ActionBase>& action, Flags flags) {
    if (flags != Flags::None) return nullptr;
    auto& tiles = _golden->GeneratedTilesPerPlayer;
    if (tiles.Contains(action->UserId)) {
        auto left = LeftAfter(action);
        if (left.empty()) {
            tiles.Remove(action->UserId);
        } else {
            tiles.Set(action->UserId, left);
        }
    }
    if (auto play = action.As<PlayTilesAction>()) Award(*play);
    if (auto reshuffle = action.As<RackReshuffleAction>()) {
        Follow(reshuffle->UserId, reshuffle->TilesReceived);
    }
    return nullptr;
}

static std::vector<Ref<TransferTile>> TilesOf(const Ref<ActionBase>& action) {
    if (auto play = action.As<PlayTilesAction>()) return play->Tiles;
    if (auto swap = action.As<SwapTilesAction>()) return swap->Tiles;
    if (auto boost = action.As<SwapTilesBaseBoostAction>()) return boost->Tiles;
    return {};
}

// An action names the golden tiles that it uses by the squares that made them golden. Other tiles must not
// have a score of their own.
std::vector<Ref<GoldenTile>> GoldenTileGameModule::LeftAfter(const Ref<ActionBase>& action) const {
    auto left = _golden->GeneratedTilesPerPlayer.Get(action->UserId);
    auto tiles = TilesOf(action);
    if (tiles.empty()) return left;
    OrderedSet<int> named;
    for (auto& subAction : action->SubActions) {
        auto clear = subAction.As<ClearGoldenTileSubAction>();
        if (!clear || left.empty()) continue;
        for (int source : clear->GoldenTileSourceBoardIds) named.Add(source);
    }
    auto letterOf = [&](const TransferTile& tile) {
        return Tile::IsBlankTile(tile.Flags)
            ? Text(Tile::BLANK_LETTER)
            : Text(Tile::GetLetterForFlag(_header->Locale, tile.Flags).value_or(""));
    };
    for (int source : named) {
        auto found = std::ranges::find(left, source, [](auto& tile) { return tile->SourceBoardIndex; });
        if (found == left.end()) throw CommonException(LexaroErrors::GoldenTile::UnavailableGoldenTile);
        auto hasSameLetter = [&](auto& tile) { return letterOf(*tile) == (*found)->Letter; };
        // If several tiles have the letter, the one with the golden score is meant.
        auto used = std::ranges::find_if(
            tiles, [&](auto& tile) { return hasSameLetter(tile) && tile->ScoreOverride == (*found)->Score; });
        if (used == tiles.end()) used = std::ranges::find_if(tiles, hasSameLetter);
        if (used == tiles.end()) throw CommonException(LexaroErrors::GoldenTile::NotInPlayedTiles);
        if ((*used)->ScoreOverride == (*found)->Score) tiles.erase(used);
        left.erase(found);
    }
    auto player = PlayerOf(*_classic, action->UserId);
    // Blanks that the player has made with a boost may have a score, too.
    int specialBlanks = player ? player->SpecialBlankTiles : 0;
    for (auto& tile : tiles) {
        if (!tile->ScoreOverride) continue;
        if (!Tile::IsBlankTile(tile->Flags) || specialBlanks <= 0) {
            throw CommonException(LexaroErrors::GoldenTile::UnavailableGoldenTile);
        }
        --specialBlanks;
    }
    return left;
}

void GoldenTileGameModule::Award(const PlayTilesAction& play) {
    OrderedSet<int> covered;
    for (auto& tile : play.Tiles) {
        if (tile->BoardIndex && std::ranges::count(_golden->BoardIndexes, *tile->BoardIndex)) {
            covered.Add(*tile->BoardIndex);
        }
    }
    if (covered.Count() == 0) return;
    auto letters = play.TilesReceived;
    ShuffleInPlace(letters, *_random);
    auto letter = letters.begin();
    for (int square : covered) {
        if (letter == letters.end()) break;
        auto tile = _golden->GeneratedTilesPerPlayer[play.UserId].emplace_back(Make<GoldenTile>());
        tile->SourceBoardIndex = square;
        tile->Letter = *letter;
        ++letter;
        tile->Score = _golden->GoldenTileScore;
    }
}

void GoldenTileGameModule::Follow(int userId, std::span<const Text> newLetters) {
    auto* own = _golden->GeneratedTilesPerPlayer.Find(userId);
    if (!own || newLetters.size() < own->size()) return;
    for (size_t i = 0; i < own->size(); ++i) (*own)[i]->Letter = newLetters[i];
}

}

/*
 * Finds players by user ID and moves letters between a rack, the tiles of a play and the bag.
 * ToTiles turns the tiles of a request into full tiles, RemoveFromRack takes them off a rack, and
 * ExchangeTiles combines that removal with a draw from the bag. Bad tiles are reported by
 * exceptions, whereas a refusal by the bag is an empty result.
 */
#include "rules/play/rack_tiles.h"

#include "base/strings.h"
#include "rules/board/api/common_exception.h"
#include "rules/board/api/lexaro_errors.h"
#include "rules/play/api/records/classic_parcels.h"

namespace Lexaro {

Ref<LexaroPlayerStateDataParcel> PlayerOf(const ClassicLexaroDataParcel& game, int userId) {
    auto found = std::ranges::find(game.Players, userId, [](auto& player) { return player->UserId; });
    return found == game.Players.end() ? nullptr : found->As<LexaroPlayerStateDataParcel>();
}

// Seats that hold no LexaroPlayerStateDataParcel are skipped like players who have left. The
// second remaining player ends the search with 0, and 0 is also the result if nobody remains.
int LastPlayingUserId(const ClassicLexaroDataParcel& game) {
    int lastUserId = 0;
    for (auto& seat : game.Players) {
        auto player = seat.As<LexaroPlayerStateDataParcel>();
        if (!player || player->Status == LexaroPlayerStatus::Left) continue;
        if (lastUserId != 0) return 0;
        lastUserId = player->UserId;
    }
    return lastUserId;
}

std::vector<Ref<Tile>> ToTiles(
    std::span<const Ref<TransferTile>> tiles, const DictionaryManager& dictionary) {
    std::vector<Ref<Tile>> converted;
    for (auto& tile : tiles) {
        // The flags must stand for a letter in the dictionary's locale. One bad tile rejects the
        // whole list, before SetupTiles runs.
        if (!Tile::GetLetterForFlag(dictionary.Locale(), tile->Flags)) {
            throw CommonException(LexaroErrors::LexaroGame::UnavailableTilesUsed);
        }
        converted.push_back(tile->ToTile());
    }
    dictionary.SetupTiles(converted);
    return converted;
}

std::vector<LocaleLetter> RemoveFromRack(std::vector<Text>& rack, std::span<const Ref<Tile>> tiles) {
    std::vector<LocaleLetter> removedLetters;
    for (auto& tile : tiles) {
        auto found = tile->IsBlank ? std::ranges::find(rack, Text(Tile::BLANK_LETTER)) : rack.end();
        if (found == rack.end()) found = std::ranges::find(rack, tile->Content.Letter);
        if (found == rack.end()) throw CommonException(LexaroErrors::LexaroGame::UnavailableTilesUsed);
        // The rack entry is recorded, not the tile's letter, so a blank goes back as a blank. It
        // must be copied before erase invalidates `found`. Each tile uses up one entry: two "e"
        // tiles need two "e" entries.
        removedLetters.push_back({tile->Content.Locale, *found});
        rack.erase(found);
    }
    return removedLetters;
}

std::optional<ExchangedTiles> ExchangeTiles(std::vector<Text>& rack, std::span<const Ref<Tile>> tiles,
    TileBagState& bag, IRandom& random, size_t uniqueCount) {
    // Works on a copy, because RemoveFromRack may throw after it has already erased some letters.
    // The real rack is replaced only after the bag has agreed to the exchange.
    auto remainingRack = rack;
    auto givenLetters = RemoveFromRack(remainingRack, tiles);
    auto drawnLetters = bag.TryExchangeTiles(givenLetters, random, uniqueCount);
    if (!drawnLetters) return std::nullopt;
    rack = std::move(remainingRack);

    auto lettersOf = [](const std::vector<LocaleLetter>& letters) {
        std::vector<Text> texts;
        for (auto& letter : letters) texts.push_back(letter.Letter);
        return texts;
    };
    auto received = lettersOf(*drawnLetters);
    rack.insert(rack.end(), received.begin(), received.end());
    return ExchangedTiles{SortedLetters(lettersOf(givenLetters)), SortedLetters(received)};
}

// Takes the list by value, so sorting leaves the caller's order alone. The letters "t", "a" give
// "at".
std::string SortedLetters(std::vector<Text> letters) {
    std::ranges::sort(letters);
    return Join(letters, "");
}

}

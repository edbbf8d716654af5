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

int LastPlayingUserId(const ClassicLexaroDataParcel& game) {
    int last = 0;
    for (auto& seat : game.Players) {
        auto player = seat.As<LexaroPlayerStateDataParcel>();
        if (!player || player->Status == LexaroPlayerStatus::Left) continue;
        if (last != 0) return 0;
        last = player->UserId;
    }
    return last;
}

std::vector<Ref<Tile>> ToTiles(
    std::span<const Ref<TransferTile>> tiles, const DictionaryManager& dictionary) {
    std::vector<Ref<Tile>> converted;
    for (auto& tile : tiles) {
        if (!Tile::GetLetterForFlag(dictionary.Locale(), tile->Flags)) {
            throw CommonException(LexaroErrors::LexaroGame::UnavailableTilesUsed);
        }
        converted.push_back(tile->ToTile());
    }
    dictionary.SetupTiles(converted);
    return converted;
}

std::vector<LocaleLetter> TakeFromRack(std::vector<Text>& rack, std::span<const Ref<Tile>> tiles) {
    std::vector<LocaleLetter> taken;
    for (auto& tile : tiles) {
        auto found = tile->IsBlank ? std::ranges::find(rack, Text(Tile::BLANK_LETTER)) : rack.end();
        if (found == rack.end()) found = std::ranges::find(rack, tile->Content.Letter);
        if (found == rack.end()) throw CommonException(LexaroErrors::LexaroGame::UnavailableTilesUsed);
        taken.push_back({tile->Content.Locale, *found});
        rack.erase(found);
    }
    return taken;
}

std::optional<ExchangedTiles> ExchangeTiles(std::vector<Text>& rack, std::span<const Ref<Tile>> tiles,
    TileBagState& bag, IRandom& random, size_t unique) {
    auto left = rack;
    auto given = TakeFromRack(left, tiles);
    auto drawn = bag.TryExchangeTiles(given, random, unique);
    if (!drawn) return std::nullopt;
    rack = std::move(left);

    auto lettersOf = [](const std::vector<LocaleLetter>& letters) {
        std::vector<Text> texts;
        for (auto& letter : letters) texts.push_back(letter.Letter);
        return texts;
    };
    auto received = lettersOf(*drawn);
    rack.insert(rack.end(), received.begin(), received.end());
    return ExchangedTiles{SortedLetters(lettersOf(given)), SortedLetters(received)};
}

std::string SortedLetters(std::vector<Text> letters) {
    std::ranges::sort(letters);
    return Join(letters, "");
}

}

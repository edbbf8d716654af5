/*
 * Rebuilds a player's rack and board from a game's record, scans for the best move and returns its
 * tiles in the form that records use. Data passes through three lookups, from the game to its
 * classic parcel and header and from there to the player's state, and each throws if nothing fits.
 * The filter keeps the best move during the scan, so no list of moves is built here.
 */
#include "rules/words/bots/bot_move_helper.h"

#include "rules/board/api/records/board_state.h"
#include "rules/board/tile.h"
#include "rules/play/api/records/classic_parcels.h"
#include "rules/play/api/records/game.h"
#include "rules/words/bots/laid_tiles.h"
#include "rules/words/move_filters.h"

namespace Lexaro::BotMoveHelper {

// Returns the first parcel of the wanted type. The reference points into the record and not into
// the range, so it stays valid after a temporary filter view is gone.
template <class Parcel, class Range>
static const Parcel& ParcelOrThrow(Range&& parcels, const std::string& errorMessage) {
    for (auto& parcel : parcels) {
        if (auto found = parcel.template As<Parcel>()) return *found;
    }
    throw InvalidOperation(errorMessage);
}

std::vector<Ref<TransferTile>> SuggestPlayerMaxMove(int userId, const GameDetailDto& game) {
    auto& classic =
        ParcelOrThrow<ClassicLexaroDataParcel>(game.Data, "ClassicLexaroDataParcel is not present");
    auto& header = ParcelOrThrow<GameHeaderDataParcel>(game.Data, "GameHeaderDataParcel is not present");
    auto isUser = [&](auto& player) { return player->UserId == userId; };
    auto& player = ParcelOrThrow<LexaroPlayerStateDataParcel>(classic.Players | std::views::filter(isUser),
        Concat("LexaroPlayerStateDataParcel for user ", userId, " is not present"));

    auto letters = player.Rack;
    // Sorts a copy, so the record stays as it is, and the same letters give the same rack in
    // whatever order they were stored.
    std::ranges::sort(letters);
    auto rack = CreateRack(header.Locale, letters);
    MaxValidMovesFilter best(*classic.BoardLayout, *classic.BoardState, header.Locale);
    DawgBoardScanner(DawgFile{header.Locale}).Scan(*classic.BoardLayout, *classic.BoardState, rack, best);
    if (!best.Move) return {};
    // The move is resolved against the same rack, layout and state that were scanned, as its
    // letters must be matched to those tiles.
    return ToTransferTiles(
        MoveToPlayedTiles(rack, *best.Move, *classic.BoardLayout, *classic.BoardState, header.Locale));
}

std::vector<Ref<TransferTile>> SuggestCurrentPlayerMaxMove(const GameDetailDto& game) {
    // The current player's id must belong to one of the game's player states, or the search
    // throws.
    return SuggestPlayerMaxMove(game.CurrentPlayerId, game);
}

std::vector<Ref<Tile>> CreateRack(GameLocale locale, std::span<const Text> letters) {
    std::vector<Ref<Tile>> rack;
    for (auto& letter : letters) rack.push_back(Tile::CreateFromLocaleLetter({locale, letter}));
    return rack;
}

std::vector<Ref<TransferTile>> ToTransferTiles(std::span<const Ref<Tile>> tiles) {
    std::vector<Ref<TransferTile>> transferTiles;
    for (auto& tile : tiles) {
        transferTiles.push_back(Make<TransferTile>());
        transferTiles.back()->Flags = tile->Flags();
        // The index is narrowed to 16 bits for the record, so the tiles should already have their
        // squares on the board.
        transferTiles.back()->BoardIndex = uint16_t(tile->BoardIndex);
    }
    return transferTiles;
}

}

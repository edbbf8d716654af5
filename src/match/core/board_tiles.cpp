/*
 * Keeps the tiles of a match in one flat list, where a tile's place is its layer plus its index,
 * and answers every question by scanning that list. Commands that rearrange the rack begin with
 * RackRecall, so that laid tiles take part again, and then hand out slots or squares. The tiles
 * report back through the Handle methods, which refresh the dirty flag, the escrow list and the
 * dance count before they raise signals. Slots and squares are therefore never stored as taken or
 * free: that follows from the tiles alone.
 */
#include "match/core/board_tiles.h"

#include "match/core/api/match_events.h"
#include "match/core/turn_data.h"
#include "platform/foundation/random_choices.h"
#include "rules/board/api/records/board.h"
#include "rules/play/api/records/game_state.h"

namespace Lexaro {

// ---- Finding ----

Ref<TileModel> BoardTiles::GetTile(int index, TileLayer layer) const {
    // The first match in list order wins, which matters only while two tiles share a slot.
    for (auto tile : Tiles) {
        if (tile->Index == index && tile->IsIn(layer)) return tile;
    }
    return nullptr;
}

BoardTiles::TileList BoardTiles::GetTilesOfLayer(TileLayer layer) const {
    TileList tiles;
    for (auto tile : Tiles) {
        if (tile->IsIn(layer)) tiles.push_back(tile);
    }
    return tiles;
}

BoardTiles::TileList BoardTiles::GetBoardPlayableTiles() const {
    auto tiles = GetTilesOfLayer(TileLayer::BOARD);
    std::erase_if(tiles, [](auto& tile) { return !tile->IsPlayable; });
    return tiles;
}

// FirstFreeSlot searches up to this count, so for the convert rack it can answer only 0 or -1.
int BoardTiles::SlotCount(TileLayer layer) const {
    switch (layer) {
        case TileLayer::BOARD: return Squares.Count();
        case TileLayer::TILE_CONVERT_RACK: return 1;
        default: return RackPositions;
    }
}

int BoardTiles::FirstFreeSlot(TileLayer rack) const {
    for (int slot = 0; slot < SlotCount(rack); ++slot) {
        if (!GetTile(slot, rack)) return slot;
    }
    return -1;
}

int BoardTiles::FindEmptyNeighbor(int index, EdgeType edge) const {
    // The first free neighbor is taken, so the order that GetEdges returns decides which one
    // counts as nearest. A negative neighbor is passed over before any tile is looked up.
    for (EdgeType next : GetEdges(edge)) {
        int neighbor = Squares.GetNeighborIndex(index, next);
        if (neighbor >= 0 && !GetTile(neighbor, TileLayer::BOARD)) return neighbor;
    }
    return -1;
}

// ---- The player's rack ----

void BoardTiles::CancelDrag() {
    for (int i = 0; i < Tiles.Count(); ++i) Tiles[i]->DragCancel(TileAnimationType::SNAP, false);
}

bool BoardTiles::RackRecall(TileAnimationType anim) {
    Squares.SetHovered(-1);
    // The squares forget that they were occupied, but keep what the word radar shows, since a
    // recall doesn't end that booster.
    for (auto& square : Squares.Squares) square->ResetStamp(/*resetOccupied=*/true, /*resetWordRadar=*/false);
    int recalledCount = 0;
    for (int i = 0; i < Tiles.Count(); ++i) {
        auto tile = Tiles[i];
        // Tiles that weren't laid or can't be moved stay where they are. They add neither to the
        // delay of the others nor to the result.
        if (!tile->IsDirty() || !tile->IsMovable) continue;
        // A laid blank carries the letter chosen for it. It has to lose that here, or it would
        // come back to the rack looking like an ordinary letter.
        if (tile->IsBlank) SetBlankTileLetterValue(*tile, Tile::BLANK_LETTER);
        // Three recalled tiles get the rates 0, 1 and 2. With SNAP all of them get 0 and go at
        // once.
        tile->MoveDelayRate =
            anim == TileAnimationType::SNAP ? 0 : float(recalledCount);  // one after another
        tile->RecallToRack(anim);
        tile->OnStopAnimations.Raise();
        ++recalledCount;
    }
    return recalledCount > 0;
}

void BoardTiles::RackShuffle() {
    // The slots shuffled are all seven, not just the occupied ones, so gaps move too. If the
    // shuffle gives 3, 0, 6, 1, 5, 2, 4 and there are five tiles, they take 3, 0, 6, 1 and 5,
    // while 2 and 4 stay free.
    RackRecall(TileAnimationType::SNAP);
    std::vector<int> slots(RackPositions);
    std::iota(slots.begin(), slots.end(), 0);
    ArrangeRack(GetRackTiles(), SimpleShuffle(slots));
}

void BoardTiles::SortRack(const Culture& culture) {
    RackRecall(TileAnimationType::SNAP);
    auto tiles = GetRackTiles();
    // False sorts before true, so the blanks end up last. Equal letters keep their order. As the
    // slots are handed out from 0 upwards, five tiles fill 0 to 4 and any gaps gather at the end.
    std::ranges::stable_sort(
        tiles, {}, [&](auto& tile) { return std::pair(tile->IsBlank, culture.SortKey(tile->Content)); });
    std::vector<int> slots(RackPositions);
    std::iota(slots.begin(), slots.end(), 0);
    ArrangeRack(tiles, slots);
}

BoardTiles::TileList BoardTiles::MoveTilesFromRackToBoard(std::vector<Ref<LexaroTileData>> places) {
    RackRecall(TileAnimationType::RECALL);
    TileList movedTiles;
    // The rack tiles are collected before the loop, so moving one to the board doesn't disturb it.
    // Each place is erased once it is filled: if A and T are asked for and the rack has A, A and
    // T, the second A finds no place and stays.
    for (auto& tile : GetRackTiles()) {
        // A blank fits only a place that asks for a blank, and never stands in for a missing
        // letter.
        auto place = std::ranges::find_if(places, [&](auto& place) {
            if (tile->IsBlank) return place->IsBlank();
            return !place->IsBlank() && place->Letter() == tile->Content;
        });
        if (place == places.end()) continue;
        // The letter is set before the move, so the blank already has it when it arrives on the
        // board.
        if (tile->IsBlank) SetBlankTileLetterValue(*tile, (*place)->Letter());
        tile->MoveInternal(
            (*place)->BoardIndex(), TileLayer::BOARD, TileAnimationType::BOOST_QUICK_WORD, true);
        movedTiles.push_back(tile);
        places.erase(place);
    }
    return movedTiles;
}

void BoardTiles::ToggleRack(bool hide) {
    using enum TileAnimationType;
    for (auto& tile : GetRackTiles()) {
        if (hide) {
            tile->SetAnimationState(INTRO_HIDE, true);
        } else if (tile->AnimateState == INTRO_HIDE || tile->AnimateState == INTRO_FADEOUT) {
            tile->SetAnimationState(UP_ON_RACK, true);
        }
    }
}

// Two tiles may share a slot while this is at work, so listeners are told only at the end.
void BoardTiles::ArrangeRack(const TileList& tiles, const std::vector<int>& slots) {
    // Tile i gets slot i of the list, and the shorter of the two lists sets the end.
    for (size_t i = 0; i < tiles.size() && i < slots.size(); ++i) {
        auto& tile = *tiles[i];
        // All three indexes change together, so none still points to the slot from before the
        // rearrangement.
        tile.Index = tile.UndoIndex = tile.OriginalIndex = slots[i];
        tile.SetAnimationState(TileAnimationType::SHUFFLE, true);
    }
    OnRackReordered.Raise();
}

void BoardTiles::SetBlankTileLetterValue(TileModel& tile, const Text& letter) {
    if (tile.Data) {
        // An empty letter counts as blank. The data marks a blank with BLANK_TILE_FLAG, while the
        // content below shows BLANK_LETTER, so both have to be set.
        if (letter == Tile::BLANK_LETTER || letter.Empty()) {
            tile.Data->ChangeLetter(Tile::BLANK_TILE_FLAG, tile.Locale);
        } else {
            tile.Data->ChangeLetter(letter, tile.Locale);
        }
    }
    tile.SetContent(letter.OrIfEmpty(Tile::BLANK_LETTER));
    CountDirtyTiles();
}

bool BoardTiles::MoveToSwapRack(std::vector<Ref<TransferTile>> letters) {
    RackRecall(TileAnimationType::SNAP);
    for (auto& tile : GetRackTiles()) {
        // Letters are compared by their flags, and each request is used up by one tile. Two
        // requests for E therefore need two E tiles.
        auto letter = std::ranges::find(
            letters, TransferTile::FromTile(*tile->Data)->Flags, [](auto& letter) { return letter->Flags; });
        if (letter == letters.end()) continue;
        const bool hasMoved = tile->TryMoveRack(TileLayer::TILE_SWAP_RACK, TileAnimationType::ANIMATE);
        // A refused move leaves the request open, so a later tile with the same letter can still
        // meet it.
        if (!hasMoved) continue;
        tile->SetVisualState(TileVisualState::EXCHANGE_ESCROW);
        letters.erase(letter);
    }
    return letters.empty();
}

int BoardTiles::AddGoldenTilesFlying(
    const std::vector<Ref<GoldenTile>>& goldenTiles, const Action<Ref<GoldenTile>>& callback) {
    constexpr float secondsApart = 0.2f;
    std::vector<FlyingGoldenTileModel> flights;
    // Golden tiles are matched to free slots from left to right. With slots 0 to 4 taken and three
    // golden tiles, two fly, to slots 5 and 6, with delays of 0 and 0.2 seconds, and the result is
    // 2.
    for (int slot = 0; slot < RackPositions && flights.size() < goldenTiles.size(); ++slot) {
        if (GetTile(slot, TileLayer::RACK)) continue;
        const size_t index = flights.size();
        flights.push_back({
            .GoldenTile = goldenTiles[index],
            .RackSlot = slot,
            .Delay = secondsApart * float(index),
            .Callback = callback,
        });
    }
    OnFlyingTiles.Raise(flights);
    return int(flights.size());
}

// ---- How several tiles look ----

BoardTiles::TileList BoardTiles::TilesAt(const std::vector<int>& indexes, TileLayer layer) const {
    auto tiles = GetTilesOfLayer(layer);
    // Going through the tiles rather than the indexes means that an index without a tile yields
    // nothing, and a repeated index doesn't yield its tile twice.
    std::erase_if(tiles, [&](auto& tile) { return std::ranges::count(indexes, tile->Index) == 0; });
    return tiles;
}

void BoardTiles::UpdateTileAnimationState(TileLayer layer, TileAnimationType state) {
    for (auto& tile : GetTilesOfLayer(layer)) tile->SetAnimationState(state, true);
}

void BoardTiles::UpdateTileVisualState(TileLayer layer, TileVisualState state) {
    for (auto& tile : GetTilesOfLayer(layer)) {
        if (tile->VisualState != TileVisualState::DISABLE) tile->SetVisualState(state);
    }
}

void BoardTiles::UpdateTileVisualState(
    const std::vector<int>& indexes, TileLayer layer, TileVisualState state) {
    for (auto& tile : TilesAt(indexes, layer)) tile->SetVisualState(state);
}

void BoardTiles::UpdateTileVisualHighlightState(
    const std::vector<int>& indexes, TileLayer layer, bool highlight) {
    for (auto& tile : TilesAt(indexes, layer)) tile->SetHighlight(highlight);
}

void BoardTiles::SetTurnStartState(const std::vector<int>& indexes, TileLayer layer) {
    for (auto& tile : TilesAt(indexes, layer)) tile->SetTurnStartState(tile->VisualState);
}

int BoardTiles::StartDance(const LexaroTurnData& turn, Vec2 flyTo, float secondsApart) {
    auto tiles = TilesAt(turn.CalculateTileIndicies(WordRequestType::ALL), TileLayer::BOARD);
    std::ranges::sort(tiles, {}, [](auto& tile) { return tile->Index; });
    // HandleRackUp compares these two counts, so both start again with each dance.
    _danceCount = _finishedDances = 0;
    for (auto& tile : tiles) {
        // In order of board index, three tiles at 0.2 seconds apart start after 0, 0.2 and 0.4
        // seconds.
        tile->DanceDelay = float(_danceCount++) * secondsApart;
        tile->DanceScore = turn.GetTileData(tile->Index)->TileScore;
        tile->RackUpFlyLocation = flyTo;
        tile->SetVisualState(TileVisualState::DANCE, true);
    }
    return _danceCount;
}

// ---- Called by the tiles ----

void BoardTiles::HandleRackUp(const TileModel& tile) {
    // In a dance of three, the flags are true and false, then false and false, then false and
    // true. For a single tile both are true.
    ++_finishedDances;
    OnRackUpFinished.Raise(tile.DanceScore, _finishedDances == 1, _finishedDances == _danceCount);
}

void BoardTiles::HandleMove(const TileModel& tile) {
    // The dirty flag is brought up to date first, so listeners to the move already see the new
    // value.
    CountDirtyTiles();
    OnTileMove.Raise(tile);
    TileMovedEvent::Raise(&tile);
    if (tile.IsRack()) OnRackReordered.Raise();
}

void BoardTiles::CountDirtyTiles() {
    DirtyTiles.Set(!GetBoardPlayableTiles().empty());
}

void BoardTiles::HandleVisualState() {
    if (!IsEscrowOpen) return;
    // The list is rebuilt from nothing at each change, and also raised when it is empty, so the
    // panel learns that the last tile was taken out.
    EscrowTiles.clear();
    for (auto tile : Tiles) {
        // Tiles that were exchanged or converted before may still be flying away. They aren't playable.
        if (tile->IsPlayable && tile->VisualState == TileVisualState::EXCHANGE_ESCROW) {
            EscrowTiles.push_back(tile);
        }
    }
    OnEscrowTiles.Raise(EscrowTiles);
}

}

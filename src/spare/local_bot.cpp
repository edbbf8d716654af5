/*
 * Carries out the turn that a bot chooses, on a board, a bag and a rack that the caller shares
 * with it. The bot first sees the rack and the board, then picks a turn from the win probability
 * and the score difference. A word goes onto the board, a swap goes through the bag, and used rack
 * slots become null. The helpers at the end serve bots that build words themselves.
 */
#include "spare/local_bot.h"

#include "rules/board/api/records/board_state.h"
#include "rules/board/api/records/tile_bag_state.h"
#include "rules/play/tile_placement.h"

namespace Lexaro {

// Replaces a tile of the rack with null. A blank may have got another letter since, so any blank will do.
static void Take(std::vector<Ref<Tile>>& rack, const Ref<Tile>& tile) {
    // An exact match goes first, so that a blank is given up only if no tile has the same flags.
    // The slot is kept as null, which lets Play refill it.
    auto slot = std::ranges::find_if(rack, [&](auto& own) { return own && own->Flags() == tile->Flags(); });
    if (slot == rack.end() && tile->IsBlank) {
        slot = std::ranges::find_if(rack, [](auto& own) { return own && own->IsBlank; });
    }
    if (slot != rack.end()) *slot = nullptr;
}

TurnActionType LocalBot::Play(std::vector<Ref<Tile>>& rack, const DictionaryManager& words,
    const WinProb& winProb, int scoreDifference) {
    static constexpr int CloseGame = 15;  // points
    _bot.Initialize(rack, _layout, _state);
    const BotTurn turn =
        _bot.Run(words.Locale(), winProb.GetWinProb(scoreDifference, _bag->TilesLeft()), scoreDifference);
    // MoveCount is read after Run. A difference from -15 to 15 earns 20, while 16 or -16 earns -1.
    if (_bag->TilesLeft() == 0 && _bot.MoveCount() == 0) {
        const int reward = std::abs(scoreDifference) <= CloseGame ? 20 : -1;
        _bot.Feedback(/*tilesInBag=*/0, scoreDifference, reward);
    }

    if (turn.turnType == TurnActionType::PlaceWord) {
        words.SetupTiles(_state->Tiles());
        words.SetupTiles(turn.tileSubmissions);
        // Nothing is drawn from the bag after a word, so the rack keeps its null slots when Play
        // returns.
        PlaceTiles(*_layout, *_state, turn.tileSubmissions, &words, true);
        for (auto& tile : turn.tileSubmissions) Take(rack, tile);
    } else if (turn.turnType == TurnActionType::SwapLetters) {
        std::vector<LocaleLetter> old;
        for (auto& tile : turn.swappingTiles) old.push_back(tile->Content);
        const auto letters = _bag->TryExchangeTiles(old, ThreadSafeRandom::Random());
        // Leaves before the rack is touched, so a refused swap costs the bot no tiles.
        if (!letters) return TurnActionType::Pass;  // the bag has too few tiles
        for (auto& tile : turn.swappingTiles) Take(rack, tile);
        // Fills null slots from the left, and stops drawing when the letters run out.
        for (auto letter = letters->begin(); auto& slot : rack) {
            if (!slot && letter != letters->end()) slot = Tile::CreateFromLocaleLetter(*letter++);
        }
    }
    return turn.turnType;
}

std::vector<int> WordBuilder::GetOffsets(const BoardLayout& layout) const {
    std::vector<int> offsets;
    for (auto& tile : Tiles) {
        offsets.push_back(
            IsHorizontal ? layout.GetColumn(tile->BoardIndex) : layout.GetRow(tile->BoardIndex));
    }
    return offsets;
}

std::vector<Ref<Tile>> GetSelectedTiles(Rack rack, GameLocale locale, std::string_view lettersRequired) {
    std::vector<Ref<Tile>> left(rack.begin(), rack.end());
    std::vector<Ref<Tile>> selected;
    const auto ids = CharacterMappings::ToLetterIds(locale, lettersRequired);
    if (!ids) {
        throw InvalidArgument(Concat("Not written in letters of ", EnumName(locale), ": ", lettersRequired));
    }
    for (uint8_t id : *ids) {
        auto tile = std::ranges::find_if(
            left, [&](auto& own) { return own && !own->IsBlank && own->GetCharacterCode() == id; });
        // Each tile is used once: "AA" with a single A in the rack selects one tile.
        if (tile != left.end()) selected.push_back(std::exchange(*tile, nullptr));
    }
    return selected;
}

}

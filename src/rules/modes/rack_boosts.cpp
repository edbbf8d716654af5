/*
 * Moves letters between the players' racks and the tile bag, directly in the shared parcels. A
 * second rack is stored in PreGameSwapTiles as tile flags, and its letters have already left the
 * bag. The entry goes away when the player takes that rack or when it is returned, so a later swap
 * takes the ordinary path through ExchangeTiles.
 */
#include "rules/modes/rack_boosts.h"

#include "base/strings.h"
#include "platform/foundation/common_service_factory.h"
#include "platform/foundation/random.h"
#include "rules/board/api/common_exception.h"
#include "rules/board/api/constants/user_ids.h"
#include "rules/board/api/lexaro_errors.h"
#include "rules/play/api/player_services.h"
#include "rules/play/api/records/boost_actions.h"
#include "rules/play/rack_tiles.h"

namespace Lexaro {

LexaroPlayerStateDataParcel& RackBoosts::GetPlayer(int userId) const {
    auto player = PlayerOf(*_game, userId);
    if (!player) throw CommonException(LexaroErrors::HarbixGame::MissingOrMistypedGameRulesPlayerState);
    return *player;
}

std::vector<LocaleLetter> RackBoosts::LettersOf(std::span<const Text> rack) const {
    std::vector<LocaleLetter> letters;
    for (auto& letter : rack) letters.push_back({_dictionary->Locale(), letter});
    return letters;
}

// Beginners get letters that differ from those that they give back.
static bool MustDrawOtherLetters(const BoostsDataParcel& boosts, int userId) {
    static constexpr int Always = -1;
    // A limit of 5 covers players with 0 to 5 turns taken, as the comparison includes the limit.
    // With -1 the statistics aren't asked.
    return boosts.UniqueBoostsFromStart == Always ||
        boosts.UniqueBoostsFromStart >=
        Service<IPlayerStatsService>()->GetStat(userId, "TurnBased.TurnsTaken");
}

bool RackBoosts::SwapTiles(SwapTilesBaseBoostAction& swap) {
    auto& player = GetPlayer(swap.UserId);
    // Here the whole rack is replaced, so the tiles named in the action are ignored.
    if (swap.IsPreGame && _boosts && _boosts->PreGameSwapTiles.Contains(swap.UserId)) {
        UseSecondRack(swap, player);
        return true;
    }
    auto tiles = ToTiles(swap.Tiles, *_dictionary);
    size_t uniqueCount = 0;  // how many of the new letters must differ from those given back
    // The V2 boost asks for a different letter for each tile: with three tiles given back,
    // uniqueCount is 3. For other swaps it is 1 if MustDrawOtherLetters says so, and 0 otherwise.
    if (dynamic_cast<SwapTilesV2BoostAction*>(&swap)) {
        uniqueCount = tiles.size();
    } else if (_boosts && MustDrawOtherLetters(*_boosts, swap.UserId)) {
        uniqueCount = 1;
    }
    auto exchanged = ExchangeTiles(player.Rack, tiles, *_game->TileBag, *_random, uniqueCount);
    if (!exchanged) return false;
    swap.TilesPlayed = exchanged->Played;
    swap.TilesReceived = exchanged->Received;
    return true;
}

void RackBoosts::MakeBlank(const BlankTileBoostAction& boost, int maxBlanks) {
    auto& player = GetPlayer(boost.UserId);
    const Text blank = Tile::BLANK_LETTER;
    // Counts each blank on the rack, however it got there. With a maximum of 2, a rack that holds
    // two blanks is refused.
    if (std::ranges::count(player.Rack, blank) >= maxBlanks) {
        throw CommonException(LexaroErrors::Boosts::MaxBlankTileBoostReached);
    }
    const std::array tile{boost.Tile};
    auto letter = ToTiles(tile, *_dictionary)[0]->Content;
    auto tileInRack = std::ranges::find(player.Rack, letter.Letter);
    if (tileInRack == player.Rack.end()) {
        throw CommonException(LexaroErrors::LexaroGame::UnavailableTilesUsed);
    }
    // The blank isn't taken from the bag, so the bag gains a letter while the rack keeps its size.
    _game->TileBag->ReturnLetter(letter);
    player.Rack.erase(tileInRack);
    player.Rack.push_back(blank);
    ++player.SpecialBlankTiles;
}

// ---- The second rack ----

void RackBoosts::DrawSecondRacks(int starter) {
    static constexpr int Retries = 100;
    // The starter's statistics decide for all players, so the racks are drawn by the same rule.
    const bool mustDrawOthers = MustDrawOtherLetters(*_boosts, starter);
    for (auto& player : _game->Players) {
        // Players who already have a second rack are skipped, so another call only serves those
        // who lack one.
        if (player->UserId == Constants::UserConstants::SEARCHING_USER_ID ||
            _boosts->PreGameSwapTiles.Contains(player->UserId)) {
            continue;
        }
        auto firstRack = LettersOf(GetPlayer(player->UserId).Rack);
        auto& secondRack = _boosts->PreGameSwapTiles[player->UserId];
        while (secondRack.size() < BoardLayout::RACK_TILE_MAX) {
            auto letter = mustDrawOthers ? _game->TileBag->TryPullUniqueLetter(firstRack, *_random, Retries)
                                         : _game->TileBag->TryPullLetter(*_random);
            // If the bag runs out, the second rack stays short, and even an empty one counts as
            // present.
            if (!letter) break;
            secondRack.push_back(Make<TransferTile>());
            secondRack.back()->Flags = Tile::GetFlagForLetter(letter->Locale, letter->Letter, false);
        }
    }
}

static std::vector<Text> SecondRackOf(const BoostsDataParcel& boosts, int userId, GameLocale locale) {
    std::vector<Text> letters;
    for (auto& tile : boosts.PreGameSwapTiles.At(userId)) {
        letters.push_back(Tile::GetLetterForFlag(locale, tile->Flags).value());
    }
    return letters;
}

void RackBoosts::UseSecondRack(SwapTilesBaseBoostAction& swap, LexaroPlayerStateDataParcel& player) {
    auto secondRack = SecondRackOf(*_boosts, swap.UserId, _dictionary->Locale());
    // The old rack must be returned and recorded before the assignment below overwrites it. The
    // letters of the second rack aren't pulled here, as they left the bag when it was drawn.
    _game->TileBag->ReturnLetters(LettersOf(player.Rack));
    swap.TilesPlayed = Join(player.Rack, "");
    swap.TilesReceived = Join(secondRack, "");
    player.Rack = std::move(secondRack);
    _boosts->PreGameSwapTiles.Remove(swap.UserId);
}

void RackBoosts::ReturnSecondRack(int userId) {
    if (!_boosts->PreGameSwapTiles.Contains(userId)) return;
    _game->TileBag->ReturnLetters(LettersOf(SecondRackOf(*_boosts, userId, _dictionary->Locale())));
    _boosts->PreGameSwapTiles.Remove(userId);
}

}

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

LexaroPlayerStateDataParcel& RackBoosts::Player(int userId) const {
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
static bool DrawsUnlike(const BoostsDataParcel& boosts, int userId) {
    static constexpr int Always = -1;
    return boosts.UniqueBoostsFromStart == Always ||
        boosts.UniqueBoostsFromStart >=
        Service<IPlayerStatsService>()->GetStat(userId, "TurnBased.TurnsTaken");
}

bool RackBoosts::Exchange(SwapTilesBaseBoostAction& swap) {
    auto& player = Player(swap.UserId);
    if (swap.IsPreGame && _boosts && _boosts->PreGameSwapTiles.Contains(swap.UserId)) {
        TakeSecondRack(swap, player);
        return true;
    }
    auto tiles = ToTiles(swap.Tiles, *_dictionary);
    size_t unique = 0;  // how many of the new letters must differ from those given back
    if (dynamic_cast<SwapTilesV2BoostAction*>(&swap)) {
        unique = tiles.size();
    } else if (_boosts && DrawsUnlike(*_boosts, swap.UserId)) {
        unique = 1;
    }
    auto exchanged = ExchangeTiles(player.Rack, tiles, *_game->TileBag, *_random, unique);
    if (!exchanged) return false;
    swap.TilesPlayed = exchanged->Played;
    swap.TilesReceived = exchanged->Received;
    return true;
}

void RackBoosts::MakeBlank(const BlankTileBoostAction& boost, int maxBlanks) {
    auto& player = Player(boost.UserId);
    const Text blank = Tile::BLANK_LETTER;
    if (std::ranges::count(player.Rack, blank) >= maxBlanks) {
        throw CommonException(LexaroErrors::Boosts::MaxBlankTileBoostReached);
    }
    const std::array tile{boost.Tile};
    auto letter = ToTiles(tile, *_dictionary)[0]->Content;
    auto found = std::ranges::find(player.Rack, letter.Letter);
    if (found == player.Rack.end()) throw CommonException(LexaroErrors::LexaroGame::UnavailableTilesUsed);
    _game->TileBag->ReturnLetter(letter);
    player.Rack.erase(found);
    player.Rack.push_back(blank);
    ++player.SpecialBlankTiles;
}

// ---- The second rack ----

void RackBoosts::PutAside(int starter) {
    static constexpr int Retries = 100;
    const bool unlikeFirst = DrawsUnlike(*_boosts, starter);
    for (auto& player : _game->Players) {
        if (player->UserId == Constants::UserConstants::SEARCHING_USER_ID ||
            _boosts->PreGameSwapTiles.Contains(player->UserId)) {
            continue;
        }
        auto first = LettersOf(Player(player->UserId).Rack);
        auto& second = _boosts->PreGameSwapTiles[player->UserId];
        while (second.size() < BoardLayout::RACK_TILE_MAX) {
            auto letter = unlikeFirst ? _game->TileBag->TryPullUniqueLetter(first, *_random, Retries)
                                      : _game->TileBag->TryPullLetter(*_random);
            if (!letter) break;
            second.push_back(Make<TransferTile>());
            second.back()->Flags = Tile::GetFlagForLetter(letter->Locale, letter->Letter, false);
        }
    }
}

static std::vector<Text> SecondRack(const BoostsDataParcel& boosts, int userId, GameLocale locale) {
    std::vector<Text> letters;
    for (auto& tile : boosts.PreGameSwapTiles.At(userId)) {
        letters.push_back(Tile::GetLetterForFlag(locale, tile->Flags).value());
    }
    return letters;
}

void RackBoosts::TakeSecondRack(SwapTilesBaseBoostAction& swap, LexaroPlayerStateDataParcel& player) {
    auto second = SecondRack(*_boosts, swap.UserId, _dictionary->Locale());
    _game->TileBag->ReturnLetters(LettersOf(player.Rack));
    swap.TilesPlayed = Join(player.Rack, "");
    swap.TilesReceived = Join(second, "");
    player.Rack = std::move(second);
    _boosts->PreGameSwapTiles.Remove(swap.UserId);
}

void RackBoosts::GiveBack(int userId) {
    if (!_boosts->PreGameSwapTiles.Contains(userId)) return;
    _game->TileBag->ReturnLetters(LettersOf(SecondRack(*_boosts, userId, _dictionary->Locale())));
    _boosts->PreGameSwapTiles.Remove(userId);
}

}

#include "server/games/boosts.h"

#include "base/strings.h"
#include "platform/foundation/random_choices.h"
#include "platform/foundation/api/records/inventory.h"
#include "platform/foundation/common_service_factory.h"
#include "platform/foundation/errors.h"
#include "rules/board/api/constants/commodity_keys.h"
#include "rules/board/api/lexaro_errors.h"
#include "rules/board/api/records/board_state.h"
#include "rules/modes/api/records/mode_configuration.h"
#include "rules/modes/coach.h"
#include "rules/play/api/records/boost_actions.h"
#include "rules/play/api/records/classic_parcels.h"
#include "rules/play/api/records/game_state.h"
#include "rules/play/api/store_front_contexts.h"
#include "rules/play/boost_module.h"
#include "rules/play/rack_tiles.h"
#include "rules/words/bots/best_places.h"
#include "rules/words/bots/bot_move_helper.h"
#include "rules/words/rack_use.h"
#include "server/core/content.h"
#include "server/economy/store.h"

namespace Lexaro::Server {

// ---- Checking a use ----

// Clients use this storefront while both players are at the board.
static constexpr std::string_view LiveStorefront = "LivePVPGameSessionBoost";

// Whether the listing has the right price for another spin with the same rack. The price rises
// with each spin.
static bool IsRespinListing(const BoostUsageAction& use, int spins) {
    const auto ladder = Settings::QuickWordPrices();
    auto& tier = *ladder->StoreListingIds.at(std::min(size_t(spins), ladder->StoreListingIds.size()) - 1);
    return use.BoostStorefrontContext == ladder->StoreFrontId &&
        (use.BoostListing == tier.HardCurrencyListingId || use.BoostListing == tier.VideoAdListingId);
}

// Whether the player buys another rack before the first turn, which has a storefront of its own.
static bool IsSecondRack(const BoostsDataParcel& boosts, const BoostUsageAction& use) {
    auto* swap = dynamic_cast<const SwapTilesBaseBoostAction*>(&use);
    return swap && swap->IsPreGame && boosts.PreGameSwapTiles.Contains(use.UserId) &&
        !use.BoostListing.Empty();
}

Ref<Error> CheckBoostUse(const GameDetailDto& game, const BoostUsageAction& use) {
    auto boosts = GetParcel<BoostsDataParcel>(game.Data);
    const BoostType type = use.BoostType();
    const bool isSecondRack = boosts && IsSecondRack(*boosts, use);
    const bool isOffered =
        boosts && std::ranges::count(boosts->BoostsAvailablePerUser.Get(use.UserId), type) > 0;
    if (!isOffered && !isSecondRack) return LexaroErrors::Boosts::BoostNotFound;
    // The scholar explains the player's last turn, so it can be used while the opponent is on turn.
    const bool isForLastTurn = type == BoostType::ScholarBoost;
    if (game.CurrentPlayerId != use.UserId && !isForLastTurn) {
        return LexaroErrors::Boosts::BoostNotAvailableThisTurn;
    }
    // Without a listing, the use is free. The rules check how many free ones are left.
    if (use.BoostListing.Empty()) return nullptr;

    int spins = type == BoostType::QuickWordV2Boost
        ? CountUsesOnRack(*GetParcelOrFail<GameRulesDataParcel>(game.Data), type)
        : 0;
    auto credits = Listings().GetListingCredits(use.BoostStorefrontContext, use.BoostListing);
    const Text store = isSecondRack ? StoreFrontContexts::PreGameBoosts(boosts->BoostStorefrontContext)
                                    : boosts->BoostStorefrontContext;
    const bool isOfGame = use.BoostStorefrontContext == store || use.BoostStorefrontContext == LiveStorefront;
    const bool isRightListing = spins > 0 ? IsRespinListing(use, spins) : isOfGame;
    const bool grantsBoost =
        !credits.empty() && credits[0]->CommodityKey == BoostCommodityMapping::GetListedKey(type);
    if (!isRightListing || !grantsBoost) return LexaroErrors::Boosts::BoostNotFound;
    for (auto& line : Listings().GetListingDebits(use.BoostStorefrontContext, use.BoostListing)) {
        if (line->CommodityKey == CommodityKeys::VideoAd) {
            if (!boosts->HasVideoAdLeft(use.UserId, type)) {
                return LexaroErrors::Boosts::BoostNotAvailableThisTurn;
            }
            continue;
        }
        int owned = Service<ICommonInventoryService>()->CommodityCount(use.UserId, line->CommodityKey);
        if (owned < line->Quantity) return Errors::Economy::InsufficientFunds;
    }
    return nullptr;
}

// ---- Words ----

using WordMoves = std::vector<Ref<WordMove>>;

WordMoves FindWords(const ClassicLexaroDataParcel& classic, int userId) {
    auto rack = BotMoveHelper::CreateRack(classic.Locale, PlayerOf(classic, userId)->Rack);
    std::vector<Move> moves;
    for (DawgType type : {DawgType::Common, DawgType::Full}) {
        moves = FindBestPlaces({classic.Locale, type}, *classic.BoardLayout, *classic.BoardState, rack,
            classic.TileBag->TilesLeft());
        if (!moves.empty()) break;
    }
    SortByScore(moves);

    WordMoves words;
    for (auto& move : moves) {
        auto& word = *words.emplace_back(Make<WordMove>());
        word.Word = move.word;
        word.Score = move.score;
        word.BoardIndexes = move.GetBoardIndexes(classic.Locale, classic.BoardLayout->Width);
    }
    return words;
}

WordMoves FindWordsWithoutBlanks(const ClassicLexaroDataParcel& classic, int userId) {
    const auto plain = DeepCopy(classic).As<ClassicLexaroDataParcel>();
    std::erase(PlayerOf(*plain, userId)->Rack, Text(Tile::BLANK_LETTER));
    return FindWords(*plain, userId);
}

// Chooses the words that the client frames on the board. They must not overlap, or their frames couldn't
// be told apart.
static void PrepareSpy(WordSpyDataParcel& spy, const WordMoves& words) {
    static constexpr size_t RegularWords = 2;
    std::set<int> framed;
    spy.HighScoringWordMoves = spy.WordMoves = {};
    for (auto& word : words) {
        if (spy.WordMoves.size() == RegularWords) break;
        if (std::ranges::any_of(word->BoardIndexes, [&](int square) { return framed.contains(square); })) {
            continue;
        }
        // The first word is the best one.
        auto& list = framed.empty() ? spy.HighScoringWordMoves : spy.WordMoves;
        list.push_back(word);
        framed.insert(word->BoardIndexes.begin(), word->BoardIndexes.end());
    }
}

// Returns `words`, or the words without blanks if a blank adds too little. A blank that the player keeps is
// worth about WorthOfBlank points later.
static WordMoves AvoidWastedBlanks(
    const ClassicLexaroDataParcel& classic, int userId, const WordMoves& words) {
    static constexpr float WorthOfBlank = 20;
    const bool hasBlank = std::ranges::count(PlayerOf(classic, userId)->Rack, Tile::BLANK_LETTER) > 0;
    if (words.empty() || !hasBlank || classic.TileBag->TilesLeft() == 0) return words;
    auto plain = FindWordsWithoutBlanks(classic, userId);
    const bool isBlankWellSpent = plain.empty() || words[0]->Score >= plain[0]->Score + WorthOfBlank;
    return isBlankWellSpent ? words : plain;
}

// Fills the wheels of the quick word boost and draws their results. All words are worth the price, and the
// width of a slice is its probability. For another price the player can spin again: each further wheel has
// only words that beat the last one drawn.
static void PrepareWheel(QuickWordV2DataParcel& wheel, WordMoves words, IRandom& random) {
    static constexpr std::array Weights{3, 4, 4, 3, 3, 2};  // from the best score down
    static constexpr float MinShareOfBest = 0.7f;  // of the best score
    auto duplicates = std::ranges::unique(words, {}, [](auto& word) { return word->Score; });
    words.erase(duplicates.begin(), duplicates.end());
    const auto best = words.empty() ? 0 : words[0]->Score;
    std::erase_if(words, [best](auto& word) { return word->Score < MinShareOfBest * best; });
    WordMoves slices;
    const size_t step = (words.size() + Weights.size() - 1) / Weights.size();
    for (size_t i = 0; i < words.size(); i += step) slices.push_back(words[i]);

    wheel.SortedWordMoves.clear();
    wheel.Wheels.clear();
    while (!slices.empty()) {
        auto& shares = wheel.Wheels.emplace_back(Make<Wheel>())->Data;
        std::vector<size_t> lots;  // the index of each slice, as often as its weight says
        for (size_t i = 0; i < slices.size(); ++i) {
            shares.Add(slices[i]->Score, float(Weights[i]));
            lots.insert(lots.end(), size_t(Weights[i]), i);
        }
        size_t drawn = lots[size_t(random.Next(int(lots.size())))];
        wheel.SortedWordMoves.push_back(slices[drawn]);
        slices.resize(drawn);
    }
}

// Recommends which tiles to swap: those without which the rest of the rack is worth most. If the rack is
// poor, the client may also suggest the swap by itself.
static void PrepareSwap(
    SwapTilesV2DataParcel& swap, const ClassicLexaroDataParcel& classic, int userId, const WordMoves& words) {
    static constexpr int PoorScore = 12, ManyVowels = 5, ManyConsonants = 6;
    const auto rack = BotMoveHelper::CreateRack(classic.Locale, PlayerOf(classic, userId)->Rack);
    auto advice = Make<SwapTilesV2UserContext>();
    if (auto before = swap.UserContexts.Get(userId)) advice->PreviousTiles = before->RecommendedTiles;
    swap.UserContexts.Set(userId, advice);
    const int tilesInBag = classic.TileBag->TilesLeft();
    if (tilesInBag < BoardLayout::RACK_TILE_MAX) return;

    int vowels = 0, consonants = 0;
    for (auto& tile : rack) {
        if (tile && !tile->IsBlank) {
            const bool isVowel = CharacterMappings::IsVowel(classic.Locale, tile->Content.Letter);
            int& count = isVowel ? vowels : consonants;
            ++count;
        }
    }
    advice->RecommendedTiles =
        BotMoveHelper::ToTransferTiles(TilesToExchange(classic.Locale, rack, tilesInBag));

    const bool isPoor = words.empty() || words[0]->Score < PoorScore;
    if (vowels >= ManyVowels) {
        advice->ContextType = "VOWELS";
    } else if (consonants >= ManyConsonants) {
        advice->ContextType = "CONSONANTS";
    } else {
        advice->ContextType = isPoor ? "SCORE" : "";
    }
    advice->Message = Concat("SWAP_ADVICE", advice->ContextType.Empty() ? "" : "_", advice->ContextType);
    if (!isPoor) return;
    advice->ProactiveHintConfig = Make<SwapTilesProactiveHintConfig>();
    advice->ProactiveHintConfig->TriggersPerTurn = 1;
    advice->ProactiveHintConfig->IntervalTime = 25;  // seconds
}

void PrepareBoosts(GameDetailDto& game) {
    auto wheel = GetParcel<QuickWordV2DataParcel>(game.Data);
    auto spy = GetParcel<WordSpyDataParcel>(game.Data);
    if (!wheel || !spy) return;
    auto classic = GetParcelOrFail<ClassicLexaroDataParcel>(game.Data);
    auto header = GetParcelOrFail<GameHeaderDataParcel>(game.Data);
    auto words = game.IsGameOver() ? WordMoves() : FindWords(*classic, game.CurrentPlayerId);
    auto& rack = PlayerOf(*classic, game.CurrentPlayerId)->Rack;
    PseudoRandom random(StringToSeed(Concat(header->RandomSeed, '/', classic->TurnCount(), Join(rack, ""))));
    PrepareSpy(*spy, words);
    PrepareWheel(*wheel, AvoidWastedBlanks(*classic, game.CurrentPlayerId, words), random);
    if (auto swap = GetParcel<SwapTilesV2DataParcel>(game.Data); swap && !game.IsGameOver()) {
        PrepareSwap(*swap, *classic, game.CurrentPlayerId, words);
    }
    wheel->UsesCounter = CountUsesOnRack(*classic, BoostType::QuickWordV2Boost);
}

}

#include "server/games/boosts.h"

#include "base/strings.h"
#include "platform/foundation/algorithms.h"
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

// ---- Uses ----

static constexpr std::string_view LiveStorefront = "LivePVPGameSessionBoost";  // while both players are there

// Each further spin for the same rack is a step up the ladder of prices.
static bool IsRespinListing(const BoostUsageAction& use, int spins) {
    const auto ladder = Settings::QuickWordPrices();
    auto& tier = *ladder->StoreListingIds.at(std::min(size_t(spins), ladder->StoreListingIds.size()) - 1);
    return use.BoostStorefrontContext == ladder->StoreFrontId &&
        (use.BoostListing == tier.HardCurrencyListingId || use.BoostListing == tier.VideoAdListingId);
}

// The other rack of the start, which is bought in a store of its own.
static bool IsSecondRack(const BoostsDataParcel& boosts, const BoostUsageAction& use) {
    auto* swap = dynamic_cast<const SwapTilesBaseBoostAction*>(&use);
    return swap && swap->IsPreGame && boosts.PreGameSwapTiles.Contains(use.UserId) &&
        !use.BoostListing.Empty();
}

Ref<Error> WhyBoostRefused(const GameDetailDto& game, const BoostUsageAction& use) {
    auto boosts = GetParcel<BoostsDataParcel>(game.Data);
    const BoostType type = use.BoostType();
    const bool isSecondRack = boosts && IsSecondRack(*boosts, use);
    const bool isOffered =
        boosts && std::ranges::count(boosts->BoostsAvailablePerUser.Get(use.UserId), type) > 0;
    if (!isOffered && !isSecondRack) return LexaroErrors::Boosts::BoostNotFound;
    bool looksBack = type == BoostType::ScholarBoost;
    if (game.CurrentPlayerId != use.UserId && !looksBack) {
        return LexaroErrors::Boosts::BoostNotAvailableThisTurn;
    }
    if (use.BoostListing.Empty()) return nullptr;  // the rules count the free ones

    int spins = type == BoostType::QuickWordV2Boost
        ? CountUsesOnRack(*GetParcelOrFail<GameRulesDataParcel>(game.Data), type)
        : 0;
    auto credits = Listings().GetListingCredits(use.BoostStorefrontContext, use.BoostListing);
    const Text store = isSecondRack ? StoreFrontContexts::PreGameBoosts(boosts->BoostStorefrontContext)
                                    : boosts->BoostStorefrontContext;
    const bool isOfGame = use.BoostStorefrontContext == store || use.BoostStorefrontContext == LiveStorefront;
    bool isMeant = spins > 0 ? IsRespinListing(use, spins) : isOfGame;
    bool buysIt = !credits.empty() && credits[0]->CommodityKey == BoostCommodityMapping::GetListedKey(type);
    if (!isMeant || !buysIt) return LexaroErrors::Boosts::BoostNotFound;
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

// Frames that touch each other could not be told apart.
static void PrepareSpy(WordSpyDataParcel& spy, const WordMoves& words) {
    static constexpr size_t Regular = 2;
    std::set<int> framed;
    spy.HighScoringWordMoves = spy.WordMoves = {};
    for (auto& word : words) {
        if (spy.WordMoves.size() == Regular) break;
        if (std::ranges::any_of(word->BoardIndexes, [&](int square) { return framed.contains(square); })) {
            continue;
        }
        (framed.empty() ? spy.HighScoringWordMoves : spy.WordMoves).push_back(word);
        framed.insert(word->BoardIndexes.begin(), word->BoardIndexes.end());
    }
}

// A blank that is kept brings so much more later.
static WordMoves WorthTheirBlanks(
    const ClassicLexaroDataParcel& classic, int userId, const WordMoves& words) {
    static constexpr float WorthOfBlank = 20;
    if (words.empty() || classic.TileBag->TilesLeft() == 0 ||
        !std::ranges::count(PlayerOf(classic, userId)->Rack, Tile::BLANK_LETTER)) {
        return words;
    }
    auto plain = FindWordsWithoutBlanks(classic, userId);
    return plain.empty() || words[0]->Score >= plain[0]->Score + WorthOfBlank ? words : plain;
}

// Each of them is worth its price, and the slices are as wide as they are likely. A further spin has only those that are better
// than the last.
static void PrepareWheel(QuickWordV2DataParcel& wheel, WordMoves words, IRandom& random) {
    static constexpr std::array Weights{3, 4, 4, 3, 3, 2};  // from the best score down
    static constexpr float Good = 0.7f;  // of the best
    auto same = std::ranges::unique(words, {}, [](auto& word) { return word->Score; });
    words.erase(same.begin(), same.end());
    std::erase_if(words,
        [best = words.empty() ? 0 : words[0]->Score](auto& word) { return word->Score < Good * best; });
    WordMoves slices;
    const size_t step = (words.size() + Weights.size() - 1) / Weights.size();
    for (size_t i = 0; i < words.size(); i += step) slices.push_back(words[i]);

    wheel.SortedWordMoves.clear();
    wheel.Wheels.clear();
    while (!slices.empty()) {
        auto& shares = wheel.Wheels.emplace_back(Make<Wheel>())->Data;
        std::vector<size_t> lots;
        for (size_t i = 0; i < slices.size(); ++i) {
            shares.Add(slices[i]->Score, float(Weights[i]));
            lots.insert(lots.end(), size_t(Weights[i]), i);
        }
        size_t drawn = lots[size_t(random.Next(int(lots.size())))];
        wheel.SortedWordMoves.push_back(slices[drawn]);
        slices.resize(drawn);
    }
}

// Which tiles to give back: those without which the others are worth most. An awkward rack is also talked about.
static void PrepareSwap(
    SwapTilesV2DataParcel& swap, const ClassicLexaroDataParcel& classic, int userId, const WordMoves& words) {
    static constexpr int PoorScore = 12, ManyVowels = 5, ManyConsonants = 6;
    const auto rack = BotMoveHelper::CreateRack(classic.Locale, PlayerOf(classic, userId)->Rack);
    auto advice = Make<SwapTilesV2UserContext>();
    if (auto before = swap.UserContexts.Get(userId)) advice->PreviousTiles = before->RecommendedTiles;
    swap.UserContexts.Set(userId, advice);
    const int inBag = classic.TileBag->TilesLeft();
    if (inBag < BoardLayout::RACK_TILE_MAX) return;

    int vowels = 0, consonants = 0;
    for (auto& tile : rack) {
        if (tile && !tile->IsBlank) {
            ++(CharacterMappings::IsVowel(classic.Locale, tile->Content.Letter) ? vowels : consonants);
        }
    }
    advice->RecommendedTiles = BotMoveHelper::ToTransferTiles(TilesToExchange(classic.Locale, rack, inBag));

    const bool isPoor = words.empty() || words[0]->Score < PoorScore;
    advice->ContextType = vowels >= ManyVowels ? "VOWELS"
        : consonants >= ManyConsonants         ? "CONSONANTS"
        : isPoor                               ? "SCORE"
                                               : "";
    advice->Message = Concat("SWAP_ADVICE", advice->ContextType.Empty() ? "" : "_", advice->ContextType);
    if (!isPoor) return;
    advice->ProactiveHintConfig = Make<SwapTilesProactiveHintConfig>();
    advice->ProactiveHintConfig->TriggersPerTurn = 1;
    advice->ProactiveHintConfig->IntervalTime = 25;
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
    PrepareWheel(*wheel, WorthTheirBlanks(*classic, game.CurrentPlayerId, words), random);
    if (auto swap = GetParcel<SwapTilesV2DataParcel>(game.Data); swap && !game.IsGameOver()) {
        PrepareSwap(*swap, *classic, game.CurrentPlayerId, words);
    }
    wheel->UsesCounter = CountUsesOnRack(*classic, BoostType::QuickWordV2Boost);
}

}

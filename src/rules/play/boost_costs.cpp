/*
 * Translates between boost types and commodity keys, and works out, checks and charges what a
 * boost costs. PreparePayment comes first: it looks up the price, checks that the player can pay,
 * and returns the lines that are left to debit. Pay then takes that price and debits it, with a
 * ledger entry that MakeLedgerEntry builds from the parcels of the game. For both methods an empty
 * BoostListing means a free use from the player's own stock, which the first checks and the second
 * reduces. CheckUsesLeft is a separate test of the limits per turn and per game.
 */
#include "rules/play/boost_costs.h"

#include "base/json.h"
#include "platform/foundation/api/ledger.h"
#include "platform/foundation/common_service_factory.h"
#include "platform/foundation/log.h"
#include "rules/board/api/common_exception.h"
#include "rules/board/api/constants/commodity_keys.h"
#include "rules/board/api/constants/instrumentation_constants.h"
#include "rules/board/api/lexaro_errors.h"
#include "rules/play/api/records/classic_parcels.h"
#include "rules/play/api/records/ladder_parcels.h"
#include "rules/play/api/records/limit_parcels.h"
#include "rules/play/api/records/showdown_parcels.h"
#include "rules/play/api/store_front_contexts.h"

namespace Lexaro {

// ---- Names of boosts ----

namespace {

enum MappingDirection { Both, ToKey, ToType };  // the direction in which an entry is used

struct BoostMapping {
    const char* key;
    BoostType type;
    // Most entries work both ways, so only the exceptions name a direction.
    MappingDirection direction = Both;
};

using enum BoostType;
// Both lookups go from top to bottom and take the first entry that fits, so a key or type should
// appear once for each direction.
constexpr BoostMapping BoostMappings[] = {
    {"Exchange.Tile.Boost", SwapTileBoost},
    {"Boost.SwapAll", SwapAllTilesBoost},
    {"Boost.Radar", WordRadarBoost},
    {"Boost.WordHint", WordHintBoost},
    {"Boost.QuickWord", QuickWordBoost},
    {"Boost.Scholar", ScholarBoost},
    {"Boost.VadiRiveer", VadiRiveerBoost},
    {"Boost.BlankTile", BlankTileBoost},
    {"Boost.WordSpy", WordSpyBoost},
    {"RaradidBoost.Respin", RaradidRespin},
    {"RaradidBoost.Upgrade", RaradidUpgrade},
    {"RaradidBoost.Hint", RaradidHint},
    {"VadiRive.Vortex", VadiRiveVortex},
    {"VadiRive.Upgrade", VadiRiveUpgrade},
    {"VadiRive.Hint", VadiRiveHint},
    {"DailyPuzzle.Hint", DailyPuzzleHint},
    {"Gauntlet.SwapBoard", SwapBoard, ToKey},
    {"Showdown.Gilder", ShowdownGilder, ToType},
    {"Showdown.QuickWord", ShowdownQuickWord, ToType},
    {"Showdown.Vortex", ShowdownVortex, ToType},
    {"Boost.EducationQuickWord", EducationQuickWordBoost},
    {"Boost.EducationWordSpy", EducationWordSpyBoost},
    {"Boost.EducationUndo", EducationUndoBoost},
};

}

// Skips the entries marked ToKey: "Showdown.Gilder" gives ShowdownGilder, but "Gauntlet.SwapBoard"
// throws although it is in the table.
BoostType BoostCommodityMapping::GetBoostTypeFromCommodityKey(const Text& key) {
    for (auto& boost : BoostMappings) {
        if (boost.direction != ToKey && key == boost.key) return boost.type;
    }
    throw InvalidArgument(Concat("Boost not supported by game logic: ", key));
}

// Skips the entries marked ToType, so the three showdown boosts throw here although their keys can
// be read.
Text BoostCommodityMapping::GetCommodityKeyFromBoostType(BoostType type) {
    for (auto& boost : BoostMappings) {
        if (boost.direction != ToType && type == boost.type) return boost.key;
    }
    throw InvalidArgument(Concat("Boost not supported by game logic: ", EnumName(type)));
}

// Covers two types that the table lacks. SwapTilesV2Boost shares the key of SwapTileBoost, so
// reading that key back gives SwapTileBoost. The key of QuickWordV2Boost can't be read back at
// all, since GetBoostTypeFromCommodityKey throws for it.
Text BoostCommodityMapping::GetListedKey(BoostType type) {
    if (type == QuickWordV2Boost) return "Boost.QuickWordV2";
    return GetCommodityKeyFromBoostType(type == SwapTilesV2Boost ? SwapTileBoost : type);
}

// ---- Prices ----

bool BoostCostLogic::HasBypassCost(const BoostUsageAction& use, GameModuleProcessFlags flags) const {
    // The flag is tested first, so a replay doesn't need the boosts parcel. FreeBoosts holds for
    // all players of the game, unlike the freebies that PreparePayment checks for one player.
    return HasFlag(flags, GameModuleProcessFlags::Replay) ||
        std::ranges::count(GetParcelOrFail<BoostsDataParcel>(_parcels)->FreeBoosts, use.BoostType()) > 0;
}

// Takes nothing from the inventory, but it does count a watched advert, so calling it twice for
// one use counts the advert twice.
BoostCostLogic::Price BoostCostLogic::PreparePayment(const BoostUsageAction& use) {
    auto boosts = GetParcelOrFail<BoostsDataParcel>(_parcels);
    const int userId = use.UserId;
    const BoostType type = use.BoostType();
    if (use.BoostListing.Empty()) {
        // Only checks. The freebie is used up in Pay, so a use that fails in between doesn't cost
        // the player one.
        if (!boosts->HasFreebieLeft(userId, type)) {
            throw CommonException(LexaroErrors::Boosts::FreeBoostNotAvailable);
        }
        return {};
    }

    Text context = use.BoostStorefrontContext.Empty() ? StoreFrontContexts::ModernGameBoosts
                                                      : use.BoostStorefrontContext;
    Price price = Service<ICommonStorefrontService>()->GetListingDebits(context, use.BoostListing);
    // Has to come before the adverts are removed. A listing that costs only an advert is valid and
    // ends with an empty price, while a listing without any debits counts as not found.
    if (price.empty()) throw CommonException(LexaroErrors::Boosts::BoostNotFound);
    // The player has already watched the advert, so it counts even if the player can't pay the rest.
    const size_t advertCount =
        std::erase_if(price, [](auto& line) { return line->CommodityKey == CommodityKeys::VideoAd; });
    // However many advert lines the price has, one view is counted. A player beyond the limit is
    // only logged, and the use goes on.
    if (advertCount > 0) {
        if (!boosts->HasVideoAdLeft(userId, type)) {
            Log::Warn(Concat("The player ", userId,
                " had already reached the limit of Rewarded VideoAd usages for the booster ",
                EnumName(type)));
        }
        boosts->DecrementVideoAdUsagesLeft(userId, type);
    }
    Service<ICommonInventoryService> inventory;
    for (auto& line : price) {
        // Checked here for the whole price, so that Pay doesn't take the first commodity and then
        // find the second missing. A line with a quantity of 0 needs no stock.
        if (line->Quantity > 0 && inventory->CommodityCount(userId, line->CommodityKey) < line->Quantity) {
            throw CommonException(Concat("Not enough of ", line->CommodityKey, " in inventory"));
        }
    }
    return price;
}

// `price` has to be the one that PreparePayment returned for the same use, because the balance
// isn't checked again here.
void BoostCostLogic::Pay(
    const BoostUsageAction& use, const Price& price, const OrderedMap<Text, Value>& transactionData) {
    if (use.BoostListing.Empty()) {
        return GetParcelOrFail<BoostsDataParcel>(_parcels)->DecrementFreeBoostLeft(
            use.UserId, use.BoostType());
    }
    // Nothing is left to debit, for example after a price of just an advert, so no ledger entry is
    // made.
    if (price.empty()) return;
    // Made once, so that all the debits of one use carry the same entry.
    auto entry = MakeLedgerEntry(use, transactionData);
    Service<ICommonInventoryService> inventory;
    for (auto& line : price) inventory->DebitCommodity(use.UserId, line->CommodityKey, line->Quantity, entry);
}

// The entry refers to the event that the game belongs to. An ordinary game belongs to none, so there the
// entry refers to the number of times that the player has used this boost in the current turn.
LedgerEntry BoostCostLogic::MakeLedgerEntry(const BoostUsageAction& use, OrderedMap<Text, Value> data) const {
    using namespace InstrumentationConstants;
    const Text type = EnumName(use.BoostType());
    auto classic = GetParcel<ClassicLexaroDataParcel>(_parcels);
    auto header = GetParcelOrFail<GameHeaderDataParcel>(_parcels);
    // Stays null in a game without the classic parcel. The showdown branch below therefore asks
    // its own parcel for the id.
    const Text gameId = classic ? classic->GameId() : nullptr;
    OrderedMap<Text, Text> memo;

    LedgerEntry entry;
    entry.Type = LedgerRow{"", "consume", {}, &LexaroLedgerEntryTypes::BoostUsage};
    // Puts the name of the boost into the row, so that the entries of different boosts can be told
    // apart.
    entry.Type->InternalValue = type;
    // Writes to both the entry and `data`. An empty subtype leaves the key out instead of storing
    // an empty text.
    auto referTo = [&](Ref<ReferenceType> reference, Text id, Text subtype = {}) {
        entry.Reference = std::move(reference);
        entry.ReferenceId = std::move(id);
        if (!subtype.Empty()) data.Set(REFERENCE_SUBTYPE_KEY, subtype);
    };
    // The default, which the tournament and SitAndGo branches replace. The other branches keep it.
    data.Set(ITEM_CATEGORY_KEY, "PvP Boost");
    // The first parcel found decides, so the order of the branches matters: a game with both a
    // tournament and a blitz parcel is booked under the tournament.
    if (auto tournament = GetParcel<TournamentDataParcel>(_parcels)) {
        referTo(ReferenceType::Tournament, tournament->TournamentId);
        data.Set(ITEM_CATEGORY_KEY, "DT Boost");
    } else if (auto arena = GetParcel<SitNGoDataParcel>(_parcels)) {
        referTo(ReferenceType::SitAndGo, Concat(arena->TierId));
        data.Set(ITEM_CATEGORY_KEY, "SitAndGoBoost");
    } else if (auto gauntlet = GetParcel<GauntletDataParcel>(_parcels)) {
        // Only the two swapping boosts get a subtype. For other boosts it stays empty, and referTo
        // then sets none.
        const char* subtype = "";
        if (use.BoostType() == BoostType::SwapTileBoost) subtype = "SwapTilesBoostAction";
        if (use.BoostType() == BoostType::SwapBoard) subtype = "SwapBoardBoostAction";
        referTo(LexaroReferenceTypes::GauntletReference, gauntlet->TreeClimbKey, subtype);
    } else if (auto adventure = GetParcel<AdventureDataParcel>(_parcels)) {
        referTo(LexaroReferenceTypes::AdventuresReference, adventure->TreeClimbKey,
            LexaroReferenceTypes::AdventuresReference.InternalValue);
        data.Set(TRANSACTION_SUBTYPE_2, type);
        data.Set(REFERENCE_SUBTYPE_2_KEY, adventure->StageNumber);
        data.Set(REFERENCE_SUBTYPE_3_KEY, adventure->Level);
        data.Set(REFERENCE_PLAY_ID_KEY, gameId);
    } else if (auto showdown = GetParcel<ShowdownDataParcel>(_parcels)) {
        referTo(LexaroReferenceTypes::Showdown, Concat(showdown->EventId), "showdown");
        // The index counts from 0 and the ledger from 1, so index 2 is written as 3.
        data.Set(REFERENCE_SUBTYPE_2_KEY, showdown->Round->RoundIndex + 1);
        data.Set(REFERENCE_PLAY_ID_KEY, showdown->GameId());
        memo.Set("tournament_id", showdown->RoomId);
    } else if (GetParcel<BlitzTimerDataParcel>(_parcels)) {
        // The blitz parcel holds only clocks, so the ids come from the metadata in the game's
        // header.
        const Text tournamentId = header->Metadata.Get("TournamentId");
        referTo(LexaroReferenceTypes::Blitz, tournamentId, "blitz");
        data.Set(REFERENCE_SUBTYPE_2_KEY, header->Metadata.Get("TournamentRound"));
        data.Set(REFERENCE_PLAY_ID_KEY, gameId);
        memo.Set("room", header->Metadata.Get("GameRoomId"));
        memo.Set("tournament", tournamentId);
    } else {
        auto usedThisTurn = GetParcelOrFail<BoostsDataParcel>(_parcels)->BoostsThisTurn.Get(use.UserId);
        // The 1 stands for the present use: after two uses in this turn the reference is "3". The
        // entry therefore has to be made before this use is added to BoostsThisTurn.
        referTo(LexaroReferenceTypes::ConsecutiveBoostUsage, Concat(usedThisTurn.Get(use.BoostType()) + 1));
    }
    // Added for every kind of game, but only if the header has a value.
    if (header->GameMode) memo.Set("gameMode", EnumName(*header->GameMode));
    if (header->GameType) memo.Set("gameType", EnumName(*header->GameType));
    // An empty memo is left unset and not written as an empty JSON object.
    if (!memo.Empty()) entry.Memo = ToJson(memo);
    // Has to come after the last Set and the last call of referTo, since both write to `data`. The
    // map was passed by value, so the caller's own map doesn't change.
    entry.TransactionData = std::move(data);
    return entry;
}

// Only tests and counts nothing, so the use has to be recorded elsewhere.
void CheckUsesLeft(const LexaroBoostsV2DataParcel& boosts, const BoostUsageAction& use) {
    static constexpr ErrorRow NoUsesLeft{-12007, 400, "There are no more uses of this booster"};
    // Tested first, so a player who has reached both limits gets the error for the turn and not
    // the one for the game.
    if (!boosts.HasThisTurnUsesLeft(use.UserId, use.BoostType())) {
        throw CommonException(LexaroErrors::Boosts::BoostNotAvailableThisTurn);
    }
    if (!boosts.HasUsesLeft(use.UserId, use.BoostType())) throw CommonException(NoUsesLeft);
}

}

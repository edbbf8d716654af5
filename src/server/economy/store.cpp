#include "server/economy/store.h"

#include "base/numbers.h"
#include "base/strings.h"
#include "metagame/api/records/economy_routes.h"
#include "metagame/api/records/inventory.h"
#include "metagame/api/records/purchases.h"
#include "metagame/api/records/settings.h"
#include "metagame/api/records/store_rules.h"
#include "platform/foundation/api/records/inventory.h"
#include "platform/foundation/clock.h"
#include "platform/foundation/common_service_factory.h"
#include "platform/foundation/errors.h"
#include "platform/foundation/game_day.h"
#include "rules/board/api/common_exception.h"
#include "rules/board/api/lexaro_errors.h"
#include "rules/triggers/api/rules_hold.h"
#include "server/core/call.h"
#include "server/core/storefront_mappings.h"
#include "server/economy/trade.h"

namespace Lexaro::Server {

using Listing = StoreListingSkuDto;

// ---- What is for sale ----

static Ref<InventoryAdjustmentDto> ReadQuantities(const OrderedMap<Text, int>& quantities) {
    auto lines = Make<InventoryAdjustmentDto>();
    for (auto& [key, quantity] : quantities) {
        auto& line = *lines->Adjustments.emplace_back(Make<LineItemAdjustmentDto>());
        line.CommodityKey = key;
        line.Quantity = quantity;
    }
    return lines;
}

// A listing with "EndsEvery" ends after so many days and starts again.
// This replaces "EndsEvery" by the next end.
static void SetNextEnd(OrderedMap<Text, Text>& details) {
    const int days = ParseNumber<int>(details.Get("EndsEvery")).value_or(0);
    details.Remove("EndsEvery");
    if (days < 1) return;
    const DateTime end = StartOfDay((DayNumber() / days + 1) * days);
    details.Set("Expires", "true");
    for (const char* key : {"EndTime", "ExpirationTime"}) {
        details.Set(key, Concat(int64_t(end.UnixSeconds())));
    }
}

static OrderedMap<Text, Text> ReadDetails(const Value& owner) {
    OrderedMap<Text, Text> details;
    if (owner["DisplayDetails"].None()) return details;
    for (auto& [key, value] : owner["DisplayDetails"].As<Value::Map>()) {
        details.Add(key, value.Is<Text>() ? value.As<Text>() : Text(ToJson(value)));
    }
    SetNextEnd(details);
    return details;
}

namespace {

// A listing in store.json.
struct Entry : Record {
    Text IapSku;
    OrderedMap<Text, int> Credit, Debit;
    std::optional<int> Limit;
    std::optional<TimeSpan> LimitReset;
    bool LimitResetFixed = false;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

const RecordType Entry::record = RecordType::Of<Entry>("StoreEntry",
    {RECORD_FIELDS(
        Entry, IapSku = 1, Credit = 2, Debit = 3, Limit = 4, LimitReset = 5, LimitResetFixed = 6)});

}

static Ref<Listing> ReadListing(const Text& name, const Value& members) {
    auto plain = members.As<Value::Map>();
    plain.Remove("DisplayDetails");
    const auto entry = FromJson<Entry>(Value(plain), true);
    auto listing = Make<Listing>();
    listing->Name = name;
    listing->IapSku = entry->IapSku;
    listing->Credit = ReadQuantities(entry->Credit);
    listing->Debit = ReadQuantities(entry->Debit);
    listing->PurchaseLimitPerCustomer = entry->Limit;
    listing->PurchaseLimitReset = entry->LimitReset;
    listing->PurchaseLimitResetFixed = entry->LimitResetFixed;
    listing->DisplayDetails = ReadDetails(members);
    return listing;
}

// Returns the members of a listing. An entry may be the name of another storefront, which has the listing.
static Value FindMembers(const Value& file, const Text& name, const Value& entry) {
    if (!entry.Is<Text>()) return entry;
    const Value& members = file[entry.As<Text>()][name];
    if (!members.Is<Value::Map>()) {
        throw FormatError(Concat(entry.As<Text>(), " doesn't define this listing"));
    }
    return members;
}

static Ref<StoreDto> ReadStore(const Value& file) {
    auto store = Make<StoreDto>();
    store->Version = Concat(HexLower(Md5(ToJson(file))), '-', StartOfDay(DayNumber()).Ticks());
    for (auto& [context, entries] : file.As<Value::Map>()) {
        if (!entries.Is<Value::Map>()) {
            throw FormatError(Concat(context, ": a storefront needs listings in {}"));
        }
        auto storefront = Make<StoreFrontDto>();
        storefront->Name = context;
        storefront->DisplayDetails = ReadDetails(entries);
        for (auto& [name, entry] : entries.As<Value::Map>()) {
            if (name == "DisplayDetails") continue;
            auto& listed = *storefront->Listings.emplace_back(Make<StoreFrontStoreListingDto>());
            listed.Name = name;
            try {
                listed.StoreListing = ReadListing(name, FindMembers(file, name, entry));
            } catch (const Exception& failure) {
                throw FormatError(Concat(context, ".", name, ": ", failure.Message()));
            }
        }
        store->StoreFronts.Add(context, Make<StoreFrontMappingDto>());
        store->StoreFronts.At(context)->StoreFront = storefront;
    }
    return store;
}

static const Content<Value> storeFile{"store.json", [](Value& file) { ReadStore(file); }};

// The store is kept for a day, or until the file is edited. Callers must not change it.
Ref<StoreDto> Listings::Store() {
    static Ref<StoreDto> store;
    static const Value* file = nullptr;
    static DateTime dayStart;
    const DateTime today = StartOfDay(DayNumber());
    if (const Value* now = &*storeFile; file != now || dayStart != today) {
        store = ReadStore(*now);
        file = now;
        dayStart = today;
    }
    return store;
}

static Ref<Listing> FindListing(const std::function<bool(const Listing&)>& matches) {
    const auto store = Listings().Store();
    for (auto& [context, mapping] : store->StoreFronts) {
        for (auto& listed : mapping->StoreFront->Listings) {
            if (matches(*listed->StoreListing)) return listed->StoreListing;
        }
    }
    return nullptr;
}

static Ref<Listing> ListingNamed(const Text& name) {
    return FindListing([&](auto& listing) { return listing.Name == name; });
}

// ---- Limits ----

// Takes the place of a listing's name in purchase_limits. It counts all listings that a real
// store would sell for money.
static constexpr const char* AnyGift = "Gift";

// When the same day of the week begins again.
static DateTime NextGiftTime() {
    return NextLimitReset(Now(), TimeSpan::FromDays(7), /*isFixed=*/true, /*offerEnds=*/std::nullopt);
}

// When the limit of a purchase ends. That is when the listing itself ends at the latest, because the next
// week's pack is another one.
static DateTime LimitEndOf(const Listing& listing) {
    const auto seconds = ParseNumber<int64_t>(listing.DisplayDetails.Get("ExpirationTime", ""));
    const auto ends = seconds ? std::optional(DateTime::FromUnixSeconds(double(*seconds))) : std::nullopt;
    return NextLimitReset(Now(), *listing.PurchaseLimitReset, listing.PurchaseLimitResetFixed, ends);
}

// When the limit would end if the player bought the listing now. If the player's limit ends later than that,
// the clock was ahead when it began.
static std::optional<DateTime> LatestLimitEnd(const Text& name) {
    if (name == AnyGift) return NextGiftTime();
    const auto listing = ListingNamed(name);
    return listing && listing->PurchaseLimitReset ? std::optional(LimitEndOf(*listing)) : std::nullopt;
}

// Reads how often the player has bought the listings that have a limit. If the clock was ahead when a limit
// began, its end is corrected.
static OrderedMap<Text, Ref<PurchaseCountDto>> ReadPurchaseCounts(Call& call) {
    OrderedMap<Text, Ref<PurchaseCountDto>> counts;
    for (auto& row :
        call.database.Run(
            "SELECT listing, count, until FROM purchase_limits WHERE user = ? AND (until IS NULL OR until > ?)",
            {call.userId, Now().Ticks()})) {
        auto count = counts[row[0].As<Text>()] = Make<PurchaseCountDto>();
        count->Count = row[1].To<int>();
        if (row[2].None()) continue;
        count->ResetTime = DateTime(row[2].To<int64_t>(), DateTimeKind::Utc);
        const auto latest = LatestLimitEnd(row[0].As<Text>());
        if (!latest || count->ResetTime <= latest) continue;
        count->ResetTime = latest;
        call.database.Run("UPDATE purchase_limits SET until = ? WHERE user = ? AND listing = ?",
            {latest->Ticks(), call.userId, row[0]});
    }
    return counts;
}

static Ref<PurchaseCountDto> LastGift(Call& call) {
    return Settings::OneGiftAWeek() ? ReadPurchaseCounts(call).Get(AnyGift) : nullptr;
}

// The purchases as the client is told of them. After a gift, all other gifts count as used
// up until the week is over.
static OrderedMap<Text, Ref<PurchaseCountDto>> PurchaseCounts(Call& call) {
    auto counts = ReadPurchaseCounts(call);
    counts.Remove(AnyGift);
    const auto gift = LastGift(call);
    if (!gift) return counts;
    const auto store = Listings().Store();
    for (auto& [context, mapping] : store->StoreFronts) {
        for (auto& listed : mapping->StoreFront->Listings) {
            auto& listing = *listed->StoreListing;
            const int limit = listing.PurchaseLimitPerCustomer.value_or(0);
            const auto own = counts.Get(listing.Name);
            const bool isLonger =
                own && own->Count >= limit && (!own->ResetTime || *own->ResetTime > *gift->ResetTime);
            if (!CostsMoney(listing) || limit < 1 || isLonger) continue;
            auto used = counts[listing.Name] = Make<PurchaseCountDto>();
            used->Count = limit;
            used->ResetTime = gift->ResetTime;
        }
    }
    return counts;
}

// Returns false if this purchase is beyond the limit.
static bool CountPurchase(Call& call, const Listing& listing) {
    if (CostsMoney(listing)) {
        call.database.Run("REPLACE INTO purchase_limits VALUES (?, ?, 1, ?)",
            {call.userId, AnyGift, NextGiftTime().Ticks()});
    }
    if (listing.PurchaseLimitPerCustomer.value_or(0) < 1) return true;
    auto count = ReadPurchaseCounts(call).Get(listing.Name, Make<PurchaseCountDto>());
    ++count->Count;
    if (count->Count == 1 && listing.PurchaseLimitReset) count->ResetTime = LimitEndOf(listing);
    call.database.Run("REPLACE INTO purchase_limits VALUES (?, ?, ?, ?)",
        {call.userId, listing.Name, count->Count,
            count->ResetTime ? Value(count->ResetTime->Ticks()) : Value()});
    return count->Count <= *listing.PurchaseLimitPerCustomer;
}

bool CountVideoPurchase(Call& call, const Text& storefront, const Text& listing) {
    if (listing.Empty() || Listings().GetListingCredits(storefront, listing).empty()) return false;
    if (!CountPurchase(call, *ListingNamed(listing))) {
        throw CommonException(Errors::Store::PurchaseLimitExceeded);
    }
    return true;
}

std::vector<Ref<LineItemAdjustmentDto>> ClaimFreeListing(Call& call, const Text& listingName) {
    const auto listing = ListingNamed(listingName);
    if (!listing) return {};
    const bool isFirst = !call.database
                              .Run("INSERT OR IGNORE INTO purchase_limits VALUES (?, ?, 1, NULL) RETURNING 1",
                                  {call.userId, listingName})
                              .empty();
    return isFirst ? listing->Credit->Adjustments : std::vector<Ref<LineItemAdjustmentDto>>();
}

// The groups that the player belongs to. Those in the group "Veterans" see the storefront
// "SpecialOfferStore@Veterans" instead of "SpecialOfferStore".
static std::vector<Text> MappingsOf(int userId) {
    std::vector<Text> mappings;
    for (auto& entry : storefrontMappings->EligibilityManifest) {
        if (RulesHold(entry->Rules, userId)) mappings.push_back(entry->Mapping);
    }
    return mappings;
}

static bool IsOffered(const Text& listing, int userId) {
    const auto store = Listings().Store();
    const auto mappings = MappingsOf(userId);
    return std::ranges::any_of(store->StoreFronts, [&](auto& entry) {
        const std::string_view context = entry.first.View();
        const size_t at = context.find('@');
        const bool isForPlayer =
            at == context.npos || std::ranges::count(mappings, Text(context.substr(at + 1)));
        return isForPlayer &&
            std::ranges::count(
                entry.second->StoreFront->Listings, listing, [](auto& listed) { return listed->Name; });
    });
}

// The storefronts as this player sees them. The client asks for groups by name, but only gets those that the
// player belongs to.
static Ref<StoreDto> StoreFor(Call& call) {
    const auto all = Listings().Store();
    auto store = Make<StoreDto>();
    store->Version = all->Version;
    const Text overrides = call.query.Get("StoreFrontMappingOverrides");
    const auto requestedMappings = Split(overrides.View(), ",");
    auto mappings = MappingsOf(call.userId);
    std::erase_if(mappings, [&](auto& mapping) { return !std::ranges::count(requestedMappings, mapping); });
    for (auto& mapping : mappings) store->Version = Concat(store->Version, '-', mapping);
    for (auto& [context, mapping] : all->StoreFronts) {
        if (context.View().find('@') != std::string::npos) continue;
        store->StoreFronts.Add(context, mapping);
        for (auto& name : mappings) {
            if (auto other = all->StoreFronts.Get(Concat(context, '@', name))) {
                store->StoreFronts.Set(context, other);
            }
        }
    }
    return store;
}

static Ref<Response> GetStore(Call& call) {
    auto answer = Make<StoreResponseDto>();
    if (auto store = StoreFor(call); store->Version != call.query.Get("version")) answer->Store = store;
    answer->PurchaseCounts = Make<PurchaseCountsDto>();
    answer->PurchaseCounts->LimitedPurchaseCountsWithResetTime = PurchaseCounts(call);
    return Response::Success<StoreResponseDto>(answer);
}

// ---- Purchases ----
// Each purchase is stored with a proof of it. If a client sends the same proof again, it only learns what the
// player got.

namespace {

struct Purchase {
    int userId = 0;
    Ref<PurchaseResponse> granted;  // null if it was cancelled before the server got it
    bool isSeen = false;
};

}

// The proof of a purchase that costs no money.
static Text ProofOf(const Call& call, const Text& id) {
    return Concat(call.userId, '/', id);
}

static std::optional<Purchase> FindPurchase(Call& call, const Text& proof) {
    auto rows = call.database.Run("SELECT user, granted, seen FROM purchases WHERE proof = ?", {proof});
    if (rows.empty()) return std::nullopt;
    if (rows[0][1].None()) return Purchase{rows[0][0].To<int>(), nullptr, false};
    Purchase purchase{
        rows[0][0].To<int>(), Unpack<PurchaseResponse>(rows[0][1].As<Bytes>()), rows[0][2].To<int>() != 0};
    purchase.granted->TransactionResponse->Inventory = Inventory(call.database).RefillAndList(call.userId);
    return purchase;
}

static Purchase GrantPurchase(
    Call& call, const Text& proof, const Text& clientTransactionId, const Ref<Listing>& listing) {
    PurchaseResponse granted;
    granted.PurchasedStoreListing = listing;
    Trade trade(call);
    for (auto& line : listing->Credit->Adjustments) trade.Give(line->CommodityKey, line->Quantity);
    granted.TransactionResponse = trade.Receipt();
    call.database.Run("INSERT INTO purchases (proof, user, id, granted) VALUES (?, ?, ?, ?)",
        {proof, call.userId, clientTransactionId, Pack(granted)});
    return *FindPurchase(call, proof);
}

Ref<Response> BuyWithCurrency(
    Call& call, const Text& listingName, const Text& purchaseId, const Text& price) {
    const Text proof = ProofOf(call, purchaseId);
    if (auto known = FindPurchase(call, proof)) {
        return known->granted ? Response::Success<PurchaseResponse>(known->granted)
                              : Response::Failure(Errors::Store::DuplicatePurchaseTransaction);
    }

    auto listing = ListingNamed(listingName);
    if (!listing || !IsOffered(listingName, call.userId)) {
        return Response::Failure(Errors::Store::StoreListingNotFound);
    }
    if (CostsMoney(*listing)) {
        return Response::Failure(Errors::Economy::ExternalTransactionRequiredForThisPurchase);
    }
    auto& debits = listing->Debit->Adjustments;
    if (!price.Empty() && price != Concat(debits.empty() ? 0 : debits[0]->Quantity)) {
        return Response::Failure(Errors::Store::StoreListingNotFound);
    }
    if (!CountPurchase(call, *listing)) return Response::Failure(Errors::Store::PurchaseLimitExceeded);
    for (auto& line : debits) Trade(call).Take(line->CommodityKey, line->Quantity);
    return Response::Success<PurchaseResponse>(GrantPurchase(call, proof, purchaseId, listing).granted);
}

// The player already has the goods, and the client may have closed the transaction before the server knew of
// it. CloseTransaction took that for a cancellation, which is removed here.
Ref<Response> BuyWithoutServer(Call& call, const Text& listingName, const Text& purchaseId) {
    call.database.Run(
        "DELETE FROM purchases WHERE proof = ? AND granted ISNULL", {ProofOf(call, purchaseId)});
    return BuyWithCurrency(call, listingName, purchaseId);
}

static Ref<Response> BuyListing(Call& call) {
    const auto request = call.Body<HarbixPurchaseRequest>();
    return BuyWithCurrency(
        call, request->StoreListingName, call.pathArguments[0], request->TransactionData.Get("price"));
}

static Ref<PurchaseStateDto> MakePurchaseState(
    Call& call, const Text& id, TransactionState transaction, PurchaseState purchase = {}) {
    auto state = Make<PurchaseStateDto>();
    state->UserId = call.userId;
    state->ClientTransactionId = id;
    state->TransactionState = transaction;
    state->PurchaseState = purchase;
    return state;
}

// The receipt says which product was paid for. The listing's name only chooses among the
// listings of that product.
static Ref<Response> BuyWithMoney(Call& call) {
    const auto request = call.Body<HarbixPurchaseRequest>();
    const auto product = DevelopmentReceipt::ProductId(request->StoreReceiptData);
    const Text proof = "receipt/" + request->TransactionId;
    auto answer = Make<HarbixPurchaseResponse>();
    auto purchase = FindPurchase(call, proof);
    const bool isGenuine =
        SameSecret(request->StoreReceiptData, DevelopmentReceipt::Payload(product, request->TransactionId));
    // Only one gift a week is given. Refusing another one is fair, because nobody has paid for it.
    const bool isOneTooMany = !purchase && LastGift(call);
    if (!isGenuine || isOneTooMany || (purchase && purchase->userId != call.userId)) {
        answer->PurchaseState = MakePurchaseState(
            call, request->ClientTransactionId, TransactionState::UNRECOVERABLE, PurchaseState::FAILED_ERROR);
        return Response::Success<HarbixPurchaseResponse>(answer);
    }
    if (!purchase) {
        auto listing = ListingNamed(request->StoreListingName);
        if (!listing || listing->IapSku != product) {
            listing = FindListing([&](auto& other) { return other.IapSku == product; });
        }
        if (!listing) return Response::Failure(Errors::Store::StoreListingNotFound);
        // A player who has paid gets the listing even beyond its limit.
        CountPurchase(call, *listing);
        purchase = GrantPurchase(call, proof, request->ClientTransactionId, listing);
    }
    answer->PurchaseResponse = purchase->granted;
    answer->PurchaseState = MakePurchaseState(
        call, request->ClientTransactionId, TransactionState::RESOLVED, PurchaseState::CHARGED);
    answer->PurchaseState->StorePurchaseTransactionId = request->TransactionId;
    answer->PurchaseState->RedemptionState =
        purchase->isSeen ? RedemptionState::ACKNOWLEDGED : RedemptionState::REDEEMED;
    return Response::Success<HarbixPurchaseResponse>(answer);
}

static Ref<Response> OpenTransaction(Call& call) {
    const Text id = call.Body<PurchaseInitRequest>()->ClientTransactionId;
    if (id.Empty()) return Response::Failure(LexaroErrors::Store::InvalidClientTransactionId);
    return Response::Success<PurchaseStateDto>(MakePurchaseState(call, id, TransactionState::INITIALIZED));
}

// The client sends only the id. The player has either seen this purchase, or cancelled it before the server
// got it. The answer says which of the two it is.
static Ref<Response> CloseTransaction(Call& call) {
    const Text id = call.Body<PurchaseStateUpdateRequest>()->ClientTransactionId;
    const bool isDelivered =
        !call.database
             .Run("UPDATE purchases SET seen = 1 WHERE user = ? AND id = ? AND granted NOTNULL RETURNING id",
                 {call.userId, id})
             .empty();
    if (!isDelivered) {
        call.database.Run("INSERT OR IGNORE INTO purchases (proof, user, id) VALUES (?, ?, ?)",
            {ProofOf(call, id), call.userId, id});
    }
    return Response::Success<PurchaseStateDto>(MakePurchaseState(call, id, TransactionState::RESOLVED,
        isDelivered ? PurchaseState::CHARGED : PurchaseState::CANCELED));
}

Routes StoreRoutes() {
    return {
        {Api::GetStore, GetStore},
        {Api::OpenTransaction, OpenTransaction},
        {Api::CloseTransaction, CloseTransaction},
        {Api::BuyWithMoney, BuyWithMoney},
        {Api::BuyWithCurrency, BuyListing},
    };
}

}

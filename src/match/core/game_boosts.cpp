/*
 * Keeps a list of booster models in step with the boosts record of the open match. Update adds
 * missing models and hands each one a fresh BoostSituation, while FetchListings asks the store for
 * products and ApplyListings picks one for each booster before updating again. Parcel guards this
 * work: it is null without a board or a game, and then nothing is updated or fetched. EnterMatch
 * has to come first, because it sets the board.
 */
#include "match/core/game_boosts.h"

#include "education/api/onboarding_service.h"
#include "match/board/api/board_events.h"
#include "match/core/api/game_modes.h"
#include "match/core/board_model.h"
#include "match/core/game_data.h"
#include "match/core/turn_data.h"
#include "metagame/api/profile_service.h"
#include "platform/network/api/network_health_service.h"
#include "sdk/ads/api/ads_service.h"

namespace Lexaro {

using enum BoostType;

static bool IsOneOf(BoostType type, std::initializer_list<BoostType> types) {
    return std::ranges::find(types, type) != types.end();
}

GameBoosts::GameBoosts() {
    _connections += DomainEvents::RegisterDomainEventHandler<NetworkHealthEvent>(
        [this](const NetworkHealthEvent& health) {
            if (health.IsReachable()) return;
            // The exchange lets only the first loss of connection in a match fetch again.
            // ApplyListings then sees the cleared flag and replaces adverts with currency. The
            // flag stays false until the next EnterMatch, even if the network returns.
            const bool wasReachable = std::exchange(_wasInternetReachable, false);
            if (wasReachable) FetchListings();
        });
    // The server may not have accepted the last uses. In that case, the player gets back what they have cost.
    _connections += DomainEvents::RegisterDomainEventHandler<LexaroBoardResetEvent>([this](auto&) {
        if (Models.Any()) Service<ILexaroProfileService>()->RefreshInventory();
    });
    _connections += DomainEvents::RegisterDomainEventHandler<LocalInventoryEvent>([this](auto& change) {
        // A change of credits can alter what the player can afford, which Update works out anew.
        if (!change.Credits.empty()) Update();
    });
}

void GameBoosts::EnterMatch(BoardModel& board) {
    // Clears the models of the previous match, since Update only adds models and would otherwise
    // keep the old ones.
    ExitMatch();
    _board = &board;
    _wasInternetReachable = true;
}

// The custom storefront is kept for later matches. _isFetching is kept too, because a request may
// still be on its way and its answer resets the flag.
void GameBoosts::ExitMatch() {
    _board = nullptr;
    ShouldBlockGameInputs = false;
    Models.Clear();
    PossibleWords.Set(-1);
}

Ref<BoostsDataParcel> GameBoosts::Parcel() const {
    // The check of _board makes this null after ExitMatch, even if the game service still holds a
    // game.
    return _board && _game->Game() ? _game->Game()->BoostDataParcel : nullptr;
}

void GameBoosts::Refresh() {
    // Has to run before the check for prices, because it may add models that have no purchase item
    // yet.
    Update();
    const bool lacksPrices = std::ranges::any_of(Models.Objects(),
        [](auto& boost) { return !boost.template As<LexaroBoostModel>()->PurchaseItemModel; });
    if (lacksPrices) FetchListings();
}

void GameBoosts::SetPossibleWordCount(int count) {
    // Must be set before Refresh, which passes the count on to each booster through SituationOf.
    PossibleWords.Set(count);
    Refresh();
}

void GameBoosts::SetEnabled(bool enabled) {
    for (auto boost : Models) boost->SetDisabled(!enabled);
}

void GameBoosts::SetUIButtonsDisabled(bool disabled) {
    for (auto boost : Models) {
        if (!boost->IsAboutLastTurn()) boost->SetDisabled(disabled);
    }
}

Ref<LexaroBoostModel> GameBoosts::GetBoostByType(BoostType type) const {
    for (auto boost : Models) {
        if (boost->BoostType == type) return boost;
    }
    return nullptr;
}

bool GameBoosts::IsAnyBoosterInUse() const {
    for (auto boost : Models) {
        if (boost->BoostState == BoostStates::IN_USE) return true;
    }
    return false;
}

bool GameBoosts::HasUsedBoost(BoostType type) const {
    auto parcel = Parcel();
    return parcel && parcel->BoostsThisTurn.Get(_game->Game()->SelfUserId).Contains(type);
}

// ---- Prices ----

void GameBoosts::UseCustomBoosts(const Text& storefront) {
    _customStoreFront = storefront;
    FetchListings();
}

void GameBoosts::TryRefreshBoosts(const LexaroBoostModel& paidByAdvert) {
    if (paidByAdvert.FirstTimeUsedInThisTurn) FetchListings();
}

Text GameBoosts::Storefront() const {
    auto parcel = Parcel();
    // A custom storefront wins over the one in the record. The result is empty outside a match,
    // which stops FetchListings.
    return parcel ? _customStoreFront.OrIfEmpty(parcel->BoostStorefrontContext) : Text();
}

void GameBoosts::FetchListings() {
    auto parcel = Parcel();
    if (!parcel || !Models.Any()) return;
    Text storefront = Storefront();
    if (storefront.Empty()) return;
    // Only one request runs at a time. A call made meanwhile can be dropped, because the answer
    // compares storefronts and fetches again if they differ.
    const bool wasFetching = std::exchange(_isFetching, true);
    if (wasFetching) return;
    _store->GetProducts(
        storefront, [self = Weak(this), storefront](const ILexaroPurchaseService::Products& products) {
            // The answer may arrive after this object is gone, hence the weak reference.
            if (!self) return;
            // Must be reset before the call of FetchListings below, which would otherwise take
            // this request for one still running and return.
            self->_isFetching = false;
            if (storefront == self->Storefront()) {
                self->ApplyListings(products);
            } else {
                self->FetchListings();  // the storefront or the match has changed since
            }
        });
}

// The player pays with adverts as long as there are any, and then with currency.
void GameBoosts::ApplyListings(const ILexaroPurchaseService::Products& products) {
    auto parcel = Parcel();
    if (!parcel) return;
    auto placement = GameModeExtensions::BoosterPlacementId(_game->Game()->GameMode());
    bool areAdsUsable =
        _wasInternetReachable && Service<IAdsService>()->IsRewardedVideoEligible(Text(placement));
    for (auto boost : Models) {
        Ref<PurchaseItemModel> advert, currency;
        for (auto& product : products) {
            const bool isForBoost = product->ListingId == boost->CommodityKey ||
                product->FirstCreditCommodityKey() == boost->CommodityKey;
            if (!isForBoost) continue;
            if (product->IsVideoAd()) {
                advert = product;
            } else {
                currency = product;
            }
            // Ends the search once both kinds are found. Until then, a later product of the same
            // kind replaces an earlier one.
            if (advert && currency) break;
        }
        bool isPaidByAdvert =
            advert && areAdsUsable && parcel->HasVideoAdLeft(_game->Game()->SelfUserId, boost->BoostType);
        // Without a usable advert or a currency product this sets null, and the next Refresh asks
        // for listings again.
        boost->SetPurchaseItemModel(isPaidByAdvert ? advert : currency);
    }
    // Whether the player can afford a booster depends on the item just set, so the states are
    // worked out again.
    Update();
}

// ---- States ----

void GameBoosts::Update() {
    auto parcel = Parcel();
    if (!parcel) return;
    // A type in both lists gets one model, and the available boosters come before those that are
    // only free. Models are not removed here if a type leaves the lists.
    for (auto& types : {parcel->BoostsAvailablePerUser.Get(_game->Game()->SelfUserId), parcel->FreeBoosts}) {
        for (BoostType type : types) {
            if (!GetBoostByType(type)) {
                Models.Add(Make<LexaroBoostModel>(_game->Game()->LexaroRulesType, type));
            }
        }
    }
    for (auto boost : Models) boost->Hydrate(SituationOf(*boost));
}

// Needs a parcel and a board, which Update has checked through Parcel.
BoostSituation GameBoosts::SituationOf(const LexaroBoostModel& boost) const {
    auto parcel = Parcel();
    const int self = _game->Game()->SelfUserId;
    const BoostType type = boost.BoostType;
    int blanks = 0;
    for (auto tile : _board->Tiles.Tiles) blanks += tile->IsPlayable && tile->IsBlank;

    BoostSituation situation;
    situation.Toggleable = IsToggleable(type);
    situation.MaxUsesPerTurn = parcel->MaxUsesPerTurnPerUser.Get(self).Get(type);
    situation.BoostsThisTurn = parcel->BoostsThisTurn.Get(self).Get(type);
    // A type listed in FreeBoosts counts as one freebie however often it was used. Otherwise the
    // player's own remaining number applies.
    situation.FreebiesLeft =
        std::ranges::count(parcel->FreeBoosts, type) ? 1 : parcel->FreebiesLeft.Get(self).Get(type);
    situation.CanSwap = _game->Game()->CanTileSwap();
    situation.IsBagEmpty = _game->Game()->TilesLeft() == 0;
    // Stays false while a freebie is left or no purchase item is known, so a missing price doesn't
    // count as too expensive.
    situation.CantAfford = situation.FreebiesLeft == 0 && boost.PurchaseItemModel &&
        !_store->CanAfford(*boost.PurchaseItemModel);
    situation.PossibleMoves = PossibleWords.Value();
    situation.QuickWordOnBoard = situation.Toggleable && boost.LaysWord() && IsWordOnBoard(type);
    situation.IsPrepared = _board->Boosts.IsPrepared(type);
    situation.HasMaxBlanks = blanks >= parcel->MaxRackBlankTiles;
    // The onboarding service may not exist, which counts as not onboarding.
    auto onboarding = CommonServiceFactory::GetServiceIfExists<ILexaroOnboardingService>();
    situation.IsOnboardingFtue = onboarding && onboarding->IsPlayingOnboardingTurns();
    return situation;
}

// Whether the booster can show again what it has found. That is worthless once the rack has changed.
bool GameBoosts::IsToggleable(BoostType type) const {
    bool showsFindings = IsOneOf(type,
        {WordRadarBoost, WordHintBoost, QuickWordBoost, ScholarBoost, VadiRiveerBoost, WordSpyBoost,
            QuickWordV2Boost, EducationQuickWordBoost, EducationWordSpyBoost});
    // Before its first use in a turn such a booster is toggleable. After that, it stays so only
    // while the board's Boosts still find that use.
    return showsFindings && (!HasUsedBoost(type) || _board->Boosts.FindUse(type));
}

bool GameBoosts::IsWordOnBoard(BoostType type) const {
    auto turn = type == VadiRiveerBoost ? _board->Boosts.LastSelectedWord() : _board->Boosts.FindUse(type);
    auto laidTiles = _board->Tiles.GetBoardPlayableTiles();
    // Also protects the access to the first word below.
    if (!turn || turn->Words.empty() || laidTiles.empty()) return false;
    auto& word = *turn->Words[0];
    // Equal sizes and every laid tile found in the word mean that exactly this word is laid. With
    // four of five tiles on the board, the sizes differ and the result is false.
    return word.Tiles.size() == laidTiles.size() &&
        std::ranges::all_of(laidTiles, [&](auto& tile) { return word.ContainsTile(tile->Index); });
}

}

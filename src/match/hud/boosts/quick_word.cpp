/*
 * Runs a booster that spins a wheel, lays a prepared word and may offer another spin at a rising
 * price. A use selects its word, pays, lays the word and ends in FinishUse, which unblocks the
 * input and calls the caller's callback. If a wheel is shown, the payment waits for OnWheelOpened,
 * and OnSpinCompleted follows the spin. The number of recorded uses links the steps: it is the
 * index of the next word and, less one, of the next price, so it matters whether it is read before
 * or after the payment.
 */
#include "match/hud/boosts/quick_word.h"

#include "framework/shell/api/navigation_model.h"
#include "match/hud/api/score_events.h"
#include "match/core/board_model.h"
#include "match/core/game_boosts.h"
#include "match/core/game_data.h"
#include "match/core/turn_data.h"
#include "metagame/api/local_inventory_event.h"
#include "platform/network/api/network_health_service.h"
#include "rules/modes/api/records/mode_configuration.h"
#include "rules/modes/lexaro_boost_modules.h"
#include "rules/words/bots/bot_move_helper.h"
#include "rules/words/bots/laid_tiles.h"

namespace Lexaro {

using enum QuickWordV2State;

// ---- Prices ----

IncreasingPriceBoosterController::IncreasingPriceBoosterController(Ref<BoosterPurchaseConfig> config)
    : _config(std::move(config)) {}

void IncreasingPriceBoosterController::RefreshBoostPrice() {
    // Prices are fetched once. If that failed, the list is still empty and the next use asks
    // again.
    if (!_tiers.empty()) return;
    Service<ILexaroPurchaseService>()->GetProducts(
        _config->StoreFrontId, [self = Weak(this)](const auto& products) {
            if (self) self->BuildTiers(products);
        });
}

// Builds one tier for each configured pair of listings, in their order. A pair without a product
// is left out, so the later tiers move up by one.
void IncreasingPriceBoosterController::BuildTiers(const ILexaroPurchaseService::Products& products) {
    _tiers.clear();
    if (products.empty()) {
        return Log::Error(
            "Couldn't fetch booster products: items are empty", {{"store_front", _config->StoreFrontId}});
    }
    for (auto& ids : _config->StoreListingIds) {
        Tier tier;
        // Backwards, so that the first of several matching products wins.
        for (auto& product : std::views::reverse(products)) {
            const bool belongsToTier = product->ListingId == ids->HardCurrencyListingId ||
                product->ListingId == ids->VideoAdListingId;
            if (!belongsToTier) continue;
            auto& item = product->IsVideoAd() ? tier.Advert : tier.Currency;
            item = product;
        }
        if (tier.Currency || tier.Advert) {
            _tiers.push_back(tier);
        } else {
            Log::Warn("Store listing not found for booster configuration",
                {{"hard_currency_listing_id", ids->HardCurrencyListingId},
                    {"video_ad_listing_id", ids->VideoAdListingId}});
        }
    }
}

// Past the last tier, the price stays the same: with 3 tiers, a count of 5 gives tier 2. The
// result is null before the prices have arrived, or if the tier has no listing of the kind that is
// left to choose.
Ref<PurchaseItemModel> IncreasingPriceBoosterController::GetItem(int purchaseCount, bool preferAdvert) const {
    if (_tiers.empty()) return nullptr;
    auto& tier = _tiers[size_t(std::clamp(purchaseCount, 0, int(_tiers.size()) - 1))];
    return preferAdvert && tier.Advert ? tier.Advert : tier.Currency;
}

// ---- A use ----

void QuickWordV2Model::UpdateState(QuickWordV2State state) {
    State = state;
    RaiseChange();
}

QuickWordV2Controller::QuickWordV2Controller(BoardModel& board)
    : _board(&board), _respinPrices(Settings::QuickWordPrices()) {
    // A reset ends a use that is under way, so the input isn't left blocked and the caller still
    // gets its callback.
    _resetConnection = board.Boosts.OnReset.Connect([this] { FinishUse(HIDE); });
    // When the player has found a word that is just as good, another spin is no longer offered.
    _turnConnection = board.OnTurnUpdate.Connect([this](const Ref<LexaroTurnData>& turn) {
        if (Model->State == CAN_RESPIN && !CanBeat(*turn)) CloseRespin();
    });
    _inventoryConnection = DomainEvents::RegisterDomainEventHandler<LocalInventoryEvent>([this](auto&) {
        // Gems may arrive while the offer is visible, for example from the store. Then the offer
        // becomes affordable without a new spin.
        if (Model->State != CAN_RESPIN || Model->CanAfford) return;
        Model->CanAfford = _store->CanAfford(*RespinListing());
        Model->RaiseChange();
    });
}

// Counts the uses in the local record. The UsesCounter from the server may not include the latest one yet.
int QuickWordV2Controller::UseCount() const {
    return CountUsesOnRack(*_board->Rules().Classic, BoostType::QuickWordV2Boost);
}

Ref<PurchaseItemModel> QuickWordV2Controller::RespinListing() const {
    // The first spin isn't priced here, so after one use the price is that of tier 0. A player who
    // got the booster for a video is offered a video again if the tier has one.
    return _respinPrices.GetItem(UseCount() - 1, _boost->WatchedAdvert || _boost->IsVideoAd());
}

// Changes the model only if there is a word with this index, which must not be negative. There may
// be fewer wheels than words, and then the last one is used again: with 2 wheels, index 3 takes
// wheel 1.
bool QuickWordV2Controller::SelectWord(int useIndex) {
    auto preparedWords = _board->Boosts.PreparedParcel<QuickWordV2DataParcel>();
    if (!preparedWords || useIndex >= std::ssize(preparedWords->SortedWordMoves)) return false;
    Model->Word = preparedWords->SortedWordMoves[size_t(useIndex)];
    Model->Wheel = preparedWords->Wheels.empty()
        ? nullptr
        : preparedWords->Wheels[std::min(size_t(useIndex), preparedWords->Wheels.size() - 1)];
    return true;
}

void QuickWordV2Controller::Use(const Ref<LexaroBoostModel>& boost, bool hasWheel, Function<void()> done) {
    _boost = boost;
    _done = std::move(done);
    _respinPrices.RefreshBoostPrice();
    // A rack that already has a spin gets its latest word again, with index UseCount() - 1, and
    // nothing is paid. So a player who took the word back, or restarted, doesn't lose it.
    if (UseCount() == 0) {
        Spin(hasWheel);
    } else if (SelectWord(UseCount() - 1)) {
        OnSpinCompleted();
    } else {
        FinishUse(HIDE);
    }
}

void QuickWordV2Controller::Respin(const Ref<LexaroBoostModel>& boost, bool hasWheel, Function<void()> done) {
    _boost = boost;
    _done = std::move(done);
    Spin(hasWheel);
}

void QuickWordV2Controller::Spin(bool hasWheel) {
    // The word is selected before the payment, so nothing is charged if no word is left.
    if (!SelectWord(UseCount())) return FinishUse(HIDE);
    // A first wheel with only one score isn't shown, because there is nothing to win.
    const bool showsWheel = hasWheel && Model->Wheel && (UseCount() > 0 || Model->Wheel->Data.Count() > 1);
    if (showsWheel) {
        Service<ILexaroGameService>()->Boosts().ShouldBlockGameInputs = true;
        Model->UpdateState(SHOW);
    } else if (PayForSpin()) {
        OnSpinCompleted();
    }
}

void QuickWordV2Controller::OnWheelOpened() {
    // Pays only if the wheel is still wanted, as a reset may have hidden it while it was opening.
    // If the payment fails, PayForSpin has already finished the use.
    if (Model->State == SHOW && PayForSpin()) Model->UpdateState(SPINNING);
}

bool QuickWordV2Controller::PayForSpin() {
    // Read before UseBoost, which adds to the count. After one use, this is tier 0, the price that
    // was offered; later it would be tier 1.
    const auto listing = UseCount() > 0 ? RespinListing() : nullptr;
    auto action = _boost->CreateAction();
    if (listing) {
        action->BoostListing = listing->Name;
        action->BoostStorefrontContext = listing->StorefrontContext;
    }
    const bool isPaid = _board->UseBoost(action) != nullptr;
    if (!isPaid) FinishUse(HIDE);
    return isPaid;
}

void QuickWordV2Controller::OnSpinCompleted() {
    LayWord();
    auto preparedWords = _board->Boosts.PreparedParcel<QuickWordV2DataParcel>();
    auto respin = RespinListing();
    // Celebrates only after a wheel has spun, not when the same word is laid again.
    if (IsBestWord() && Model->State == SPINNING) {
        _routines.Start(Celebrate());
        return FinishUse(MAX_SCORE);
    }
    const bool isDeclined = _hasDeclinedRespin && Model->State == SPINNING;
    // The count is also the index of the next word: with 2 words, there is another one after the
    // first use, but none after the second.
    const bool hasAnotherWord = UseCount() < std::ssize(preparedWords->SortedWordMoves);
    const bool canSpinAgain = !IsBestWord() && !isDeclined && respin && hasAnotherWord && HasPaidSpinLeft();
    if (!canSpinAgain) return FinishUse(HIDE);
    // The price is filled in before FinishUse, because that tells the listeners to read the model.
    Model->SpinPrice = respin->FirstDebitQuantity();
    Model->SpinCostsIAC = respin->PurchaseType == PurchaseType::IAC;
    Model->CanAfford = _store->CanAfford(*respin);
    FinishUse(CAN_RESPIN);
}

bool QuickWordV2Controller::HasPaidSpinLeft() const {
    auto& rules = _board->Rules();
    auto boosts = GetParcel<BoostsDataParcel>(rules.Game->Data);
    return !boosts ||
        HasPaidUseLeft(*rules.Classic, *boosts, Service<ILexaroGameService>()->Game()->SelfUserId,
            BoostType::QuickWordV2Boost);
}

void QuickWordV2Controller::LayWord() {
    auto& rules = _board->Rules();
    auto& wordSquares = Model->Word->BoardIndexes;
    const int width = rules.Classic->BoardLayout->Width;
    const GameLocale locale = rules.Dictionary->Locale();
    try {
        // Squares are numbered row by row. At a width of 15, squares 112 and 113 give x = 7, y = 7
        // and a horizontal word, while 112 and 127 give a vertical one. A word with fewer than two
        // squares makes at() throw, which is logged, and then no word is laid.
        Move move{.word = Model->Word->Word,
            .x = wordSquares.at(0) % width,
            .y = wordSquares[0] / width,
            .isVertical = wordSquares.at(1) != wordSquares[0] + 1};
        auto rack = BotMoveHelper::CreateRack(
            locale, rules.RackOf(Service<ILexaroGameService>()->Game()->SelfUserId));
        _board->Boosts.LayWord(
            MoveToPlayedTiles(rack, move, *rules.Classic->BoardLayout, *rules.Classic->BoardState, locale));
    } catch (const std::exception& unfit) {
        Log::Error(unfit, {{"game_id", _board->GameId()}});
    }
}

void QuickWordV2Controller::FinishUse(QuickWordV2State state) {
    Service<ILexaroGameService>()->Boosts().ShouldBlockGameInputs = false;
    Model->UpdateState(state);
    // The callback is taken out before it is called. A second finish can't call it again, and the
    // callback may start a new use that sets its own.
    if (auto done = std::exchange(_done, nullptr)) done();
}

// Takes the highest score on the first wheel. Without a wheel it is 0, so any word counts as the
// best and no other spin is offered.
float QuickWordV2Controller::BestScore() const {
    auto& wheels = _board->Boosts.PreparedParcel<QuickWordV2DataParcel>()->Wheels;
    auto scores = wheels.empty() ? std::vector<float>() : wheels[0]->Data.Keys();
    return scores.empty() ? 0 : std::ranges::max(scores);
}

bool QuickWordV2Controller::CanBeat(const LexaroTurnData& laid) const {
    // An equal score isn't beaten: if the best is 30, a valid word with 29 can be improved, but
    // one with 30 can't. A turn that isn't valid can always be beaten.
    return laid.PlayWordStatus != PlayWordStatus::VALID || float(laid.TurnScore) < BestScore();
}

bool QuickWordV2Controller::IsBestWord() const {
    return Model->Word->Score >= BestScore();
}

Routine QuickWordV2Controller::Celebrate() {
    co_await Seconds(1);
    if (Model->State != MAX_SCORE) co_return;  // the player has already played the word
    OnCelebrating.Raise(true);
    ShowCelebrationEvent::Raise(
        CELEBRATION_STATES::LUCKY_WORD_BOOSTER,
        [self = Weak(this)] {
            if (self) self->OnCelebrating.Raise(false);
        },
        int(Model->Word->Score), _board->Squares.IsInUpperHalf(Model->Word->BoardIndexes));
}

// ---- The offer of another spin ----

void QuickWordV2Controller::RepurchaseQuickWord() {
    if (Model->State != CAN_RESPIN) return;
    // The store isn't opened while a clock is running.
    const bool canUpsell = Service<ILexaroGameService>()->Game()->ShouldShowUpsell() &&
        NetworkHealthHelper::IsInternetReachable();
    // EnsureCanAfford may lead to the store. Offline, or when no offers are wanted, the balance is
    // only checked.
    Model->CanAfford = canUpsell ? _store->EnsureCanAfford(*RespinListing(), NavigationToUpsell::ARENA_BOOSTS)
                                 : _store->CanAfford(*RespinListing());
    if (Model->CanAfford) {
        OnRepurchase.Raise();
    } else {
        Model->RaiseChange();
    }
}

void QuickWordV2Controller::DeclineRespin() {
    // Remembered for later spins, unlike CloseRespin, which hides just the current offer.
    _hasDeclinedRespin = true;
    CloseRespin();
}

void QuickWordV2Controller::CloseRespin() {
    // Does nothing in other states, so zooming in can't break off a spin.
    if (Model->State == CAN_RESPIN) Model->UpdateState(HIDE);
}

void QuickWordV2Controller::OnCameraZoomChanged(bool zoomedIn) {
    if (zoomedIn) CloseRespin();
}

}

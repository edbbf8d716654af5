#include "match/hud/boosts/quick_word.h"

#include "framework/shell/api/navigation_model.h"
#include "match/hud/api/aids_events.h"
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
    if (!_tiers.empty()) return;
    Service<ILexaroPurchaseService>()->GetProducts(
        _config->StoreFrontId, [self = Weak(this)](const auto& products) {
            if (self) self->BuildTiers(products);
        });
}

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
    : _board(&board), _prices(Settings::QuickWordPrices()) {
    _reset = board.Boosts.OnReset.Connect([this] { Finish(HIDE); });
    // When the player has found a word that is just as good, another spin is no longer offered.
    _laid = board.OnTurnUpdate.Connect([this](const Ref<LexaroTurnData>& turn) {
        if (Model->State != CAN_RESPIN || turn->PlayWordStatus != PlayWordStatus::VALID) return;
        if (float(turn->TurnScore) >= BestScore()) CloseRespin();
    });
    _credited = DomainEvents::RegisterDomainEventHandler<LocalInventoryEvent>([this](auto&) {
        if (Model->State != CAN_RESPIN || Model->CanAfford) return;
        Model->CanAfford = _store->CanAfford(*RespinItem());
        Model->RaiseChange();
    });
}

// Counts the uses in the local record. The UsesCounter from the server may not include the latest one yet.
int QuickWordV2Controller::Uses() const {
    return CountUsesOnRack(*_board->Rules().Classic, BoostType::QuickWordV2Boost);
}

Ref<PurchaseItemModel> QuickWordV2Controller::RespinItem() const {
    return _prices.GetItem(Uses() - 1, _boost->Paid || _boost->IsVideoAd());
}

bool QuickWordV2Controller::Choose(int use) {
    auto prepared = _board->Boosts.Prepared<QuickWordV2DataParcel>();
    if (!prepared || use >= std::ssize(prepared->SortedWordMoves)) return false;
    Model->Word = prepared->SortedWordMoves[size_t(use)];
    Model->Wheel = prepared->Wheels.empty()
        ? nullptr
        : prepared->Wheels[std::min(size_t(use), prepared->Wheels.size() - 1)];
    return true;
}

void QuickWordV2Controller::Use(const Ref<LexaroBoostModel>& boost, bool hasWheel, Function<void()> done) {
    _boost = boost;
    _done = std::move(done);
    _prices.RefreshBoostPrice();
    if (Uses() == 0) {
        Spin(hasWheel);
    } else if (Choose(Uses() - 1)) {
        OnSpinCompleted();
    } else {
        Finish(HIDE);
    }
}

void QuickWordV2Controller::Respin(const Ref<LexaroBoostModel>& boost, bool hasWheel, Function<void()> done) {
    _boost = boost;
    _done = std::move(done);
    Spin(hasWheel);
}

void QuickWordV2Controller::Spin(bool hasWheel) {
    if (!Choose(Uses())) return Finish(HIDE);
    // A first wheel with only one score isn't shown, because there is nothing to win.
    const bool showsWheel = hasWheel && Model->Wheel && (Uses() > 0 || Model->Wheel->Data.Count() > 1);
    if (showsWheel) {
        Service<ILexaroGameService>()->Boosts().ShouldBlockGameInputs = true;
        Model->UpdateState(SHOW);
    } else if (Pay()) {
        OnSpinCompleted();
    }
}

void QuickWordV2Controller::OnWheelOpened() {
    if (Model->State == SHOW && Pay()) Model->UpdateState(SPINNING);
}

bool QuickWordV2Controller::Pay() {
    const auto item = Uses() > 0 ? RespinItem() : nullptr;
    auto action = _boost->CreateAction();
    if (item) {
        action->BoostListing = item->Name;
        action->BoostStorefrontContext = item->StorefrontContext;
    }
    const bool isPaid = _board->UseBoost(action) != nullptr;
    if (!isPaid) Finish(HIDE);
    return isPaid;
}

void QuickWordV2Controller::OnSpinCompleted() {
    LayWord();
    auto prepared = _board->Boosts.Prepared<QuickWordV2DataParcel>();
    auto respin = RespinItem();
    if (IsBest() && Model->State == SPINNING) {
        _routines.Start(Celebrate());
        return Finish(MAX_SCORE);
    }
    const bool isDeclined = _isDeclined && Model->State == SPINNING;
    const bool hasAnotherWord = Uses() < std::ssize(prepared->SortedWordMoves);
    const bool canSpinAgain = !IsBest() && !isDeclined && respin && hasAnotherWord && MaySpinAgain();
    if (!canSpinAgain) return Finish(HIDE);
    Model->SpinPrice = respin->FirstDebitQuantity();
    Model->SpinCostsIAC = respin->PurchaseType == PurchaseType::IAC;
    Model->CanAfford = _store->CanAfford(*respin);
    Finish(CAN_RESPIN);
}

bool QuickWordV2Controller::MaySpinAgain() const {
    auto& rules = _board->Rules();
    auto boosts = GetParcel<BoostsDataParcel>(rules.Game->Data);
    return !boosts ||
        HasPaidUseLeft(*rules.Classic, *boosts, Service<ILexaroGameService>()->Game()->SelfUserId,
            BoostType::QuickWordV2Boost);
}

void QuickWordV2Controller::LayWord() {
    auto& rules = _board->Rules();
    auto& squares = Model->Word->BoardIndexes;
    const int width = rules.Classic->BoardLayout->Width;
    const GameLocale locale = rules.Dictionary->Locale();
    try {
        Move move{.word = Model->Word->Word,
            .x = squares.at(0) % width,
            .y = squares[0] / width,
            .isVertical = squares.at(1) != squares[0] + 1};
        auto rack = BotMoveHelper::CreateRack(
            locale, rules.RackOf(Service<ILexaroGameService>()->Game()->SelfUserId));
        _board->Boosts.LayWord(
            MoveToPlayedTiles(rack, move, *rules.Classic->BoardLayout, *rules.Classic->BoardState, locale));
    } catch (const std::exception& unfit) {
        Log::Error(unfit, {{"game_id", _board->GameId()}});
    }
}

void QuickWordV2Controller::Finish(QuickWordV2State state) {
    Service<ILexaroGameService>()->Boosts().ShouldBlockGameInputs = false;
    Model->UpdateState(state);
    if (auto done = std::exchange(_done, nullptr)) done();
}

float QuickWordV2Controller::BestScore() const {
    auto& wheels = _board->Boosts.Prepared<QuickWordV2DataParcel>()->Wheels;
    auto scores = wheels.empty() ? std::vector<float>() : wheels[0]->Data.Keys();
    return scores.empty() ? 0 : std::ranges::max(scores);
}

bool QuickWordV2Controller::IsBest() const {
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
    const bool maySell = Service<ILexaroGameService>()->Game()->ShouldShowUpsell() &&
        NetworkHealthHelper::IsInternetReachable();
    Model->CanAfford = maySell ? _store->CanAffordOrUpsell(*RespinItem(), NavigationToUpsell::ARENA_BOOSTS)
                               : _store->CanAfford(*RespinItem());
    if (Model->CanAfford) {
        OnRepurchase.Raise();
    } else {
        Model->RaiseChange();
    }
}

void QuickWordV2Controller::DeclineRespin() {
    _isDeclined = true;
    CloseRespin();
}

void QuickWordV2Controller::CloseRespin() {
    if (Model->State == CAN_RESPIN) Model->UpdateState(HIDE);
}

void QuickWordV2Controller::OnCameraZoomChanged(bool zoomedIn) {
    if (zoomedIn) CloseRespin();
}

}

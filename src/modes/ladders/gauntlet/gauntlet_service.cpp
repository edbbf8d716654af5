/*
 * Keeps the current gauntlet and runs what surrounds it: loading it, starting and finishing its
 * games, the decision after a loss, the rewards of safe zones, the waiting time and the tile in
 * the events lobby. Lists of gauntlets come from the disk cache or as answers to requests, and
 * ChooseGauntlet is the one place where a list replaces _currentGauntlet. Changes made by the
 * client mark the saved list as out of date, so that it can't undo them later. Requests outlive
 * screens and may outlive the service, so their callbacks hold weak references. After a lost
 * answer, state is loaded again, because the server may have acted all the same.
 */
#include "modes/ladders/gauntlet/gauntlet_service.h"

#include "app/games/api/question_popups.h"
#include "app/lobby/api/join_game_service.h"
#include "app/popups/api/interruptions.h"
#include "framework/mvvm/player_prefs_proxy.h"
#include "framework/mvvm/server_clock.h"
#include "framework/shell/api/ingame_badges_service.h"
#include "framework/shell/api/loading_screen_service.h"
#include "framework/shell/api/navigation_service.h"
#include "framework/shell/api/popups_service.h"
#include "match/core/api/match_events.h"
#include "match/core/api/turn_service.h"
#include "metagame/api/charms_service.h"
#include "metagame/api/collections_service.h"
#include "metagame/api/feature_coordinator.h"
#include "metagame/api/feature_locks.h"
#include "metagame/api/level_up_service.h"
#include "metagame/api/prize_box_service.h"
#include "metagame/api/profile_service.h"
#include "metagame/collections/pack_mania.h"
#include "modes/api/events_lobby_service.h"
#include "modes/api/records/ladder_routes.h"
#include "modes/api/records/settings.h"
#include "modes/api/streamline_service.h"
#include "modes/ladders/gauntlet/gauntlet_lobby.h"
#include "modes/ladders/gauntlet/gauntlet_popups.h"
#include "modes/ladders/ladder_entry.h"
#include "platform/foundation/api/records/inventory.h"
#include "platform/foundation/clock.h"
#include "platform/foundation/errors.h"
#include "platform/games/api/game_data_service.h"
#include "platform/network/api/network_health_service.h"
#include "platform/network/harbix_network_request_factory.h"
#include "platform/network/network_request.h"
#include "platform/services/disk_cache_proxy.h"
#include "rules/board/api/lexaro_errors.h"
#include "rules/play/api/records/game.h"
#include "rules/play/api/records/ladder_parcels.h"
#include "rules/play/api/store_front_contexts.h"
#include "rules/triggers/api/rules_hold.h"
#include "sdk/ads/api/ads_service.h"
#include "sdk/config/api/config_settings_service.h"
#include "social/api/inbox_model.h"

namespace Lexaro {

using Requests = Service<INetworkRequestService>;

static constexpr const char* GauntletLastRefreshDateKey = "gauntlet-tree-climb-last-refresh-date";
static constexpr const char* GAUNTLET_BADGE_CATEGORY = "gauntlet";

static void OpenPopup(Ref<PopupConfig> popup) {
    Service<IPopupsService>()->OpenPopup(std::move(popup));
}

// Gives the gauntlet's own popups the members that the interface lacks. It relies on
// GauntletService being what is registered for IGauntletService.
Ref<GauntletService> TheGauntlet() {
    return Service<IGauntletService>().Get().As<GauntletService>();
}

void GauntletService::Init() {
    auto request = [](NetworkRequestPriority) {
        return Api::ListGauntlets().With("includeUpcoming", "True").At(NetworkRequestPriority::Alone);
    };
    // The list itself isn't looked at; what counts is the time of the last answer that OnLoad has
    // noted. Without such a time, the minimum date makes the saved list count as expired.
    auto isValid = [](const List&) {
        return IsFresh(PlayerPrefsProxy::GetDateTime(GauntletLastRefreshDateKey, DateTime::Min()),
            TimeSpan::FromSeconds(Settings::GauntletCacheExpiringTime()));
    };
    _cache.emplace(
        Make<DiskCacheProxy<List>>(CacheKey("gauntlet-tree-climb-cache", 1), request),
        [this](auto& response, auto store) { OnLoad(response, std::move(store)); }, isValid);
    _gate = std::make_unique<FeatureEnabledHelper>(
        FeatureGate{.IsOn = Settings::GauntletFeatureEnabled, .Name = "gauntlet"});
    // Without a model the feature is off, whatever the settings say. That is why ChooseGauntlet
    // has the gate check its state again after it has set a gauntlet.
    _gate->AddCheck([this] { return ExistsModel(); });
    SubscribeToEvents();
    Service<IEventsLobbyService>()->RegisterLobbyEventService(*this);
    // Comes last, because the answer needs the gate, and ChooseGauntlet informs listeners that
    // have to be connected by then.
    LoadGauntlet();
}

void GauntletService::SubscribeToEvents() {
    _connections += _gate->EnabledStateChanged.Connect([this](bool enabled) {
        DomainEvents::Raise(FeatureAvailabilityStatusChangedEvent{FeatureLocks::GAUNTLET, enabled});
        LobbyEventChangedEvent::Raise(LobbyEventId::PuzzlePath);
        // The gate also knows the end of the gauntlet from SetExpireTime. If the state changes
        // because that time is over, the next gauntlet is requested.
        if (_currentGauntlet && _currentGauntlet->HasExpired()) Refresh();
    });
    // New settings may switch the feature on after the start. If there is a gauntlet already,
    // LoadGauntlet does nothing.
    _connections += DomainEvents::RegisterDomainEventHandler<ConfigSettingsUpdatedEvent>(
        [this](auto&) { LoadGauntlet(); });
    _connections += DomainEvents::RegisterDomainEventHandler<FeatureLockEvent>(
        [](auto&) { LobbyEventChangedEvent::Raise(LobbyEventId::PuzzlePath); });
    _connections += DomainEvents::RegisterDomainEventHandler<GauntletGameFinalizedEvent>(
        [this](auto& game) { OnGameFinalized(game.Reason); });
    _connections += DomainEvents::RegisterDomainEventHandler<LexaroProfileEvent>([this](auto&) {
        // The texts of the gauntlet depend on the player's primary language, which may have
        // changed with the profile.
        if (_currentGauntlet) {
            _currentGauntlet->LoadLanguage(Service<ILexaroProfileService>()->PrimaryLanguage());
        }
    });
}

// ---- The gauntlet ----

void GauntletService::LoadGauntlet() {
    if (!_currentGauntlet && _gate->IsConfigEnabled()) {
        _cache->GetOrCreateAsync(/*done=*/nullptr, /*lazyLoadOnCache=*/false, NetworkRequestPriority::Low);
    }
}

void GauntletService::Refresh() {
    // Unlike LoadGauntlet, this also works while there is a gauntlet, so it can replace an expired
    // or outdated one.
    _cache->Refresh(/*done=*/nullptr, NetworkRequestPriority::Low);
}

void GauntletService::OnLoad(const ServiceCache<List>::Response& response, ServiceCache<List>::Store store) {
    // Without a new answer of the server, the successor of an expired gauntlet has to be requested again.
    if (response.State != HarbixDataState::SUCCESS) _expiredTreeId = nullptr;
    // A response without data is handled like a failed one: the current gauntlet stays.
    if (!response.IsSuccess() || !response.Data) {
        Log()
            .WithDimension("error_code", response.ToString())
            .Warn("Gauntlet tree climb response has an error");
        return;
    }
    // The player has played since this answer was saved, so the current gauntlet is newer.
    if (response.IsCache() && _cache->GetDirty() && _currentGauntlet && !_currentGauntlet->HasExpired()) {
        return;
    }
    // The time is noted even if the list turns out to have no suitable gauntlet, whereas the list
    // is saved only if one was chosen. ChooseGauntlet stands first in the condition, because it
    // must run without a store too.
    if (store) PlayerPrefsProxy::PutDateTime(GauntletLastRefreshDateKey, Now());
    if (ChooseGauntlet(*response.Data) && store) store(response.Data);
}

// Makes the earliest gauntlet that hasn't ended the current one, even if it has yet to begin. Returns false
// if there is none.
bool GauntletService::ChooseGauntlet(const List& list) {
    auto self = Service<ILexaroProfileService>()->Self();
    // The rules and the language need the player's profile. Until it is there, no gauntlet can be
    // chosen.
    if (!_gate || !self->Dto) return false;
    // A copy of the list, because the caller may save the original afterwards, and that must keep
    // the gauntlets that are filtered out here.
    auto trees = list.Trees;
    std::erase_if(trees, [&](auto& tree) {
        return !tree || tree->EndDate <= Now() || !RulesHold(tree->EligibilityRules, self->UserId);
    });
    if (trees.empty()) return false;
    // Of one that began yesterday and one that begins tomorrow, the first is taken until it ends.
    // min needs at least one element, which the check above ensures.
    auto& tree = *std::ranges::min(trees, {}, [](auto& tree) { return tree->StartDate; });
    auto gauntlet = Make<GauntletModel>(tree);
    // Checked before anything is replaced, so a gauntlet without stages doesn't push out a usable
    // one.
    if (gauntlet->Stages.empty()) return false;
    if (tree.AssetName != "DefaultLobby") {
        Dlc.LoadModel(gauntlet->AssetConfig);
    } else {
        // Otherwise the artwork of the gauntlet before would stay in use.
        Dlc.Clear();
    }
    gauntlet->LoadLanguage(self->PrimaryLanguage);

    // Looked up once, with the first gauntlet, and kept for the later ones. Until the listing
    // arrives, GetLossAversionCost finds none and offers no video.
    if (!_currentGauntlet) {
        FindListingOf(StoreFrontContexts::GauntletLossAversion, FREE_LOSS_AVERSION,
            [service = Weak(this)](Ref<PurchaseItemModel> listing) {
                if (service) service->_lossAversionVideoAdItem = std::move(listing);
            });
    }

    Service<IIngameBadgesService> badges;
    // The new model is in place before the old one is disposed of, so nobody gets a disposed
    // gauntlet from the service.
    if (auto old = std::exchange(_currentGauntlet, gauntlet)) {
        // The removal has to come before AddPending. A refreshed list often has the same tree
        // again, and in the other order its badge would be lost.
        badges->RemovePending(GAUNTLET_BADGE_CATEGORY, old->TreeId);
        old->Dispose();
    }
    badges->AddPending(GAUNTLET_BADGE_CATEGORY, gauntlet->TreeId);
    // Set before the gate checks its state, which would otherwise be judged by the end of the old
    // gauntlet.
    _gate->SetExpireTime(gauntlet->ExpireTime());
    _gate->RefreshAndNotify();
    PendingEventRewardsChangedEvent::Raise();
    LobbyEventChangedEvent::Raise(LobbyEventId::PuzzlePath);
    return true;
}

// Called when the client itself has changed the current gauntlet. The answer on disk is out of date then.
void GauntletService::MarkChanged() {
    // There must be a current gauntlet. With the dirty mark, OnLoad ignores a saved answer as long
    // as the current gauntlet runs.
    _cache->SetDirty();
    _currentGauntlet->RaiseChange();
    LobbyEventChangedEvent::Raise(LobbyEventId::PuzzlePath);
    PendingEventRewardsChangedEvent::Raise();
}

// Requests the gauntlet that follows an expired one. It isn't requested twice, unless a request fails.
void GauntletService::RequestSuccessor() {
    // The tile may ask each time it is shown, but for one tree only the first call sends a
    // request. OnLoad forgets the tree when a request fails, so that the next call tries again.
    if (_expiredTreeId == _currentGauntlet->TreeId) return;
    _expiredTreeId = _currentGauntlet->TreeId;
    Refresh();
}

// The streamlined game has no gauntlet, so it must not show a card for one.
bool GauntletService::IsConfigEnabled() const {
    return _gate && _gate->IsConfigEnabled() &&
        !Service<IStreamlineGameModeService>()->IsGameStreamlineMode();
}

Ref<PopupConfig> GauntletService::CreateLobbyPopupConfig(bool fromCarousel) {
    if (HasActiveEvent()) return Make<GauntletLobbyPopup::Config>(fromCarousel);
    // There is nothing to open now, but the player has shown interest, so a newer list is fetched
    // for the next try.
    if (IsConfigEnabled()) Refresh();
    return nullptr;
}

void GauntletService::OpenLobby(bool fromCarousel) {
    Service<INavigationService>()->Navigate(
        NavigationViews::POPUP_LOBBY_GAUNTLET, fromCarousel ? GauntletLobbyPopup::FROM_CAROUSEL : "");
}

// ---- Games ----

Ref<GameDetailDto> GauntletService::GameInProgress() const {
    // The feature counts as enabled only while there is a model, so _currentGauntlet can be used
    // below.
    if (!FeatureEnabled()) return nullptr;
    auto games = Service<IGameDataService>()->GetGamesForGameMode(GameMode::GAUNTLET, /*onlyActive=*/true);
    for (auto& game : games) {
        auto parcel = GetParcel<GauntletDataParcel>(game->Data);
        // A game that was left over from an earlier gauntlet has another tree and isn't resumed.
        if (parcel && parcel->TreeClimbKey == _currentGauntlet->TreeId && !game->IsGameOver()) return game;
    }
    return nullptr;
}

bool GauntletService::TryResumeGameInProgress() {
    auto game = GameInProgress();
    if (game) NavigateToBoard(game, nullptr);
    return game != nullptr;
}

void GauntletService::NavigateToBoard(const Ref<GameDetailDto>& game, Answer<bool> onEntered) {
    GauntletGameStartingEvent::Raise();
    Service<INavigationService>()->NavigateToGame(game, /*isRejoined=*/false,
        [lobby = LobbyPopupInstance, onEntered = std::move(onEntered)](bool success) {
            if (lobby) lobby->OnGameEntered(success);
            onEntered(success);
        });
}

void GauntletService::PlayGauntletGame(Ref<LineItemAdjustmentDto> expectedCost) {
    Service<ILoadingScreenService> loading;
    // The loading screen also serves as a lock: a second tap while the first request is running
    // doesn't start another game.
    if (loading->IsLoading(this)) return;
    // Done before the request, because the server may create the game even if its answer never
    // arrives. The saved list no longer fits then.
    _cache->SetDirty();
    loading->StartLoading(this);
    // Remembered for the comparison with the game that the server creates. The current gauntlet
    // may be another one by the time of the answer.
    const GameLocale locale = _currentGauntlet->Locale;
    const bool isPaid = expectedCost->Quantity > 0;
    Service<IJoinGameService>()->PlayGauntlet(
        _currentGauntlet->TreeId, expectedCost,
        [self = Weak(this), locale, isPaid](const Ref<ResponseOf<GameDetailDto>>& answer) {
            if (self && self->_currentGauntlet) self->OnGameCreated(answer, locale, isPaid);
        },
        locale);
}

void GauntletService::OnGameCreated(
    const Ref<ResponseOf<GameDetailDto>>& answer, GameLocale requestedLocale, bool isPaid) {
    Service<ILoadingScreenService> loading;
    // Has to be read before StopLoading, after which it would be false in every case. It is also
    // false if the player has cancelled the loading screen.
    const bool isAwaited = loading->IsLoading(this);
    loading->StopLoading(this);
    const auto game = answer && answer->IsSuccess ? answer->Data : nullptr;
    if (!game) return OnGameRefused(answer ? answer->Error : nullptr, isAwaited);
    // The board shows the player's currencies.
    if (isPaid) Service<ILexaroProfileService>()->RefreshInventory();
    // Happens for a cancelled loading screen as well, because the game exists on the server either
    // way.
    ResetNextEntryCooldown();
    // If the player has cancelled the loading screen, the map offers to resume the level.
    if (!isAwaited) return;
    auto showIntro = [self = Weak(this), game] {
        if (self) self->ShowLevelIntro(game);
    };
    // The server may have created the game in another language than the requested one. The player
    // learns of it first, and the popup gets the intro as its continuation.
    if (game->GameLocale() == requestedLocale) {
        showIntro();
    } else {
        OpenPopup(
            Make<LanguageUnavailablePopupContent::Config>(requestedLocale, *game->GameLocale(), showIntro));
    }
}

void GauntletService::OnGameRefused(const Ref<Error>& error, bool isAwaited) {
    Log().Error("Error trying to start a Gauntlet game");
    // The server may have another gauntlet or another price than the screen. It may also have created the
    // game, and charged for it, although the answer was lost.
    Refresh();
    Service<IGameDataService>()->Refresh();
    Service<ILexaroProfileService>()->RefreshInventory();
    // The lobby tells the player when the connection is lost.
    if (!error || IsNetworkError(*error)) return;
    // A new price needs no message, because the map shows it.
    const bool isNewPrice = LexaroErrors::TreeClimb::InvalidPayAheadAmount.Is(error);
    // A player who has cancelled the loading screen isn't bothered with a message about it.
    if (isAwaited && !isNewPrice) ShowLadderRefusal(error);
}

static GauntletLevel LevelOf(const GauntletLevelModel& level) {
    return {level.LevelNumber, level.IsHard};
}

void GauntletService::ShowLevelIntro(const Ref<GameDetailDto>& game) {
    auto intro = Make<GauntletLevelIntroConfig>();
    intro->NumBoards = int(GetParcelOrFail<GauntletDataParcel>(game->Data)->Boards.size());
    intro->TargetScore = GetParcelOrFail<TargetScoreDataParcel>(game->Data)->TargetScore;
    // Taken from the gauntlet's position, because the game isn't on the board yet, and
    // GameOnTheBoard wouldn't find it.
    intro->Level = LevelOf(*_currentGauntlet->GetCurrentLevel());
    // The popup calls this as soon as it is shown, so the board loads behind it. The answer tells
    // the popup whether it can uncover the board.
    intro->OpenBoard = [self = Weak(this), game](Answer<bool> entered) {
        if (self) self->NavigateToBoard(game, std::move(entered));
    };
    OpenPopup(intro);
    GameDtoReadyEvent::Raise(GameMode::GAUNTLET, GameType::LEXARO, /*IsMultiplayer=*/false);
}

std::vector<int> GauntletService::AvailablePurchases() const {
    return Settings::GauntletRules()->AvailablePurchases;
}

// Returns the data of the game on the board, or null if that game doesn't belong to `gauntlet`. Its
// CurrentLevel counts from 0. Callers use it because the gauntlet's Position may already be the next level.
static Ref<GauntletDataParcel> GameOnTheBoard(const Ref<GauntletModel>& gauntlet) {
    auto game = Service<ILexaroTurnService>()->GameDetailDto();
    auto parcel = game ? GetParcel<GauntletDataParcel>(game->Data) : nullptr;
    return gauntlet && parcel && parcel->TreeClimbKey == gauntlet->TreeId ? parcel : nullptr;
}

std::optional<GauntletLevel> GauntletService::CurrentLevel() const {
    auto game = GameOnTheBoard(_currentGauntlet);
    if (!game) return std::nullopt;
    // If the game's CurrentLevel is 4, the player is in level 5, because levels are numbered from
    // 1.
    return LevelOf(*_currentGauntlet->GetLevelModel(game->CurrentLevel + 1));
}

void GauntletService::WonGame() {
    auto game = GameOnTheBoard(_currentGauntlet);
    if (!game) return;
    // One is added for counting from 1 and one for the step to the next level. After a win with
    // CurrentLevel 4, which is level 5, the position becomes 6.
    _currentGauntlet->SetCurrentScore(game->CurrentLevel + 2);
    // This also calls MarkChanged, so the new position is announced and the saved list marked as
    // out of date.
    ResetNextEntryCooldown();
}

void GauntletService::OnGameFinalized(GameOverReason reason) {
    // Wins are entered by WonGame. Games of other modes or of an earlier gauntlet must not change
    // this one.
    if (reason == GameOverReason::TARGET_SCORE_REACHED || !GameOnTheBoard(_currentGauntlet)) return;
    // At a safe zone there is no progress to lose, so there is nothing to offer.
    _currentGauntlet->HasPendingLossAversion = !_currentGauntlet->IsCurrentLevelSafeZone();
    MarkChanged();
    // While an offer is pending, no refresh is needed, since the answer to the player's decision
    // brings a new list.
    if (!_currentGauntlet->HasPendingLossAversion) Refresh();  // gets the waiting time before the next game
}

void GauntletService::OpenMatchSummary(
    GameOverReason reason, int currentScore, int targetScore, Answer<bool> onOpened) {
    // The reward is found by the game's level, because the position has usually moved on after the
    // win. After a loss it stays null.
    auto game = reason == GameOverReason::TARGET_SCORE_REACHED ? GameOnTheBoard(_currentGauntlet) : nullptr;
    auto reward = game ? _currentGauntlet->GetLevelModel(game->CurrentLevel + 1)->HeaderReward() : nullptr;
    Service<IPopupsService>()->OpenPopup(
        Make<GauntletMatchSummaryConfig>(reason, currentScore, targetScore, std::move(reward)),
        /*forceNew=*/false,
        [onOpened = std::move(onOpened)](PopupContent* popup) { onOpened(popup != nullptr); });
}

// ---- After a loss ----

Ref<HarbixCostModel> GauntletService::GetLossAversionCost() const {
    // Looks for the cheapest way for the player: an owned free entry, then a level that is free in
    // itself, then a video, and last the level's price. The result is never null. If the level has
    // no price, it is 0 Gems.
    if (Service<ILexaroProfileService>()->GetInventory(FREE_LOSS_AVERSION) > 0) {
        return Make<HarbixCostModel>(FREE_LOSS_AVERSION, 1);
    }
    auto cost = _currentGauntlet->GetCurrentLevel()->LossAversionCost;
    if (cost && cost->CommodityKey == FREE_LOSS_AVERSION) return cost;
    // A video is offered if its listing is known and not used up, the device is online and an
    // advert can be had. Otherwise the offer would lead nowhere.
    const bool hasVideo = _lossAversionVideoAdItem && !_lossAversionVideoAdItem->IsPurchaseLimitReached() &&
        NetworkHealthHelper::IsInternetReachable() &&
        Service<IAdsService>()->IsRewardedVideoEligible(AdsPlacement::GAUNTLET_LOSS_AVERSION_REWARDED);
    if (hasVideo) return Make<HarbixCostModel>("VideoAd", 1);
    return cost ? cost : Make<HarbixCostModel>("Gems", 0);
}

void GauntletService::TryShowLossAversionPopup(Answer<> onSettled) {
    // There is nothing to decide, so the caller goes on at once. The gauntlet must exist when this
    // is called.
    if (!_currentGauntlet->HasPendingLossAversion || _currentGauntlet->IsCurrentLevelSafeZone()) {
        return onSettled();
    }
    // With this charm the progress is kept without asking. The request names the charm instead of
    // a price, and no currency is deducted.
    if (auto charm = Service<ICharmsService>()->FindActiveCharm(CharmGroups::UnlimitedGauntlet)) {
        auto request = Make<PayAheadRequest>();
        request->BypassCharmId = charm->Model->VariantId;
        return SendLossDecision(/*keepProgress=*/true, /*paid=*/nullptr, request, std::move(onSettled));
    }
    auto offer = Make<LossAversionConfig>();
    offer->RemainingLevels = _currentGauntlet->GetLevelsToNextCheckpoint();
    offer->LossAversionCost = GetLossAversionCost();
    offer->LossAversionVideoAdItem = _lossAversionVideoAdItem;
    offer->UnclaimedRewards = _currentGauntlet->GetCurrentStageUnclaimedRewards();
    // The callback gives onSettled away, so it may run only once; the popup's Close makes sure of
    // that. The tree is remembered because a decision about one gauntlet must not be sent for its
    // successor.
    offer->OnClose = [self = Weak(this), cost = offer->LossAversionCost, treeId = _currentGauntlet->TreeId,
                         onSettled = std::move(onSettled)](
                         bool keepProgress, Ref<PayAheadRequest> video) mutable {
        if (self && self->_currentGauntlet && self->_currentGauntlet->TreeId == treeId) {
            self->SendLossDecision(
                keepProgress, keepProgress && !video ? cost : nullptr, video, std::move(onSettled));
        }
    };
    OpenPopup(offer);
}

void GauntletService::SendLossDecision(
    bool keepProgress, Ref<HarbixCostModel> paidCost, Ref<PayAheadRequest> request, Answer<> onSettled) {
    auto onAnswer = [self = Weak(this), paidCost, onSettled = std::move(onSettled)](
                        const Ref<ResponseOf<List>>& answer) mutable {
        // The server refuses a price that it no longer agrees with. The continuation then passes
        // to OfferNewPrice, and onSettled isn't called here as well.
        if (self && paidCost && LexaroErrors::Gauntlet::PayLossAversionFailed.Is(answer->Error)) {
            return self->OfferNewPrice(*paidCost, std::move(onSettled));
        }
        if (self && answer->IsSuccess && answer->Data) {
            if (paidCost) {
                // The amount is deducted on the client only after the server has agreed, so a
                // refusal needs no correction.
                DomainEvents::Raise(LocalInventoryEvent{.Debits = {paidCost->ToPurchaseCommodityModel()}});
            }
            // The answer holds the gauntlet as it is after the decision. It becomes the current
            // one, and the saved list is replaced with it.
            if (self->ChooseGauntlet(*answer->Data)) self->_cache->Set(answer->Data);
        } else if (self) {
            // The server may have taken the decision, and the price, although the answer was lost.
            self->Refresh();
            Service<ILexaroProfileService>()->RefreshInventory();
        }
        // Reached after success and failure alike, and even if the service has gone, so the caller
        // doesn't wait forever.
        onSettled();
    };
    auto decision = Api::DecideGauntletLoss(std::move(request), _currentGauntlet->TreeId, keepProgress);
    if (paidCost) {
        // For 50 Gems this sends "50 Gems". The server can thus tell whether the player has agreed
        // to the current price.
        decision = std::move(decision).With("price", Concat(paidCost->Quantity, ' ', paidCost->CommodityKey));
    }
    Requests()->SendNetworkRequest(std::move(decision), std::move(onAnswer));
}

// Called if the price isn't the one that the player has seen. Asks again with the new price.
void GauntletService::OfferNewPrice(const HarbixCostModel& shownCost, Answer<> onSettled) {
    if (shownCost.CommodityKey == FREE_LOSS_AVERSION) {
        // The free entry has already been used, for instance on another device.
        DomainEvents::Raise(LocalInventoryEvent{.Debits = {shownCost.ToPurchaseCommodityModel()}});
    }
    Service<ILexaroProfileService>()->RefreshInventory();
    // Sent directly and not through Refresh, because the offer can be repeated only when the new
    // gauntlet is in place, and Refresh doesn't report back here.
    Requests()->SendNetworkRequest(Api::ListGauntlets(),
        [self = Weak(this), onSettled = std::move(onSettled)](const auto& answer) mutable {
            if (!self || !answer->IsSuccess || !answer->Data || !self->ChooseGauntlet(*answer->Data)) {
                return onSettled();
            }
            self->_cache->Set(answer->Data);
            // The new offer belongs on the map. If the player has left it in the meantime, the
            // matter rests for now.
            if (self->LobbyPopupInstance) {
                self->TryShowLossAversionPopup(std::move(onSettled));
            } else {
                onSettled();
            }
        });
}

// ---- At a safe zone ----

void GauntletService::AcknowledgePosition() {
    // The map starts at the previous position when it is built. From now on that is the current
    // one, so the same way isn't animated again.
    _currentGauntlet->SetPreviousScore(_currentGauntlet->Position);
    _cache->SetDirty();
    Requests()->SendNetworkRequest(
        Api::AcknowledgeGauntlet(_currentGauntlet->TreeId), [](const auto& answer) {
            // A failure is only logged. The client keeps the new position, and the player isn't
            // disturbed.
            if (!answer->IsSuccess) {
                Kindrel::Log::Error("OnGauntletAcknowledged() ERROR",
                    {{"error", answer->Error ? answer->Error->Message : nullptr}});
            }
        });
    LobbyEventChangedEvent::Raise(LobbyEventId::PuzzlePath);
}

void GauntletService::TryLaunchSafeZonePopUp() {
    if (!_currentGauntlet || !_currentGauntlet->IsCurrentLevelSafeZone()) return;
    // Called again after the prizes or the inbox. At the end of the map, the first call offers the
    // rewards; once they are claimed the list is empty, and the second call congratulates on the
    // finished gauntlet. After earlier stages the second call does nothing.
    if (auto rewards = _currentGauntlet->GetPreviousStageUnclaimedRewards(); !rewards.empty()) {
        // The extra rewards are added only if the stage has some of its own. Alone they don't open
        // the popup.
        std::ranges::copy(
            Service<ICollectionsService>()->PackMania().GenerateRewardModels(GameMode::GAUNTLET),
            std::back_inserter(rewards));
        OpenPopup(Make<SafeZoneReachedConfig>(rewards));
    } else if (_currentGauntlet->IsMapComplete()) {
        OpenPopup(GauntletNotice("GauntletEventComplete"));
    }
}

void GauntletService::OnRewardsClaimed() {
    if (!_currentGauntlet) return;
    // Without this, TryLaunchSafeZonePopUp would find the same rewards again and offer them a
    // second time.
    _currentGauntlet->ClaimPreviousStageRewards();
    MarkChanged();
}

void GauntletService::CollectUnclaimedRewards() {
    Service<ILoadingScreenService>()->StartLoading(this);
    Requests()->SendNetworkRequest(Api::ClaimGauntletPrizes(_currentGauntlet->TreeId),
        [self = Weak(this), mayOpen = MakeOpenCheck()](const auto& answer) mutable {
            if (!self) return;
            Service<ILoadingScreenService>()->StopLoading(self.Get());
            auto rewards = TreeClimbHelper::OnTreeClimbRewardResponse(answer);
            // An empty list covers both a failed request and an answer without rewards. The
            // rewards aren't marked as claimed then, so they can be offered again.
            if (rewards.empty()) {
                // The server may have granted the rewards although the answer was lost. The map shows the
                // player's currencies.
                Service<ILexaroProfileService>()->RefreshInventory();
                ShowLadderFailure(nullptr);
                self->Refresh();
                return;
            }
            // Comes before the prizes are shown, because the safe zone popup is considered again
            // as soon as the prize box is done.
            self->OnRewardsClaimed();
            self->_routines.Start(self->ShowPrizes(std::move(rewards), std::move(mayOpen)));
        });
}

Routine GauntletService::ShowPrizes(std::vector<Ref<HarbixRewardModel>> prizes, Function<bool()> mayOpen) {
    // Noted before the wait, since only prizes that had to wait need the inventory refresh
    // afterwards.
    const bool isLate = !mayOpen();
    if (isLate) co_await Until(std::move(mayOpen));
    Service<IPrizeBoxService>()->Show("GauntletReward", std::move(prizes), [self = Weak(this), isLate](auto) {
        // While the prizes were waiting, the inventory may have been updated and have them already. The prize
        // box has then counted them twice.
        if (isLate) Service<ILexaroProfileService>()->RefreshInventory();
        // The safe zone may have something left to say, such as the notice that the map is
        // complete.
        if (self) self->TryLaunchSafeZonePopUp();
    });
}

void GauntletService::SendToInboxUnclaimedRewards() {
    // There has to be a completed stage behind the player, because its number and last level
    // identify the rewards in the request.
    auto stage = _currentGauntlet->GetPreviousStage();
    auto onAnswer = [self = Weak(this)](const Ref<ResponseOf<LexaroUnclaimedRewardsResponse>>& answer) {
        // The rewards remain unclaimed on the client, so they aren't lost from view and can be
        // offered later.
        if (!answer->IsSuccess) {
            return Kindrel::Log::Error("OnGauntletSendToInbox() ERROR",
                {{"error", answer->Error ? answer->Error->Message : nullptr}});
        }
        InboxUpdatedEvent::Raise();
        if (!self) return;
        self->OnRewardsClaimed();
        // The player may have left the map before the answer, and the popup shouldn't appear on
        // another screen.
        if (self->LobbyPopupInstance) self->TryLaunchSafeZonePopUp();
    };
    auto request = Make<TreeClimbClaimMultipleRequest>();
    request->TreeId = _currentGauntlet->TreeId;
    request->TreeStage = stage->StageNumber;
    request->TreeLevel = stage->LastLevel();
    Requests()->SendNetworkRequest(
        Api::SendGauntletPrizesToInbox(request, _currentGauntlet->TreeId), onAnswer);
}

// ---- The waiting time before the next game ----

void GauntletService::PayAhead(Ref<PayAheadRequest> request, Answer<bool> callback) {
    Requests()->SendNetworkRequest(Api::PayAheadInGauntlet(std::move(request), _currentGauntlet->TreeId),
        [self = Weak(this), callback = std::move(callback)](const auto& answer) {
            // ChooseGauntlet stands last, because it replaces the current gauntlet and may run
            // only for a successful answer. If it finds no gauntlet, the payment isn't reported as
            // successful either.
            const bool isPaid =
                self && answer->IsSuccess && answer->Data && self->ChooseGauntlet(*answer->Data);
            if (isPaid) {
                self->_cache->Set(answer->Data);
            } else if (self) {
                // The server may have ended the wait although the answer was lost.
                self->Refresh();
            }
            // Called in every case, even if the service has gone, so the caller can end its
            // waiting state.
            callback(isPaid);
        });
}

void GauntletService::ResetNextEntryCooldown() {
    if (!_currentGauntlet) return;
    _currentGauntlet->ResetCooldown();
    MarkChanged();
}

// ---- The tile in the events lobby ----

bool GauntletService::IsLocked() const {
    return Service<ILevelUpService>()->CheckFeatureLocked(FeatureLocks::GAUNTLET);
}

bool GauntletService::GetIsNew() const {
    return _currentGauntlet &&
        Service<IIngameBadgesService>()->IsPending(GAUNTLET_BADGE_CATEGORY, _currentGauntlet->TreeId);
}

int GauntletService::NumberOfPendingRewards() const {
    // Rewards can be collected only at a safe zone, so the tile shows 0 while the player is in the
    // middle of a stage.
    return _currentGauntlet && _currentGauntlet->IsCurrentLevelSafeZone()
        ? int(_currentGauntlet->GetPreviousStageUnclaimedRewards().size())
        : 0;
}

Text GauntletService::GetDescriptionText() const {
    return "EVENTS_LOBBY_GAUNTLET_DESCRIPTION"_text.Localize();
}

// Screens ask for this state whenever they show the tile, so an expired gauntlet is noticed here.
Ref<EventConfigModel> GauntletService::GetEventConfigModel() {
    // Holds on to the model while the tile is filled. The caller has to make sure that there is a
    // gauntlet.
    auto gauntlet = _currentGauntlet;
    auto tile = Make<EventConfigModel>();
    // An expired gauntlet gets an empty timer, so the tile doesn't count on with a time that has
    // passed.
    tile->TimerModel = gauntlet->HasExpired() ? Make<TimerModel>() : gauntlet->TimerModel;
    tile->ProgressModel = gauntlet->ProgressModel;
    tile->CooldownModel = gauntlet->CooldownModel;
    tile->RewardsPendingToCollect = NumberOfPendingRewards();
    // The tile advertises the reward of the last level. Without one, the fields for it keep their
    // defaults.
    if (auto prize = gauntlet->GetLastLevelReward()) {
        tile->Reward = prize->GetBestIcon(1);
        tile->RewardCategory = prize->Category();
        tile->RewardKey = prize->CommodityKey;
    }
    if (gauntlet->HasExpired()) RequestSuccessor();
    return tile;
}

}

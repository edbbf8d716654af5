/*
 * Decides which toasts the player gets to see, and keeps important ones from being lost. Events
 * about games and nudges become toast models, which QueueGameToast queues or merges with a waiting
 * one. ValidToast and FitsCurrentPlace hold the rules for admission, and ShowToast builds the
 * view. A toast that is interrupted unread is marked in `_isCutShort` and put back by
 * RequeueIfCutShort, which must run while Displayed() is still that toast.
 */
#include "app/popups/lexaro_toast_service.h"

#include "app/popups/toast_vm.h"
#include "engine/parts.h"
#include "engine/template.h"
#include "framework/assets/api/asset_service.h"
#include "framework/mvvm/main.h"
#include "framework/shell/api/popups_service.h"
#include "match/core/api/game_modes.h"
#include "metagame/api/level_up_service.h"
#include "metagame/api/player_service.h"
#include "modes/api/live_pvp_service.h"
#include "modes/api/lobby_event.h"
#include "modes/api/multiplayer_service.h"
#include "modes/api/streamline_service.h"
#include "platform/foundation/clock.h"
#include "platform/foundation/api/records/game_lists.h"
#include "platform/games/api/deep_link_service.h"
#include "platform/games/api/game_data_service.h"
#include "platform/games/api/game_events.h"
#include "rules/play/api/records/classic_parcels.h"
#include "rules/play/api/records/data_parcel.h"
#include "rules/play/api/records/game.h"
#include "rules/play/api/records/game_flow_actions.h"
#include "rules/play/rack_tiles.h"

namespace Lexaro {

namespace {

struct Lock {
    ToastType type;
    FeatureLocks feature;
    bool inStreamline = false;  // such toasts are also shown in the streamline mode
};
// A type without a row here depends on the general TOASTS lock instead, and isn't held back in the
// streamline mode.
constexpr Lock ToastLocks[] = {
    {.type = ToastType::H2H, .feature = FeatureLocks::PVP_TOASTS, .inStreamline = true},
    {.type = ToastType::Tournament, .feature = FeatureLocks::ARENA_TOASTS},
    {.type = ToastType::Notification, .feature = FeatureLocks::NOTIFICATION_TOASTS},
    {.type = ToastType::Challenge, .feature = FeatureLocks::QUEST_TOASTS},
    {.type = ToastType::Duel, .feature = FeatureLocks::DUEL_TOASTS},
    {.type = ToastType::LivePVP, .feature = FeatureLocks::LIVEPVP, .inStreamline = true},
};

// Null is allowed and gives nullopt, as does a toast of another class, because dynamic_cast turns
// both into null.
std::optional<ToastType> TypeOf(const ToastModel* toast) {
    auto* lexaroToast = dynamic_cast<const LexaroToastModel*>(toast);
    return lexaroToast ? std::optional(lexaroToast->ToastType) : std::nullopt;
}

// Whether the toast explains why a word has disappeared from the board.
bool ExplainsBoard(const ToastModel& toast) {
    auto* lexaroToast = dynamic_cast<const LexaroToastModel*>(&toast);
    return lexaroToast && lexaroToast->ToastMessage == ToastMessage::MOVES_LOST;
}

// Whether the toast was shown although toasts were held back, and must be seen.
bool IsUrgent(const ToastModel& toast) {
    auto* lexaroToast = dynamic_cast<const LexaroToastModel*>(&toast);
    return lexaroToast && lexaroToast->WaitsForPlayer && !lexaroToast->WasQueued;
}

// Without a classic parcel, or if the user isn't found in it, the answer is false.
bool HasLeft(const GameDetailDto& game, int userId) {
    auto classic = GetParcel<ClassicLexaroDataParcel>(game.Data);
    auto player = classic ? PlayerOf(*classic, userId) : nullptr;
    return player && player->Status == LexaroPlayerStatus::Left;
}

// Only the last action counts, so this turns false as soon as another action follows the
// acceptance.
bool WasJustAccepted(const GameDetailDto& game) {
    const auto rules = GetParcel<GameRulesDataParcel>(game.Data);
    return rules && !rules->Actions.empty() && rules->Actions.back().Is<AcceptGameAction>();
}

// What there is to tell about the game, if anything. `senderId` is the user who has changed the game.
std::optional<ToastMessage> FindGameNews(const GameDetailDto& game, int senderId) {
    if (game.Status == GameStatus::Rejected || !GameModeExtensions::ShowsTurnToasts(game.GameMode)) return {};
    if (game.IsMultiplayer() && !Service<IMultiplayerService>()->IsMultiplayerEnabled() &&
        !Service<IStreamlineGameModeService>()->IsGameStreamlineMode()) {
        return {};
    }
    const bool isOnTurn = LexaroPlayerServiceHelper::GetIsSelf(game.CurrentPlayerId);
    // Without this, an accepted game in which the player is on turn could be reported below as a
    // played turn or as a new request.
    if (WasJustAccepted(game)) return {};
    const bool isRunning = game.Status == GameStatus::Playing;
    // This comes before the check for played turns, because a game that the opponent has left may
    // well contain turns.
    if (isRunning && isOnTurn && HasLeft(game, senderId)) return ToastMessage::OPPONENT_LEFT;
    const auto rules = GetParcel<GameRulesDataParcel>(game.Data);
    // With a turn count of 3 this is the news. With 0, the game goes on to the checks for a
    // request.
    if (isRunning && isOnTurn && rules && rules->TurnCount() > 0) return ToastMessage::OPPONENT_PLAYED_TURN;
    auto header = GetParcelOrFail<GameHeaderDataParcel>(game.Data);
    // No turn has been played yet.
    if ((isRunning || game.Status == GameStatus::Requested) && isOnTurn) {
        return header->LastGameId.Empty() ? ToastMessage::GAME_REQUEST : ToastMessage::REMATCH_REQUEST;
    }
    // In a tournament, the next game is not a rematch. Only the winner goes on to it.
    const bool isRematched = !header->NextGameId.Empty() && !header->Metadata.Contains("TournamentId");
    // A finished game that already has a successor gives no news, unless it belongs to a
    // tournament.
    return game.IsGameOver() && !isRematched ? std::optional(ToastMessage::GAME_OVER) : std::nullopt;
}

}

// Both toasts must know their player. Toasts from unknown senders therefore never count as equal,
// and aren't merged by QueueGameToast.
bool PlayerToastModel::Equals(const ToastModel& other) const {
    auto* toast = dynamic_cast<const PlayerToastModel*>(&other);
    return toast && LexaroToastModel::Equals(other) && RefPlayer && toast->RefPlayer &&
        RefPlayer->UserId == toast->RefPlayer->UserId;
}

void LexaroToastConfig::Describe(PartFields& f) {
    ToastConfig::Describe(f);
    PART_FIELDS(f, LexaroToastConfig, ToastTypes, ToastPrefabs, SlowConnectionCooldown);
}

LexaroToastService::LexaroToastService() {
    _lasting += DomainEvents::RegisterDomainEventHandler<PopupServiceChangedEvent>(
        [this](auto& e) { OnPopupsChanged(HasOpenDialog(e)); });
    auto killIfInvalid = [this](auto&) {
        if (_toastVM && !Displayed()->IsToastValid()) _toastVM->KillToast();
    };
    _lasting += DomainEvents::RegisterDomainEventHandler<NavigationEvent>(killIfInvalid);
    // The player may have collected the reward that the toast is about.
    _lasting += DomainEvents::RegisterDomainEventHandler<PendingEventRewardsChangedEvent>(killIfInvalid);
    _lasting += DomainEvents::RegisterDomainEventHandler<GameUpdateDomainEvent>([this](auto& e) {
        LogInfo().WithDimension("game_id", e.GameId).Message("Handle(GameUpdatedDomainEvent evt)");
        // The sender is only noted here, and the toast is made when GamesUpdatedEvent arrives. If
        // users 7 and 9 both change a game before that, try_emplace keeps 7.
        if (!LexaroPlayerServiceHelper::GetIsSelf(e.SenderId) && IsOutsideMatch()) {
            _updatedGameSenders.try_emplace(e.GameId, e.SenderId);
        }
    });
    _lasting +=
        DomainEvents::RegisterDomainEventHandler<GamesUpdatedEvent>([this](const GamesUpdatedEvent& e) {
            // A game that occurs in both lists still gives one toast at most, because the first
            // call takes its sender out of the map.
            for (auto& gameId : e.GameIds) ProcessUpdatedGame(gameId);
            for (auto& game : e.GameDtos) {
                if (game) ProcessUpdatedGame(game->GameId);
            }
        });
    _lasting += DomainEvents::RegisterDomainEventHandler<LivePVPIsConnectedChangedEvent>(
        [this](auto& e) { _isPlayingLive = e.IsConnected; });
    _lasting += DomainEvents::RegisterDomainEventHandler<GameNudgeDomainEvent>(
        [this](auto& e) { OnNudge(e.GameId, e.SenderId); });
}

void LexaroToastService::Init() {
    _news.emplace();
    // The config arrives later through the callback. Until then, ShowToast dismisses what it is
    // given.
    _configLoad = Service<IAssetService>()->LoadAsset<LexaroToastConfig>(
        {"LexaroToastConfig", "globals/data/toast.ab"}, [this](auto& config) {
            _config = config;
            Configure(_config);
        });
}

void LexaroToastService::OnTeardown() {
    // Reset before the base class is torn down, so that a dismissal on the way doesn't put the
    // toast back into the queue.
    _isCutShort = false;
    _updatedGameSenders.clear();
    _news.reset();
    ToastService::OnTeardown();
    _config = nullptr;
}

// ---- Which toasts may come, and when ----

bool LexaroToastService::ValidToast(const ToastModel& toast) {
    if (ExplainsBoard(toast)) return true;
    auto type = TypeOf(&toast);
    // Toasts about a slow connection follow their own rule and skip the feature locks.
    if (type == ToastType::SlowConnection) return AdmitSlowConnectionToast(toast);
    Service<ILevelUpService> levels;
    // A toast without a type matches no row, since an empty optional equals none of the types, and
    // so falls under the general lock.
    auto* lock = std::ranges::find_if(ToastLocks, [&](auto& row) { return row.type == type; });
    if (lock == std::end(ToastLocks)) return !levels->CheckFeatureLocked(FeatureLocks::TOASTS);
    return !levels->CheckFeatureLocked(lock->feature) &&
        (lock->inStreamline || !Service<IStreamlineGameModeService>()->IsGameStreamlineMode());
}

// Admitting a toast also starts the cooldown, so this is more than a query: asking again at once
// is normally refused. IgnoreCooldown lifts only the cooldown, not the rule against a second toast
// of this type on display or in the queue.
bool LexaroToastService::AdmitSlowConnectionToast(const ToastModel& toast) {
    if (TypeOf(Displayed().Get()) == ToastType::SlowConnection) return false;
    if (TryGetToast([](auto& other) { return TypeOf(&other) == ToastType::SlowConnection; })) return false;
    DateTime now = Clock::Instance()->DeviceTime();
    // With a cooldown of 60 seconds, a toast after exactly 60 seconds is still refused, and one
    // after 61 is admitted. The first toast has no cooldown to wait for.
    bool isCoolingDown = _lastSlowConnectionToast &&
        (now - *_lastSlowConnectionToast).TotalSeconds() <= _config->SlowConnectionCooldown;
    if (isCoolingDown && !toast.IgnoreCooldown) return false;
    _lastSlowConnectionToast = now;
    return true;
}

// During a match, the player has no time to read about progress and prizes.
bool LexaroToastService::FitsCurrentPlace(const ToastModel& toast) const {
    using enum ToastType;
    const auto type = TypeOf(&toast);
    return IsOutsideMatch() || type == H2H || type == LivePVP || type == SlowConnection ||
        ExplainsBoard(toast);
}

bool LexaroToastService::IsBusy() const {
    return _isPlayingLive || _navigation->IsBusy() || Service<IDeepLinkService>()->HasPending();
}

// ---- The view ----

void LexaroToastService::ShowToast(Ref<ToastModel> toast) {
    // Until the base class is called, Displayed() is the previous toast.
    if (_toastVM && !_toastVM->IsKilled()) _isCutShort = IsUnread();
    // If the old view was killed already, the flag keeps what CutToastShort decided. The old toast
    // has to be put back now, since the next call replaces Displayed().
    RequeueIfCutShort();
    ToastService::ShowToast(toast);
    auto type = TypeOf(toast.Get());
    // The toast may have become invalid while it waited. The flag has just been reset, so this
    // dismissal doesn't queue it again.
    if (!type || !toast->IsToastValid() || !_config || !Main::Instance()) return DismissToast();

    DestroyView();
    size_t index = size_t(std::ranges::find(_config->ToastTypes, *type) - _config->ToastTypes.begin());
    // The two lists run in parallel, and a type's position selects its prefab. A type that isn't
    // listed gets the size of the list as its index and falls back to prefab 0. So does index 3 if
    // there are four types but only three prefabs.
    if (index >= std::min(_config->ToastTypes.size(), _config->ToastPrefabs.size())) {
        LogInfo().Message("LexaroToastService: Sent Unsupported Toast Type");
        index = 0;
    }
    _toastVM =
        _config->ToastPrefabs.at(index)->Instantiate(Main::Instance()->toastCanvas.Get()).Get<ToastVM>();
    _toastVM->Bind(toast);
}

// Needs both a displayed toast and its view. A toast that was neither queued nor urgent may
// disappear unread, so it gives false.
bool LexaroToastService::IsUnread() const {
    const bool mustBeSeen = Displayed()->WasQueued || IsUrgent(*Displayed());
    // The live match feature repeats its own toasts.
    return mustBeSeen && !_toastVM->IsRead() && TypeOf(Displayed().Get()) != ToastType::LivePVP;
}

void LexaroToastService::SetPaused(bool paused) {
    ToastService::SetPaused(paused);
    if (paused) CutToastShort();
}

Connection LexaroToastService::Hold() {
    // The hold is taken first, so that it is already in force when the displayed toast goes.
    auto hold = ToastService::Hold();
    CutToastShort();
    return hold;
}

void LexaroToastService::CutToastShort() {
    if (!_toastVM || _toastVM->IsKilled()) return;
    // These two kinds stay on display in spite of a pause or a hold.
    if (ExplainsBoard(*Displayed()) || IsUrgent(*Displayed())) return;
    // This has to be recorded before the kill, while the view still shows whether the toast was
    // interrupted. RequeueIfCutShort acts on it later.
    _isCutShort = IsUnread();
    _toastVM->KillToast();
}

void LexaroToastService::DismissToast() {
    DestroyView();
    // This must come before the base class's dismissal, because it still needs Displayed().
    RequeueIfCutShort();
    ToastService::DismissToast();
}

void LexaroToastService::RequeueIfCutShort() {
    // Reading the flag also resets it, so one interruption puts a toast back only once.
    if (!std::exchange(_isCutShort, false)) return;
    auto toast = Displayed().As<LexaroToastModel>();
    // A toast with this callback takes care of its own return and isn't queued here.
    if (toast->ToastMissed) return toast->ToastMissed();
    toast->ToastSeen = nullptr;  // has been called already
    QueueToast(toast);
}

void LexaroToastService::DestroyView() {
    if (!_toastVM) return;
    // The pointer is cleared before the node is destroyed, so anything that runs during the
    // destruction finds no view.
    Node& view = *std::exchange(_toastVM, nullptr)->node;
    view.Destroy();
    // Takes the view off the screen at once, even if the node itself goes later.
    view.SetActive(false);
}

// When a dialog opens, a toast that was read ends, and an unread one is only hidden. When no
// dialog is left, the hidden toast comes back, unless it has become invalid in the meantime.
void LexaroToastService::OnPopupsChanged(bool isPlayerAsked) {
    if (!_toastVM) return;
    if (isPlayerAsked) {
        if (_toastVM->IsRead()) {
            _toastVM->KillToast();
        } else {
            _toastVM->HideToast();
        }
    } else if (!Displayed()->IsToastValid()) {
        _toastVM->KillToast();
    } else if (_toastVM->IsHidden() && !_toastVM->IsKilled()) {
        _toastVM->ShowToast();
    }
}

// ---- Toasts about games ----

void LexaroToastService::ProcessUpdatedGame(const Text& gameId) {
    // Taking the entry out uses up the noted change. Updates without an entry, such as those after
    // the player's own moves, end here without a toast.
    auto update = _updatedGameSenders.extract(gameId);
    auto game = update ? Service<IGameDataService>()->GetGameById(gameId) : nullptr;
    if (!game) return;
    int senderId = update.mapped();
    // If the server has started the game, the sender isn't one of the players. Then the toast names the
    // opponent.
    if (!game->Player(senderId)) {
        const auto other = std::ranges::find_if_not(
            game->Players, [](auto& player) { return LexaroPlayerServiceHelper::GetIsSelf(player->UserId); });
        if (other != game->Players.end()) senderId = (*other)->UserId;
    }
    // The toast stays valid only while FindGameNews still gives the same answer. If the player
    // declines a requested game, for example, the answer becomes empty and no longer equals
    // GAME_REQUEST.
    if (auto news = FindGameNews(*game, senderId)) {
        // Before the toast is shown, the player may decline the game, or play on another device.
        QueueGameToast(gameId, senderId, *news, [this, gameId, senderId, news] {
            auto game = Service<IGameDataService>()->GetGameById(gameId);
            return IsOutsideMatch() && game && FindGameNews(*game, senderId) == news;
        });
    }
}

void LexaroToastService::OnNudge(const Text& gameId, int senderId) {
    Service<IGameDataService>()->GetGameFromServer(
        gameId, [self = Weak(this), gameId, senderId](const auto& answer) {
            // By the time the server answers, this service may be gone or the game over. In these
            // cases, and if the request failed, the nudge is dropped.
            if (!self || !answer || !answer->IsSuccess || !answer->Data || answer->Data->IsGameOver()) return;
            self->QueueGameToast(gameId, senderId, ToastMessage::OPPONENT_NUDGED_YOU,
                [gameId] { return IsOwnTurnElsewhere(gameId); });
        });
}

// The toast enters the queue only after the sender has been looked up, because both its text and
// the comparison with waiting toasts need the player.
void LexaroToastService::QueueGameToast(
    const Text& gameId, int senderId, ToastMessage message, Function<bool()> testValid) {
    auto toast = Make<PlayerToastModel>();
    toast->ToastMessage = message;
    toast->Priority = ToastPriorities::H2H_NORMAL;
    toast->RefId = gameId;
    toast->TestValid = std::move(testValid);
    toast->ToastSelected = [gameId] {
        Service<IDeepLinkService>()->GenerateDeepLink(TopLevelRoute::GAME, gameId);
    };
    Service<ILexaroPlayerService>()->GetPlayer(
        senderId, [self = Weak(this), toast](const Ref<LexaroPlayerModel>& sender) {
            if (!self) return;
            toast->RefPlayer = sender;
            toast->MessageParameters = sender ? sender->DisplayName() : "TOAST_SOMEBODY"_text.Localize();
            // The search goes through Equals, so a waiting toast about the same matter and player
            // is found even if its message differs in kind.
            const auto queuedToast =
                self->TryGetToast([&](auto& other) { return toast->Equals(other); }).As<PlayerToastModel>();
            if (!queuedToast) return self->QueueToast(toast);
            // Only the latest news about a match is shown.
            queuedToast->ToastMessage = toast->ToastMessage;
            // The test has to be replaced together with the message. The old one still expects the
            // old news, and would make the updated toast invalid.
            queuedToast->TestValid = std::move(toast->TestValid);
        });
}

}

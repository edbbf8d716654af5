/*
 * Takes the player through one showdown tournament, from the entry to the rewards or an early
 * exit. StartGame sends the join request, and an accepted answer leads to AwaitFirstRound, whose
 * timer creates the state machine. That machine receives this controller, whose Start... overrides
 * begin the phases: they set Model->CurrentState and plan the next step with ScheduleAt. Status
 * polls bring the round times and the list of players into the shared model, and
 * PollEventStatusUpdate ends the tournament if its answer fails or reports the player as out.
 * QuitMatch and the regular ending meet in FinishShowdown, which disposes of everything before it
 * calls _onFinish.
 */
#include "modes/showdown/tournament.h"

#include "base/unicode.h"
#include "framework/mvvm/client_events.h"
#include "framework/mvvm/game_console.h"
#include "framework/mvvm/player_prefs_proxy.h"
#include "framework/shell/api/popups_service.h"
#include "framework/shell/api/teardown_service.h"
#include "match/core/api/dictionary_service.h"
#include "match/core/api/match_events.h"
#include "metagame/api/profile_service.h"
#include "modes/api/records/settings.h"
#include "modes/api/records/showdown_routes.h"
#include "modes/showdown/popups.h"
#include "platform/foundation/common_service_factory.h"
#include "platform/foundation/errors.h"
#include "platform/games/game_queries.h"
#include "platform/network/api/network_health_service.h"
#include "platform/network/harbix_network_request_factory.h"
#include "platform/network/network_service.h"
#include "platform/services/user_service.h"
#include "rules/board/api/lexaro_errors.h"
#include "sdk/ads/api/ads_service.h"
#include "sdk/config/api/config_settings_service.h"

namespace Lexaro {

using Tournament = ShowdownTournamentLobbyController;
using AvatarStatus = ShowdownAvatarModel::Status;
using enum GameplayStates;

// In seconds.
static constexpr double REJOIN_PERIOD_BEFORE_ROUND_START = 4;
// Counted from the arrival of an answer without round times, not from the moment when the request
// was sent.
static constexpr double POLLING_REQUEST_DELAY = 3;
static constexpr double JACKPOT_RESULT_POLLING_DELAY = 1;
// StartTopPlayersState adds this to the next constant: the display is due 6 + 12 = 18 seconds
// before the next preparation, which leaves 12 seconds for the transition.
static constexpr double TIME_DISPLAY_TOP_PLAYERS = 6;
static constexpr double TIME_DISPLAY_ROUND_TRANSITION = 12;
static constexpr double FALLBACK_WAIT_TIME_TO_DISPLAY_TOP_PLAYERS = 2.5;
static constexpr double TIME_DISPLAY_OWN_ELIMINATION = 2;
static constexpr double LONGEST_WAIT_FOR_JACKPOT = 25;

// The two limits count differently. Three retries follow a first poll, so there are up to four
// polls, while MAX_JOINS includes the first attempt.
static constexpr int POLLING_REQUEST_MAX_RETRIES = 3, MAX_JOINS = 3;

// Lets the log calls pass the error of an answer that has none, such as a successful answer whose
// game has no playable round.
static Text MessageOf(const Ref<Error>& error) {
    return error ? error->Message : Text();
}

// Returns the showdown's part of the game's record, or null if it contains no round that can be played.
static Ref<ShowdownDataParcel> ShowdownParcelOf(const Ref<GameDetailDto>& game) {
    auto parcel = game ? GetParcel<ShowdownDataParcel>(game->Data) : nullptr;
    return parcel && parcel->Round && parcel->Round->Level ? parcel : nullptr;
}

// Success alone isn't enough: the player must be In and the game must have a level to play. Games
// pass this check before they are stored in the model, and StartGoalPresentation relies on that.
static bool AdmitsPlayer(const ResponseOf<ShowdownPlayerEventResponse>& answer) {
    return answer.IsSuccess && answer.Data && answer.Data->Status == ShowdownPlayerStatus::In &&
        ShowdownParcelOf(answer.Data->Game);
}

// The members are built in the order of their declaration in the class, not of this list. Model
// and AvatarMatrix must therefore stay declared before EmoteController, which uses both. Its
// lambda holds the model itself, so it doesn't depend on this controller.
Tournament::ShowdownTournamentLobbyController(
    Ref<ShowdownEventModel> event, GameLocale language, Function<void(Ending)> onFinish)
    : Model(Make<ShowdownTournamentLobbyModel>(event)),
      GameplayController(Make<ShowdownGameplayController>(Model->GameplayModel)),
      EmoteController(Make<ShowdownEmoteController>(
          event->EventId, AvatarMatrix, [model = Model] { return Text(EnumName(model->CurrentState)); })),
      _network(event->EventId),
      _rewards(event),
      _onFinish(std::move(onFinish)) {
    Model->SelectedLanguage = language;
    Model->PlayerGems = Service<ILexaroProfileService>()->Self()->Gems;
    Service<IDictionaryService>()->PreloadDictionary(language);
    AddConsoleCommands();
}

// The parameters are taken by value because they must live in the coroutine while it waits. The
// condition is "at or after", so a time that has already passed doesn't block the call.
static Routine CallAt(DateTime time, Function<void()> call) {
    co_await Until([time] { return ShowdownNow() >= time; });
    call();
}

// Once the tournament is over, an empty handle is returned and nothing is started, so a late
// callback can't bring a timer back after Dispose.
RoutineHandle Tournament::ScheduleAt(DateTime time, Function<void()> call) {
    return _isOver ? RoutineHandle() : _routines.Start(CallAt(time, std::move(call)));
}

// ---- Joining ----

static Text LastTournamentKey() {
    return PlayerKey("showdown-last-tournament");
}

// A missing shard counts as 0, just as in OnJoined, which stores the id. Both places must build it
// in the same way, or a player who returns isn't recognised.
bool Tournament::WasPlayedHere(const ShowdownPlayerEventResponse& data) {
    return PlayerPrefsProxy::GetString(LastTournamentKey()) ==
        ShowdownTournamentId(data.EventId, data.Shard.value_or(0));
}

// Also called again by OnJoinFailed with the same cost, so the counter covers the first attempt
// and the repeated ones.
void Tournament::StartGame(Ref<LineItemAdjustmentDto> entryCost) {
    ++_joinAttempts;
    // The callback has its own copy of the network module, because it may have to forfeit after
    // this controller is gone.
    _joinRequest = _network.JoinEvent(Model->SelectedLanguage, entryCost,
        [self = Weak(this), network = _network, entryCost](const PlayerAnswer& answer) {
            // Cleared before the answer is handled, since handling it can lead to Dispose, which
            // would otherwise find a request that has already been answered.
            if (self) self->_joinRequest = nullptr;
            if (self && !self->_isOver) {
                if (AdmitsPlayer(*answer)) {
                    self->OnJoined(*answer->Data);
                } else {
                    self->OnJoinFailed(answer->Error, entryCost);
                }
            } else if (answer->IsSuccess) {
                network.SendForfeitRequest();  // the player has left before the answer arrived
            }
        });
}

// Two errors can be cured: the acknowledgement or the forfeit is sent first, and the join is
// repeated from its callback. Any other error, or too many attempts, ends the tournament as
// Refused.
void Tournament::OnJoinFailed(const Ref<Error>& error, const Ref<LineItemAdjustmentDto>& entryCost) {
    using namespace LexaroErrors::Showdown;
    // After the third join _joinAttempts is 3, and 3 < 3 is false, so even a curable error is then
    // final.
    const bool mayRetry = _joinAttempts < MAX_JOINS;
    auto retry = UnlessOver([this, entryCost](auto&) { StartGame(entryCost); });
    if (mayRetry && NoPlayerDataFound.Is(error)) return _network.SendAck(retry);
    if (mayRetry && PlayerAlreadyAddedToShowdownEvent.Is(error)) return _network.SendForfeitRequest(retry);
    Log::Error("Showdown join event unhandled response error", {{"error", MessageOf(error)}});
    FinishShowdown(Ending::Refused);
}

// Stores what the server has assigned to the player, connects the channel and the events, and then
// waits for the first round. The checks of AdmitsPlayer have already been passed.
void Tournament::OnJoined(const ShowdownPlayerEventResponse& data) {
    // The start of the first round is calculated from this time, so it is checked before anything
    // is stored or subscribed.
    if (!data.TournamentWaitExpirationTime) {
        Log::Error("Cant enter preparation state because TournamentWaitExpirationTime returned null");
        return QuitMatchAfterBeingKicked();
    }
    const Text tournamentId = ShowdownTournamentId(data.EventId, data.Shard.value_or(0));
    Model->AvailableBuybacks = data.BuyBacksAvailable;
    Model->Shard = data.Shard;
    _channel.JoinTournament(data.PusherChannel);
    AvatarMatrix.Init(tournamentId, Service<ILexaroProfileService>()->Self());
    _tournamentId = tournamentId;
    SubscribeToEvents(_tournamentId);
    // Kept on the device so that WasPlayedHere can recognise this tournament after a restart.
    PlayerPrefsProxy::PutString(LastTournamentKey(), tournamentId);
    // The join answer starts the wait at once. The answer to GetPlayerEventInfo then goes through
    // the same method and replaces the game and the timer with newer values.
    AwaitFirstRound(data);
    GetPlayerEventInfo();
    GameDtoReadyEvent::Raise(GameMode::SHOWDOWN, GameType::LEXARO, /*IsMultiplayer=*/false);
}

// Does nothing once the first round has begun.
void Tournament::AwaitFirstRound(const ShowdownPlayerEventResponse& data) {
    // The state machine exists from the first round on, so its presence shows that the wait is
    // over. A late answer must not put the model back into PREPARATION.
    if (_stateMachine || !data.TournamentWaitExpirationTime) return;
    Model->Game = data.Game;
    // If the wait expires at 12:00:00 and DelayAfterWaitTime is 5, the first round is due at
    // 12:00:05.
    Model->CurrentStateTimer =
        data.TournamentWaitExpirationTime->AddSeconds(Model->Event->DelayAfterWaitTime);
    Model->SetCurrentState(PREPARATION);
    // This method can run more than once. Without the stop, the earlier timer would also fire and
    // create the state machine a second time or too early.
    _firstRoundTimer.Stop();
    _firstRoundTimer =
        ScheduleAt(*Model->CurrentStateTimer, [this] { _stateMachine.emplace(*Model, *this); });
    PollEventStatusUpdate();
}

// Runs after joining and after the console command that starts the event. An answer that doesn't
// admit the player ends the tournament as Kicked.
void Tournament::GetPlayerEventInfo() {
    _network.GetPlayerEventInfo(UnlessOver([this](const PlayerAnswer& answer) {
        if (AdmitsPlayer(*answer)) return AwaitFirstRound(*answer->Data);
        Log::Error("Showdown GetPlayerEventInfo failed", {{"Error", MessageOf(answer->Error)}});
        // The server says that the feature is off, so the settings on this device are loaded again
        // by force before the player is sent out.
        if (answer->Error && answer->Error->ErrorCode == LexaroErrors::General::FeatureNotEnabled.ErrorCode) {
            Service<IConfigSettingsService>()->RefreshSettings(
                /*callback=*/nullptr, NetworkRequestPriority::High, /*forceRefresh=*/true);
        }
        QuitMatchAfterBeingKicked();
    }));
}

// The handlers share _connections. The elimination and the jackpot phase clear it, so from then on
// none of these events can change or end the tournament.
void Tournament::SubscribeToEvents(const Text& tournamentId) {
    _connections += GameplayController->TargetReached.Connect(
        [this] { AvatarMatrix.SetOwnStatus(AvatarStatus::WINNER); });
    _connections += GameplayController->ResultConfirmed.Connect([this] {
        if (Model->CurrentState == SPECTATOR) PollEventStatusUpdate();  // the round may end earlier now
    });
    // The poll does more than refresh the data: its answer also closes the popup about the lost
    // connection.
    _connections += DomainEvents::RegisterDomainEventHandler<NetworkHealthEvent>([this](auto& health) {
        if (health.IsReachable()) PollEventStatusUpdate();
    });
    // Both ids are compared, because the event may concern another player or another tournament.
    _connections += DomainEvents::RegisterDomainEventHandler<ShowdownPlayerEliminatedEvent>(
        [this, tournamentId](auto& out) {
            if (out.TournamentId == tournamentId && out.UserId == OwnUserId()) QuitMatchAfterBeingKicked();
        });
    _connections += DomainEvents::RegisterDomainEventHandler<LexaroProfileEvent>([this](auto& changed) {
        // Profile events without a change in the player's own gems are dropped, which avoids
        // needless updates of the screen.
        if (!changed.Model->IsSelf() || Model->PlayerGems == changed.Model->Gems) return;
        Model->PlayerGems = changed.Model->Gems;
        Model->RaiseChange();
    });
    _connections += DomainEvents::RegisterDomainEventHandler<ApplicationQuitEvent>([this](auto&) {
        ShowdownAnalytics::ConnectivityIssue(
            Model->Event->EventId, RoundNumber(), DisconnectionType::KILLAPP);
        Dispose();  // otherwise, the screen would also report that the player has quit
    });
}

// ---- The server's view ----

void Tournament::RequestStatus(ShowdownNetworkModule::Callback<Status> callback) {
    // Numbers the request so that its answer can be recognised. If requests 4 and 5 are both on
    // their way, the answer to 4 is dropped because _pollCount is already 5.
    const int requestNumber = ++_pollCount;
    _network.GetStatusEventInfo(UnlessOver(
        [this, requestNumber, callback = std::move(callback)](const Ref<ResponseOf<Status>>& answer) {
            // Comes before the error check, so an outdated answer isn't even logged.
            if (requestNumber != _pollCount) return;
            if (answer->Error) {
                Log::Error("Failed to get event status",
                    {{"event_id", Model->Event->EventId}, {"error", answer->Error->Message}});
            }
            // Failed answers are passed on as well. Each caller must check IsSuccess and Data
            // itself, and the two callers treat a failure differently.
            callback(answer);
        }));
}

// If another poll begins before the answer arrives, `onSuccess` is called with the answer to that one.
void Tournament::PollEventStatusUpdate(Function<void(const Status&)> onSuccess) {
    // A poll without a callback leaves a waiting one in place, while a poll with a callback
    // replaces it. Thus a poll caused by a network event doesn't lose the step that
    // DisplayTopPlayers or CheckRoundTimes waits for.
    if (onSuccess) _onNextStatus = std::move(onSuccess);
    RequestStatus([this](auto& answer) {
        // Even a failed answer removes the popup. The field is emptied first, so that
        // TryDisplayLostConnectionPopup can open a new one later.
        if (auto popup = std::exchange(_networkErrorPopup, nullptr)) popup->DestroyPopup();
        if (!answer->IsSuccess || !answer->Data) return QuitMatchAfterBeingKicked();
        // Only an entry that says Out counts. A list without the player, or an empty one, doesn't
        // end the tournament.
        const bool isOut = std::ranges::any_of(answer->Data->CurrentPlayers, [](auto& player) {
            return player->PlayerId == OwnUserId() && player->Status == ShowdownPlayerStatus::Out;
        });
        if (isOut) return QuitMatchAfterBeingKicked();
        ProcessEventStatusUpdateResponse(*answer->Data);
        // The callback is taken out before it is called, so it runs once and may register a
        // successor. It comes after the update because it reads the round times and players from
        // the model.
        if (auto callback = std::exchange(_onNextStatus, nullptr)) callback(*answer->Data);
    });
}

void Tournament::ProcessEventStatusUpdateResponse(const Status& status) {
    // An empty list means that the server has no times yet, so the known ones are kept. This must
    // precede AdoptEarlyEnd, which reads them.
    if (!status.Rounds.empty()) Model->GameplayModel->Rounds = status.Rounds;
    if (Model->CurrentState == SPECTATOR) AdoptEarlyEnd();
    AvatarMatrix.PlayerMatrixUpdate(status.CurrentPlayers);
    Model->TopPlayersModel->Hydrate(status);
}

// The server ends the round soon after the player has reached the target.
void Tournament::AdoptEarlyEnd() {
    auto& round = *Model->GameplayModel;
    auto* times = round.GetRoundTimes(RoundNumber());
    // Without a running timer or a known end there is nothing to shorten.
    if (!round.Timer || !times || !times->EndTime) return;
    // The minimum lets the end move only forward to an earlier time. With a timer of 12:03:00, a
    // server time of 12:02:40 is adopted, but 12:03:10 changes nothing.
    round.Timer = std::min(*round.Timer, *times->EndTime);
    Model->CurrentStateTimer = round.Timer;
}

// Repeats the request until the server has sent the times of the rounds.
void Tournament::CheckRoundTimes(int retriesLeft) {
    // The number travels through the calls: starting at 3, polls are made with 3, 2, 1 and 0
    // retries left, and the last one logs an error. The tournament goes on without the times, and
    // the phases that need them have to cope.
    PollEventStatusUpdate([this, retriesLeft](const Status& status) {
        if (!status.Rounds.empty()) return;
        if (retriesLeft == 0) return Log::Error("Cannot retrieve list of Round Times");
        ScheduleAt(ShowdownNow().AddSeconds(POLLING_REQUEST_DELAY),
            [this, retriesLeft] { CheckRoundTimes(retriesLeft - 1); });
    });
}

// If the next round starts at 12:10:00 and RoundPreparationSeconds is 5, the result is 12:09:55.
// It is empty if the round isn't listed, as after the last one, or has no start time.
std::optional<DateTime> Tournament::GetNextRoundStartTime() const {
    auto* next = Model->GameplayModel->GetRoundTimes(RoundNumber() + 1);
    return next && next->StartTime
        ? std::optional(next->StartTime->AddSeconds(-Model->Event->RoundPreparationSeconds))
        : std::nullopt;
}

void Tournament::TryDisplayLostConnectionPopup() {
    // Keeps the popup from being opened twice. Later polls close it when they are answered.
    if (_networkErrorPopup || NetworkHealthHelper::IsServerReachable()) return;
    auto config = ShowdownDisconnectionPopup::Config::NoConnection(
        UnlessOver([this] { QuitMatch(DisconnectionType::BAD_CONNECTION); }));
    Service<IPopupsService>()->OpenPopup(
        config, /*forceNew=*/false, UnlessOver([this](PopupContent* popup) { _networkErrorPopup = popup; }));
}

// ---- A round ----

void Tournament::StartGoalPresentation() {
    Service<IPopupsService>()->DestroyAllPopups(TournamentPopup.Get());
    // The routine may still be ShowEliminations from the previous round, which would clean up the
    // new avatars and set WAITING_NEXT_ROUND over the new state.
    _avatarSweep.Stop();
    AvatarMatrix.CleanupPlayers();
    auto& gameplay = *Model->GameplayModel;
    // Not checked for null, so this phase must begin only while Model->Game is set.
    // StartRoundTransitionState clears the game, and JoinNextRound sets it again with one that has
    // passed AdmitsPlayer.
    const auto parcel = ShowdownParcelOf(Model->Game);
    // Must be set before the calls of RoundNumber() below, which read it.
    gameplay.CurrentRound = parcel->Round->RoundIndex;
    gameplay.CurrentPlayers = int(parcel->Players.size());
    Model->Level = parcel->Round->Level;
    Model->CurrentStateTimer = ShowdownNow().AddSeconds(gameplay.GoalPresentationDuration);
    // With a presentation of 5 seconds from 12:00:00 and a round start at 12:00:03, the goal is
    // shown for 3 seconds. If the times aren't known yet, the full duration applies.
    if (auto* times = gameplay.GetRoundTimes(RoundNumber()); times && times->StartTime) {
        // A player who joins late sees the goal for a shorter time.
        Model->CurrentStateTimer = std::min(*Model->CurrentStateTimer, *times->StartTime);
    }
    ScheduleAt(*Model->CurrentStateTimer, [this] { StartRound(); });
    CheckRoundTimes(POLLING_REQUEST_MAX_RETRIES);
    Model->SetCurrentState(GOAL_PRESENTATION);
}

// The model enters PLAYING only when the gameplay controller reports that the round has started. A
// failed start ends the tournament as Kicked.
void Tournament::StartRound() {
    _avatarSweep = _routines.Start(AvatarMatrix.StartRound());
    GameplayController->StartRound(Model->Game, [this](bool started) {
        if (!started) return QuitMatchAfterBeingKicked();
        Model->CurrentStateTimer.reset();
        Model->TopPlayersModel->InitRound(RoundNumber(), Model->GameplayModel->IsJackpotRound());
        Model->SetCurrentState(PLAYING);
    });
}

// The timer returns through AdoptEarlyEnd, which acts only in this state. The poll for it is made
// when the result has been confirmed or the server becomes reachable again.
void Tournament::StartSpectatorState() {
    Model->CurrentStateTimer.reset();  // until the server has said how soon the round ends now
    Model->SetCurrentState(SPECTATOR);
    TryDisplayLostConnectionPopup();
}

// Works backwards from the next preparation. If that begins at 12:05:00, the status is requested
// at 12:04:42, the players are shown until about 12:04:48, and 12 seconds remain for the
// eliminations.
void Tournament::StartTopPlayersState() {
    AvatarMatrix.FinishRound();
    const auto next = GetNextRoundStartTime();
    const DateTime due = next ? next->AddSeconds(-TIME_DISPLAY_TOP_PLAYERS - TIME_DISPLAY_ROUND_TRANSITION)
                              : ShowdownNow().AddSeconds(FALLBACK_WAIT_TIME_TO_DISPLAY_TOP_PLAYERS);
    // The display waits for the answer to this poll, so that it shows the ranking of the finished
    // round.
    ScheduleAt(due, [this] { PollEventStatusUpdate([this](auto&) { DisplayTopPlayers(); }); });
    Model->CurrentStateTimer.reset();
    Model->SetCurrentState(TOP_PLAYERS);
    TryDisplayLostConnectionPopup();
}

void Tournament::DisplayTopPlayers() {
    Model->TopPlayersModel->StartTopPlayersDisplay(
        Service<ILexaroProfileService>()->Self(), GameplayController->WordHighScore());
    const DateTime end = ShowdownNow().AddSeconds(TIME_DISPLAY_TOP_PLAYERS);
    // The display normally lasts 6 seconds, but stops when the next preparation begins: started at
    // 12:04:57 with preparation at 12:05:00, it lasts 3 seconds. An unknown start leaves the full
    // 6 seconds.
    ScheduleAt(std::min(end, GetNextRoundStartTime().value_or(end)), [topPlayers = Model->TopPlayersModel] {
        topPlayers->TopPlayersAnimationFinished = true;
        topPlayers->RaiseChange();
    });
}

void Tournament::StartRoundTransitionState() {
    // The old game must go, so that a game in the model again means that the next round has been
    // joined.
    Model->Game = nullptr;
    Model->CurrentStateTimer = GetNextRoundStartTime();
    if (!Model->CurrentStateTimer) {
        Log::Warn(
            "Cant continue because Next round start time info in GameplayController Rounds list is null");
        return QuitMatchAfterBeingKicked();
    }
    // The 4 seconds are counted from the start of the preparation, not of the round itself: with
    // preparation at 12:05:00 the player joins at 12:04:56.
    ScheduleAt(
        Model->CurrentStateTimer->AddSeconds(-REJOIN_PERIOD_BEFORE_ROUND_START), [this] { JoinNextRound(); });
    ScheduleAt(*Model->CurrentStateTimer, [this] {
        Model->CurrentStateTimer.reset();
        Model->RaiseChange();
    });
    // Set before the routine starts, because ShowEliminations ends by setting WAITING_NEXT_ROUND,
    // which would otherwise be overwritten.
    Model->SetCurrentState(PLAYER_ELIMINATION);
    _avatarSweep = _routines.Start(ShowEliminations());
}

// Waits until the transition is complete before it removes avatars, so the eliminated players stay
// visible while they are being marked.
Routine Tournament::ShowEliminations() {
    co_await AvatarMatrix.ProcessEliminationTransition([this] { EliminationsMarked.Raise(); });
    AvatarMatrix.CleanupPlayers();
    const bool isProfileViewEnabled = Settings::ShowdownProfileViewEnabled();
    if (isProfileViewEnabled && AvatarMatrix.CanSwitchToProfileView()) AvatarMatrix.SwitchToProfileView();
    Model->SetCurrentState(WAITING_NEXT_ROUND);
}

void Tournament::JoinNextRound() {
    // CurrentRoundBuybackPurchased has three values: empty while nothing is decided, true if
    // bought and false if declined. Only true sends a price.
    const auto buybackCost = Model->CurrentRoundBuybackPurchased == true ? GetBuybackCost() : nullptr;
    // The server expects the number of the lost round if the player buys it back.
    const int round = RoundNumber() + (buybackCost ? 0 : 1);
    // With round 2 just finished, a player who goes on normally asks for round 3, and one who has
    // bought back asks for round 2 together with the price.
    _network.JoinRound(
        Model->SelectedLanguage, round, buybackCost, UnlessOver([this](const PlayerAnswer& answer) {
            if (!AdmitsPlayer(*answer)) {
                Log::Error("Failed to Join Round",
                    {{"event_id", Model->Event->EventId}, {"error", MessageOf(answer->Error)}});
                return QuitMatchAfterBeingKicked();
            }
            Model->Game = answer->Data->Game;
            // Emptied for the next lost round. OnBuybackDecided ignores a decision as long as a
            // value is present.
            Model->CurrentRoundBuybackPurchased.reset();
            Model->RaiseChange();
        }));
}

// ---- A lost round ----

Ref<LineItemAdjustmentDto> Tournament::GetBuybackCost() const {
    return MakeLineItem(Model->Round()->BuybackCost->Key, Model->Round()->BuybackCost->Amount);
}

// Offers the buyback until a fixed moment. The player's answer and the timer both lead to
// OnBuybackDecided.
void Tournament::StartBuybackFlow() {
    Service<IPopupsService>()->DestroyAllPopups(TournamentPopup.Get());
    AvatarMatrix.FinishRound();
    const DateTime phaseEnd =
        ShowdownNow().AddSeconds(Model->Event->BuyBackAndTopPlayersPhaseDurationSeconds);
    // The offer must not run into the next preparation. If the phase would last until 12:04:55 but
    // the preparation begins at 12:04:50, it ends at 12:04:50.
    const DateTime end = std::min(phaseEnd, GetNextRoundStartTime().value_or(phaseEnd));
    // With no time left, the offer counts as declined and no popup opens.
    if (end <= ShowdownNow()) return OnBuybackDecided(false);
    PollEventStatusUpdate();
    auto config = Make<ShowdownBuybackPopup::Config>();
    config->CurrentCommodityAmount =
        Service<ILexaroProfileService>()->GetInventory(Model->Round()->BuybackCost->Key);
    config->Cost = Model->Round()->BuybackCost->Amount;
    // With a target of 500 and a score of 430, the popup shows 70 missing points.
    config->MissingPoints = Model->GameplayModel->TargetScore - Model->GameplayModel->Score;
    config->OfferEnd = end;
    auto offerTimer = ScheduleAt(end, [this] {
        Service<IPopupsService>()->DestroyAllPopups(TournamentPopup.Get());
        OnBuybackDecided(false);
    });
    config->OnDecided = UnlessOver([this, offerTimer](bool accepts) {
        // Stops the timer before the decision is handled, so that it can't close later popups. The
        // copy is needed because the captured handle is const inside this lambda.
        RoutineHandle(offerTimer).Stop();
        OnBuybackDecided(accepts);
    });
    Service<IPopupsService>()->OpenPopup(config);
}

// Takes the price only on this device. The server takes it when the player joins the next round.
void Tournament::OnBuybackDecided(bool accepts) {
    // Tests whether a decision exists, not whether it is true. A second call therefore can't
    // charge the price or send the refusal again, even after a refusal.
    if (Model->CurrentRoundBuybackPurchased) return;
    Model->CurrentRoundBuybackPurchased = accepts;
    if (accepts) {
        --Model->AvailableBuybacks;
        const auto cost = GetBuybackCost();
        DomainEvents::Raise(LocalInventoryEvent{.Debits = {{cost->CommodityKey, cost->Quantity}}});
    } else {
        // A refusal is reported at once, while an acceptance reaches the server later, as the cost
        // in JoinNextRound.
        _network.DeclineBuyback();
    }
    Model->RaiseChange();
}

void Tournament::StartEliminationFlow() {
    // Must come first: the server's event about this same elimination would otherwise end the
    // tournament as Kicked before the player has seen the popup.
    _connections.Clear();
    ++_pollCount;  // an answer that is still on its way no longer counts
    AvatarMatrix.SetOwnStatus(AvatarStatus::ELIMINATED);
    Model->CurrentStateTimer.reset();
    Model->SetCurrentState(OWN_ELIMINATION);
    ScheduleAt(ShowdownNow().AddSeconds(TIME_DISPLAY_OWN_ELIMINATION), [this] {
        auto onDismissed = UnlessOver([this] {
            Model->OwnEliminationDismissed = true;
            Model->RaiseChange();
        });
        // The popup gets the round index plus one, so index 2 is passed as 3.
        Service<IPopupsService>()->OpenPopup(
            Make<ShowdownPlayerEliminatedPopup::Config>(onDismissed, RoundNumber() + 1));
    });
}

// ---- The end ----

void Tournament::StartJackpotTopPlayersState() {
    // The server's elimination event must not interrupt the final sequence, so the handlers are
    // removed before polling begins.
    _connections.Clear();
    AvatarMatrix.FinishRound();
    Model->SetCurrentState(TOP_PLAYERS);
    JackpotPollEventStatusUpdate();
    // The time limit and the poll both call ShowJackpotResult, which does nothing if the players
    // are already loaded.
    ScheduleAt(ShowdownNow().AddSeconds(LONGEST_WAIT_FOR_JACKPOT), [this] { ShowJackpotResult(); });
    auto onAnnounced = UnlessOver([this] {
        // There may be no winner in the model when the sequence ends. The player is then treated
        // as not having won.
        const auto winner = Model->TopPlayersModel->Winner();
        StartRewards(winner && winner->IsSelf());
    });
    Service<IPopupsService>()->OpenPopup(
        Make<ShowdownJackpotFinalSequencePopup::Config>(std::move(onAnnounced), Model->TopPlayersModel));
}

// Unlike PollEventStatusUpdate, a failed answer doesn't end the tournament here. The request is
// repeated one second after each unusable answer, until the top players are loaded.
void Tournament::JackpotPollEventStatusUpdate() {
    RequestStatus([this](auto& answer) {
        // A status can arrive before the round has been processed, and its ranking isn't final. An
        // empty list of players is refused too.
        if (answer->IsSuccess && answer->Data && answer->Data->CurrentRoundHasBeenProcessed &&
            !answer->Data->CurrentPlayers.empty()) {
            ProcessEventStatusUpdateResponse(*answer->Data);
            ShowJackpotResult();
        } else if (!Model->TopPlayersModel->IsLoaded) {
            ScheduleAt(ShowdownNow().AddSeconds(JACKPOT_RESULT_POLLING_DELAY),
                [this] { JackpotPollEventStatusUpdate(); });
        }
    });
}

// If no result has arrived in time, the player goes on without seeing the best players. The server knows what
// the player has won.
void Tournament::ShowJackpotResult() {
    if (!Model->TopPlayersModel->IsLoaded) Model->TopPlayersModel->StartJackpotTopPlayersDisplay();
}

void Tournament::StartRewards(bool isWinner) {
    Model->SetCurrentState(REWARDS);
    // The index equals the number of rounds completed before this one. At index 4 the winner has
    // completed 5 rounds and the others 4.
    const int roundsCompleted = RoundNumber() + (isWinner ? 1 : 0);
    _rewards.StartGetRewardsFlow(roundsCompleted, AdvertDetails(), UnlessOver([this] {
        Model->TournamentRewardsClaimed = true;
        Model->RaiseChange();
    }));
}

OrderedMap<Text, Text> Tournament::AdvertDetails() const {
    return {
        {"showdown_room_id", _tournamentId.Or("null")}, {"showdown_level_order", Concat(RoundNumber() + 1)}};
}

void Tournament::StartInterstitialFlow() {
    // The result passed to the callback is ignored, so the tournament ends in the same way
    // whatever the ads service reports.
    Service<IAdsService>()->ShowInterstitial({AdsPlacement::SHOWDOWN_END_INTERSTITIAL, AdvertDetails()},
        UnlessOver([this](bool) { FinishShowdown(Ending::Regular); }));
}

void Tournament::QuitMatch(DisconnectionType type, Ending ending) {
    // Several callbacks may want to quit at the same time. Only the first one reports and
    // finishes.
    if (_isOver) return;
    // The shard is known only after OnJoined. Before that, the callback in StartGame sends the
    // forfeit if the join still succeeds.
    if (Model->Shard) _network.SendForfeitRequest();
    ShowdownAnalytics::ConnectivityIssue(Model->Event->EventId, RoundNumber(), type);
    FinishShowdown(ending);
}

// Loads the inventory again. This device has already taken the price of the entry, the boosts and a buyback,
// but the server has taken only what it has been told about.
void Tournament::FinishShowdown(Ending ending) {
    // Everything is stopped before _onFinish runs, and _onFinish comes last, so its receiver finds
    // a tournament that is already over.
    Dispose();
    Service<ILexaroProfileService>()->RefreshInventory();
    _onFinish(ending);
}

// If the client is offline, the request to enter hasn't reached the server. It is withdrawn, so that the
// player doesn't pay when the connection is back. Otherwise the server will answer it, and JoinEvent then
// forfeits the tournament.
void Tournament::Dispose() {
    // Set first, so that callbacks set off by the steps below find the tournament over and neither
    // act nor start new timers.
    _isOver = true;
    if (auto joinRequest = std::exchange(_joinRequest, nullptr);
        joinRequest && !Service<NetworkService>()->IsOnline()) {
        joinRequest->Cancel();
    }
    // Empty if the player leaves before the first round.
    if (_stateMachine) _stateMachine->Stop();
    _routines.StopAll();
    _connections.Clear();
    _commands.Clear();
    _channel.LeaveTournament();
    GameplayController->Stop();
    AvatarMatrix.Dispose();
    EmoteController->Dispose();
}

// ---- For developers ----

// The server accepts the results of these commands only if its setting "showdown-debug-enabled" is on.
void Tournament::AddConsoleCommands() {
    // The commands have their own list, because _connections is cleared in the elimination and
    // jackpot phases while the commands stay until Dispose.
    auto add = [this](const char* name, auto command, const char* description) {
        _commands += GameConsole::AddCallback(Concat("showdown-", name), command, description);
    };
    auto post = [](const char* action, TypedRequest<void> request, Action<> onSuccess) {
        Service<INetworkRequestService>()->SendNetworkRequest(
            std::move(request), [action, onSuccess](const Ref<Response>& answer) {
                if (answer->IsSuccess) return onSuccess();
                Log::Error(Concat("[SHOWDOWN RESPONSE] Could not ", ToUpper(action),
                               " showdown event, RESPONSE ERROR: "),
                    {{"error", MessageOf(answer->Error)}});
            });
    };
    const int eventId = Model->Event->EventId;
    auto endJackpotWith = [=, this](OpponentsResult result) {
        // Does nothing outside the jackpot round. JackpotCheat is switched on only after the
        // server has accepted the request, so that both sides expect the same result.
        return [=, this] {
            if (!Model->GameplayModel->IsJackpotRound()) return;
            auto request = Make<ShowdownDebugOpponentsScoreRequest>();
            request->ExpectedResult = result;
            request->PlayerScore = ShowdownGameplayController::JACKPOT_CHEAT_SCORE;
            post("opponents-score", Api::DebugShowdownScore(request, eventId),
                UnlessOver([this] { GameplayController->JackpotCheat = true; }));
        };
    };
    auto openPopup = [](Ref<PopupConfig> config) {
        return [config] { Service<IPopupsService>()->OpenPopup(config); };
    };
    // The flag stays on for the following rounds, and the present round is won at once. The
    // command "autowin-pause" only clears the flag.
    add(
        "autowin",
        [this] {
            GameplayController->AutoWin = true;
            GameplayController->WinRound();
        },
        "Win rounds until the jackpot round");
    add("autowin-pause", [this] { GameplayController->AutoWin = false; }, "Deactivates Autocomplete");
    add("win-round", [this] { GameplayController->WinRound(); }, "Win the current showdown round");
    add("win-jackpot", endJackpotWith(OpponentsResult::WIN), "Win the jackpot round");
    add("lose-jackpot", endJackpotWith(OpponentsResult::LOSE), "Lose the jackpot round");
    add("tie-jackpot", endJackpotWith(OpponentsResult::TIE), "Tie the jackpot round");
    // After the forced start the player's data is requested again, and AwaitFirstRound replaces
    // the running timer with the new time.
    add(
        "start-event",
        [=, this] {
            post("start", Api::DebugShowdownStart(eventId), UnlessOver([this] { GetPlayerEventInfo(); }));
        },
        "Forces the start of the event");
    // The answer is handled without UnlessOver and without this controller, so the teardown
    // happens even if the tournament has ended in the meantime.
    add(
        "reset-event",
        [=] {
            post("reset", Api::DebugShowdownReset(eventId), [] {
                Service<ITeardownService>()->Teardown(
                    "From command \"showdown-reset-event\"", /*clearDiskCache=*/true);
            });
        },
        "Resets the showdown event (requires restart)");
    add("popup-connection-error", openPopup(ShowdownDisconnectionPopup::Config::KickedFromTournament()),
        "Connection error popup");
    add("popup-reconnection", openPopup(ShowdownDisconnectionPopup::Config::NoConnection(nullptr)),
        "Reconnection popup");
    add(
        "profile-view",
        [this] {
            // A running sweep would go on changing the avatars after the switch.
            _avatarSweep.Stop();
            AvatarMatrix.SwitchToProfileView();
        },
        "Profile view");
    add(
        "tournament-id",
        [this] {
            if (Model->Shard) {
                Log::Error("Showdown Tournament Id",
                    {{"TournamentId", ShowdownTournamentId(Model->Event->EventId, *Model->Shard)}});
            }
        },
        "Tournament Id");
}

}

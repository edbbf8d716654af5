/*
 * Sends the showdown's requests to the server, keeps one push-channel subscription and publishes
 * analytics events. Requests whose typed answer matters pass through QueueRequest into the
 * NetworkService queue, while SendNotice hands requests without answer data straight to
 * INetworkRequestService. Joining an event and joining a round share one builder and differ in
 * start mode, round index and cost. The channel part shares a small record with the subscription's
 * callback, so that leaving and confirmation may happen in either order.
 */
#include "modes/showdown/network.h"

#include "modes/api/records/showdown_routes.h"
#include "modes/showdown/event_model.h"
#include "platform/games/game_queries.h"
#include "platform/network/api/pusher_service.h"
#include "platform/network/harbix_network_request_factory.h"
#include "sdk/analytics/api/analytics_module.h"
#include "sdk/analytics/api/framework_events.h"

namespace Lexaro {

// Attaches the callback first and then queues the request. The returned object is the queued one,
// so a caller can keep hold of it while it is pending; callers that don't need it just drop it.
template <class R>
static Ref<NetworkRequest> QueueRequest(
    TypedRequest<R> request, ShowdownNetworkModule::Callback<R> callback) {
    auto queuedRequest = Service<INetworkRequestService>()->CreateNetworkRequest(
        std::move(request), [callback = std::move(callback)](const auto& answer) {
            // The check is needed because SendForfeitRequest passes a null callback through Claim
            // by default.
            if (callback) callback(answer);
        });
    Service<NetworkService>()->QueueNetworkRequest(queuedRequest);
    return queuedRequest;
}

// The callback gets a reference, not the Ref, so it shouldn't keep the response after it returns.
static void SendNotice(TypedRequest<void> request, Function<void(const Response&)> callback = nullptr) {
    Service<INetworkRequestService>()->SendNetworkRequest(
        std::move(request), [callback = std::move(callback)](const Ref<Response>& answer) {
            if (callback) callback(*answer);
        });
}

void ShowdownNetworkModule::SetDefaultLanguage(GameLocale language) {
    auto request = Make<ShowdownUpdatePreferencesRequest>();
    request->Locale = language;
    SendNotice(Api::SetShowdownPreferences(request));
}

// The only notice here that passes the answer on. The others ignore theirs, failures included.
void ShowdownNetworkModule::SendAck(Function<void(const Response&)> callback) const {
    SendNotice(Api::AcknowledgeShowdown(_eventId), std::move(callback));
}
void ShowdownNetworkModule::SendEmoji(int emojiId) const {
    SendNotice(Api::ReactInShowdown(_eventId, emojiId));
}
void ShowdownNetworkModule::DeclineBuyback() const {
    SendNotice(Api::DeclineShowdownBuyback(_eventId));
}

// The caller must pick a matching mode, round and cost, since nothing is checked here. The cost
// may be null, as it is when JoinRound continues without a buyback.
Ref<NetworkRequest> ShowdownNetworkModule::Join(ShowdownGameStartMode mode, GameLocale locale, int roundIndex,
    Line cost, Callback<ShowdownPlayerEventResponse> callback) const {
    auto request = Make<ShowdownStartRequest>();
    request->EventId = _eventId;
    request->StartMode = mode;
    request->Locale = locale;
    request->RoundIndex = roundIndex;
    request->ExpectedEntryCost = std::move(cost);
    // The request is sent alone, because it couldn't be withdrawn from a batch that is already on its way.
    return QueueRequest(Api::JoinShowdown(request).At(NetworkRequestPriority::Alone), std::move(callback));
}

Ref<NetworkRequest> ShowdownNetworkModule::JoinEvent(
    GameLocale locale, Line entryCost, Callback<ShowdownPlayerEventResponse> callback) const {
    return Join(
        ShowdownGameStartMode::Join, locale, /*roundIndex=*/0, std::move(entryCost), std::move(callback));
}

void ShowdownNetworkModule::JoinRound(GameLocale locale, int roundIndex, Line buybackCost,
    Callback<ShowdownPlayerEventResponse> callback) const {
    // The cost alone picks the mode: null continues, anything else buys back. It is copied, not
    // moved, because the same argument list also tests it and the order of evaluation is
    // unspecified, so a move could empty it before the test.
    Join(buybackCost ? ShowdownGameStartMode::BuyBack : ShowdownGameStartMode::Continue, locale, roundIndex,
        buybackCost, std::move(callback));
}

void ShowdownNetworkModule::GetPlayerEventInfo(Callback<ShowdownPlayerEventResponse> callback) const {
    QueueRequest(Api::GetMyShowdown(_eventId), std::move(callback));
}

void ShowdownNetworkModule::GetStatusEventInfo(Callback<ShowdownEventStatusResponse> callback) const {
    QueueRequest(Api::GetShowdownStatus(_eventId), std::move(callback));
}

void ShowdownNetworkModule::Claim(ShowdownExitType exit, ShowdownClaimRewardsType rewards,
    Callback<ShowdownClaimRewardsResponse> callback) const {
    auto request = Make<ShowdownClaimRewardsRequest>();
    request->ExitType = exit;
    request->RewardsType = rewards;
    QueueRequest(Api::ClaimShowdownPrizes(request, _eventId), std::move(callback));
}

// A forfeit is a claim with a fixed exit type and basic rewards, which is why it gets the same
// kind of answer as Claim.
void ShowdownNetworkModule::SendForfeitRequest(Callback<ShowdownClaimRewardsResponse> callback) const {
    Claim(ShowdownExitType::FORFEIT, ShowdownClaimRewardsType::BASIC, std::move(callback));
}

// ---- The channel ----

void ShowdownMatchNetworkModule::JoinTournament(const Text& pusherId) {
    // _channel holds a single record. If it were overwritten without leaving, nothing could
    // unsubscribe from the old channel any more.
    LeaveTournament();
    _channel = std::make_shared<Channel>(pusherId);
    // The callback captures the record and not the module, so it still works after the module has
    // been destroyed or has joined another tournament.
    Service<IPusherService>()->Subscribe(pusherId, [channel = _channel](Ref<Error> error) {
        // After an error the record stays unconfirmed, so leaving later doesn't unsubscribe.
        if (error) return Log::Error("[SHOWDOWN] error connecting pusher", {{"error ", error->Message}});
        channel->isConfirmed = true;
        if (channel->isLeft) Service<IPusherService>()->Unsubscribe(channel->name);
    });
}

void ShowdownMatchNetworkModule::LeaveTournament() {
    // Emptying _channel first makes a second call return on the next line.
    const auto channel = std::exchange(_channel, nullptr);
    if (!channel) return;
    // Whichever comes second, leaving or the confirmation, unsubscribes. If the player leaves
    // first, isConfirmed is still false here and the callback finds isLeft set.
    channel->isLeft = true;
    if (channel->isConfirmed) Service<IPusherService>()->Unsubscribe(channel->name);
}

// ---- Analytics ----

static void PublishEvent(const Text& screen, UIAnalyticsModel event) {
    // Fills in what callers leave out. The type, interaction and category are defaults only, so
    // EnterLobby keeps its Load and SendEmote keeps its Social, while the screen and the flow name
    // are set for each event.
    event.ScreenId = event.ScreenName = screen;
    event.ScreenType = event.ScreenType.Or(UIScreenType::Screen);
    event.InteractionType = event.InteractionType.Or(UIInteractionType::Tap);
    event.InteractionObjectCategory =
        event.InteractionObjectCategory.Or(UIInteractionObjectCategory::Display);
    event.FlowName = "raradid_showdown";
    AnalyticsModule().Publish(event);
}

void ShowdownAnalytics::EnterLobbyFrom(ShowdownEntrance entrance) {
    auto publishCard = [](const Text& screen, Text category, Text subcategory) {
        PublishEvent(screen,
            {.ScreenCategory = category,
                .ScreenSubcategory = subcategory,
                .InteractionObject = "start_showdown_card",
                .FlowOrder = 1});
    };
    switch (entrance) {
        case ShowdownEntrance::None: return;
        case ShowdownEntrance::Carousel: return publishCard("lobby_home", "main_lobby", "carousel_card");
        case ShowdownEntrance::Events: return publishCard("lobby_events", "events", {});
        case ShowdownEntrance::GameCard: return publishCard("lobby_home", "home", "active_game_card");
        case ShowdownEntrance::EndOfTurnTray:
            return publishCard("end_of_turn_tray", "end_of_turn", "end_of_turn_tray");
        case ShowdownEntrance::DynamicPopup:
            // The popup can't use publishCard, because it has its own screen type and its player
            // taps a button, not a card.
            return PublishEvent("showdown_event",
                {.ScreenType = UIScreenType::Popup,
                    .ScreenCategory = "liveops",
                    .ScreenSubcategory = "promotion",
                    .InteractionObject = "start_showdown_button",
                    .FlowOrder = 1});
    }
}

// Step 2 of the flow; the entrances above publish step 1.
void ShowdownAnalytics::EnterLobby() {
    PublishEvent("lobby_showdown",
        {.ScreenCategory = "showdown",
            .InteractionType = UIInteractionType::Load,
            .InteractionObject = "screen",
            .FlowOrder = 2});
}

void ShowdownAnalytics::SendEmote(const Text& emoteType, const Text& screenId) {
    PublishEvent(screenId,
        {.ScreenCategory = "showdown",
            .InteractionObject = emoteType,
            .InteractionObjectCategory = UIInteractionObjectCategory::Social});
}

void ShowdownAnalytics::ConnectivityIssue(int eventId, int round, DisconnectionType type) {
    // This event has its own type and bypasses PublishEvent, so it carries no screen or flow
    // fields.
    ConnectivityIssueEvent event;
    event.UserId = OwnUserId();
    event.TournamentId = eventId;
    event.Round = round;
    event.DisconnectionType = EnumName(type);
    event.TimeStamp = ShowdownNow().ToString();
    AnalyticsModule().Publish(event);
}

}

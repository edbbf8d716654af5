/*
 * Turns what happens around live matches into analytics events of two kinds. Events between two
 * players start from the live model in CreateEvent, and each handler then overrides the game,
 * session or opponents that differ. Interface events are looked up in a table by Publish, which
 * remembers the last two taps so that the screens of a search can continue the flow that led
 * there; it must therefore be called in the order in which things happen. A row with a funnel also
 * sends an invitation event, so one tap can produce both kinds. Received invitations are stored in
 * the preferences, which keeps them from being reported again after a restart.
 */
#include "modes/live/analytics.h"

#include "base/json.h"
#include "base/unicode.h"
#include "framework/mvvm/player_prefs_proxy.h"
#include "framework/shell/api/navigation_service.h"
#include "match/core/api/game_service.h"
#include "metagame/api/player_service.h"
#include "modes/api/records/live_pvp.h"
#include "modes/live/live_matches.h"
#include "platform/games/api/game_data_service.h"
#include "platform/games/game_queries.h"
#include "rules/play/api/records/game.h"
#include "sdk/analytics/api/analytics_module.h"
#include "social/api/social_interaction_event.h"

namespace Lexaro {

// ---- Between two players ----

struct LivePVPSocialInteractionEvent : SocialInteractionEvent {
    // The defaults describe an event with no game and no opponent, such as the empty list as
    // target. Setters that are not called leave these values in place, so an event can be sent at
    // any stage.
    LivePVPSocialInteractionEvent(int sourceUserId, const char* action)
        : SocialInteractionEvent(sourceUserId, "[]", "invite", action, "", "UNDEFINED_MODERN", "regular") {
        InteractionSubtype = "live_pvp";
        GameType = "UNDEFINED";
        GameMode = "MODERN";
        SourceUserRole = "regular";
    }

    void SetGame(const Text& gameId) {
        GameId = gameId;
        auto game = Service<IGameDataService>()->GetGameById(gameId);
        // The id has been stored already, so a game that is not found is still named in the event
        // while its type and mode keep their defaults.
        if (!game) return;
        GameType = EnumName(game->GameType);
        GameMode = EnumName(game->GameMode);
        ReferenceType = Concat(GameType, '_', GameMode);
    }
    // The session serves as the flow id, which ties the events of one session together, while the
    // action id tells them apart. Calling this again replaces both.
    void SetSession(Guid id) {
        // Shared by all events of the running program, so two events with the same device time
        // still get different ids. It restarts at 0 with the program, when the time has moved on.
        static uint32_t counter = 0;
        InteractionFlowId = id.ToString();
        ActionId = Concat(InteractionFlowId, '_', SourceUserId, '_',
            Clock::Instance()->DeviceTime().ToString(), '_', counter++);
    }
    // The target is written as a list in brackets even for one player: ids 4 and 9 give [4,9], and
    // no ids give [].
    void SetOpponents(const std::vector<int>& ids) {
        TargetUserId = Concat('[', Join(ids, ","), ']');
        if (ids.empty()) return;
        // Only the first opponent's relationship is described, although the target lists them all.
        auto player = Service<ILexaroPlayerService>()->GetPlayer(ids[0]);
        // Each entry carries its own quotation marks, because the joined text has to be a JSON
        // array. Several can apply at once, as with a favourite who is also blocked.
        std::vector<std::string> relations;
        if (player->IsFBFriend()) relations.push_back(R"("facebook")");
        if (player->IsFavorite()) relations.push_back(R"("favourite")");
        if (player->IsAddressBookFriend()) relations.push_back(R"("address_book")");
        if (player->IsBlocked) relations.push_back(R"("blocked")");
        if (player->IsVisibleBot || player->IsHiddenBot()) relations.push_back(R"("bot")");
        // Keeps the list from being empty when none of the relations applies.
        if (relations.empty()) relations.push_back(R"("unknown")");
        PlayerRelationship = Concat('[', Join(relations, ","), ']');
    }
    // For events in which the other player acted. Call it last: SetSession reads the source for
    // the action id, and SetOpponents would overwrite the swapped target. The new source keeps the
    // brackets of the list, as in [7].
    void SwapPlayers() { std::swap(SourceUserId, TargetUserId); }
};

// Describes the live model as it is now. A caller that reports another game or session calls the
// setters again afterwards, and the later values win.
LivePVPSocialInteractionEvent LiveAnalytics::CreateEvent(const char* action) const {
    LivePVPSocialInteractionEvent event(OwnUserId(), action);
    event.SetSession(_live.Model.SessionId);
    // Away from the board, the event belongs to no game, and the model has the opponents of all games.
    if (_live.Model.GameId.Empty()) return event;
    event.SetGame(_live.Model.GameId);
    event.SetOpponents(_live.Model.Players.Keys());
    return event;
}

// Keeps the reported invitations. After a restart, the server sends the same ones again.
static constexpr auto ReportedInvitesKey = "INVITES_RECEIVED_SENT";

// Restores the map from session id to expiration time. Without a saved value the default parses as
// an empty map. If the text cannot be parsed, the assignment does not take place, so the map stays
// empty and reporting goes on.
LiveAnalytics::LiveAnalytics(LiveMatches& live) : _live(live) {
    const Text savedInvites = PlayerPrefsProxy::GetString(ReportedInvitesKey, "{}");
    try {
        _reportedInvites = FromJson<OrderedMap<Text, DateTime>>(savedInvites);
    } catch (const Exception& error) {
        Log::Error(error, {{"invitations", savedInvites}});
    }
}

static void Send(const Object& event) {
    AnalyticsModule().Publish(event);
}

void LiveAnalytics::OnInviteSent() {
    using enum LivePVPStatus;
    auto event = CreateEvent("send_invitation");
    // Stays in place when no opponent is offline, available or ready.
    const char* status = "busy";
    // Offline is tested first, so it wins when opponents differ: one offline and one ready are
    // reported as offline.
    if (_live.Model.IsAnyOpponent({OFFLINE})) {
        status = "offline";
    } else if (_live.Model.IsAnyOpponent({AVAILABLE, READY})) {
        status = "online";
    }
    Value::Map context{{"status", status}};
    // The key is left out entirely for an invitation that is no rematch.
    if (!_live.Session.RematchGameId.Empty()) context.Set("rematch", _live.Session.RematchGameId);
    event.Context = ToJson(context);
    Send(event);
}

void LiveAnalytics::OnInviteReceived(const LivePVPInviteDto& invite, bool isPlayerAvailable) {
    const DateTime now = Clock::Instance()->ServerTime();
    // Drops invitations that have expired, so the stored list does not grow without end. The
    // comparison uses server time, so a wrong clock on the device does not matter.
    for (auto& id : _reportedInvites.Keys()) {
        if (_reportedInvites.Get(id) < now) _reportedInvites.Remove(id);
    }
    // TryAdd fails for a session that is already known, and this ends the call before anything is
    // saved or sent. Entries dropped above then stay in the preferences until the next new
    // invitation is saved.
    if (!_reportedInvites.TryAdd(invite.SessionId.ToString(), invite.ExpirationTime)) return;
    // Saved before the event is sent, so if the program ends in between, an event is lost rather
    // than counted twice.
    PlayerPrefsProxy::PutString(ReportedInvitesKey, ToJson(_reportedInvites));
    auto event = CreateEvent("receive_invitation");
    // CreateEvent has filled in the board that is open now, which may belong to another game, so
    // the game, session and opponent are all taken from the invitation.
    event.SetGame(invite.GameId.ToString());
    event.SetSession(invite.SessionId);
    event.SetOpponents({invite.InformedBy});
    // The other player sent the invitation, so that player becomes the source.
    event.SwapPlayers();
    // A plain word, unlike the JSON object that the sent and ended events carry here.
    event.Context = isPlayerAvailable ? "available" : "busy";
    Send(event);
}

// The action comes from the caller. The players are not swapped as they are on receipt, because
// here the own player is the one who acts.
void LiveAnalytics::OnInviteAnswered(const char* action, const LivePVPInviteModel& invite) {
    auto event = CreateEvent(action);
    event.SetGame(invite.GameId);
    event.SetSession(invite.SessionId);
    event.SetOpponents({invite.PlayerModel->UserId});
    Send(event);
}

// Takes everything from the live model, which must therefore hold the new session before this is
// called.
void LiveAnalytics::OnSessionStarted() {
    Send(CreateEvent("start_livepvp"));
}

void LiveAnalytics::OnSessionEnded(LivePVPEndSessionContext reason, Guid sessionId) {
    auto event = CreateEvent("end_livepvp");
    // An empty id means that the caller has none to give, and the session of the model is kept.
    if (sessionId != Guid()) event.SetSession(sessionId);
    // If the program has ended during the session, no board is open, but the session knows its game.
    if (auto game = Service<IGameDataService>()->GetGameById(_live.Session.GameId())) {
        // Replaces whatever CreateEvent took from the model. If the game is not found, those
        // values stay.
        event.SetGame(game->GameId);
        event.SetOpponents({OpponentOf(*game)});
    }
    // The conversion to int cuts off the fraction, so 61.9 is sent as the text 61.
    Value::Map context{{"total_session", Concat(int(_live.Model.PlayerSessionTime))}};
    // The key is left out when there is no reason, so its presence tells that one was given.
    if (reason != LivePVPEndSessionContext::NONE) context.Set("reason", ToLower(EnumName(reason)));
    event.Context = ToJson(context);
    Send(event);
}

// ---- What the player taps ----

namespace {

struct InteractionRow {
    LivePVPUIAnalytics event;
    // Only the subcategory and the flow may be null. A null flow means that Publish has to derive
    // it from the earlier taps.
    const char *screen, *type, *category, *subcategory, *interaction, *object, *flow;
    // The position within the flow or, in rows without a flow, the number of steps since the
    // search screen appeared, which is 0 for the screen itself.
    int order;
    const char* funnel = nullptr;  // set if the tap leads into a match
    StartContext context = StartContext::LiveMatchMe;  // only used together with `funnel`
};

}

using enum LivePVPUIAnalytics;
// The columns are event, screen, type, category, subcategory, interaction, object, flow, order, funnel and
// context.
static constexpr InteractionRow InteractionRows[] = {
    {MATCH_ME_CAROUSEL, "LOBBY_HOME", "screen", "home", "carousel_card", "tap", "matchme_live_card",
        "start_live_pvp_game", 1, "HomeLobbyCarousel"},
    {ONLINE_NOW_CAROUSEL, "LOBBY_HOME", "screen", "home", "carousel_card", "tap", "online_now_card",
        "start_live_pvp_game", 1},
    {MATCH_ME_FRIEND_PAGE, "play_with_friends", "screen", "friends", "find_opponent", "tap",
        "start_play_live_button", "start_live_pvp_game", 1, "FindAnOpponent_FriendsPageModule"},
    {MATCH_ME_FRIEND_PAGE_MATCH_ME, "play_with_friends", "screen", "friends", "match_me", "tap",
        "start_play_live_button", "start_live_pvp_game", 1, "MatchMe_FriendsPageModule"},
    {MATCH_ME_GAMECARD_LOBBY, "LOBBY_HOME", "screen", "home", "active_game_card", "tap", "matchme_live_card",
        "start_live_pvp_game", 1, "HomeLobbyCards"},
    {MATCH_ME_GAMECARD_EOTT, "end_of_turn_tray", "screen", "end_of_turn", "end_of_turn_tray", "tap",
        "play_live_card", "start_live_pvp_game", 1, "Eott"},
    {ONLINE_NOW_POPUP_LOADED, "start_live_game_popup", "pop-up", "live_game", "visibility", "load", "screen",
        "start_live_pvp_game_popup", 1},
    {ONLINE_NOW_POPUP_ACCEPT, "start_live_game_popup", "pop-up", "live_game", "visibility", "tap",
        "continue_live_button", "start_live_pvp_game_popup", 2},
    {ONLINE_NOW_POPUP_CANCEL, "start_live_game_popup", "pop-up", "live_game", "visibility", "tap", "close",
        "start_live_pvp_game_popup", 2},
    {ONLINE_NOW_TOAST_LOADED, "start_live_game_toast", "pop-up", "live_game", "visibility", "load", "screen",
        "start_live_pvp_game_toast", 1},
    {ONLINE_NOW_TOAST_ACCEPT, "start_live_game_toast", "pop-up", "live_game", "visibility", "tap",
        "invite_button", "start_live_pvp_game_toast", 2, "CreateLiveGameToastOnlineNow",
        StartContext::LiveOnlineNow},
    {ONLINE_NOW_TOAST_CANCEL, "start_live_game_toast", "pop-up", "live_game", "visibility", "tap", "close",
        "start_live_pvp_game_toast", 2},
    {MATCH_ME_SCREEN_LOADED, "matchup", "screen", "live_game", "game", "load", "screen", nullptr, 0},
    {MATCH_ME_SCREEN_CANCEL, "matchup", "screen", "live_game", "game", "tap", "close", nullptr, 1},
    {MATCH_ME_SCREEN_TIMEOUT, "matchup", "screen", "live_game", "game", "tap", "close_because_timeout",
        nullptr, 1},
    {MATCH_ME_SCREEN_SUCCESS, "board_game", "screen", "game", nullptr, "load", "screen", nullptr, 1},
};

// The events of a search continue the flow that the player came from. `searchStart` is the tap that began the
// search, and `order` counts the events since.
static void ContinueFlow(UIAnalyticsModel& model, LivePVPUIAnalytics searchStart, int order) {
    struct Flow {
        LivePVPUIAnalytics from;
        const char* name;
        // The position of the search screen, one after the tap that opened it. The toast is loaded
        // as 1 and accepted as 2, so the screen is 3 and cancelling it is 3 + 1 = 4. From the
        // carousel, the tap is 1, the screen 2 and the cancellation 3.
        int firstOrder;
    };
    static constexpr Flow flows[] = {{MATCH_ME_CAROUSEL, "start_live_pvp_game", 2},
        {MATCH_ME_FRIEND_PAGE, "start_live_pvp_game_fiend_page_match_me", 2},
        {MATCH_ME_FRIEND_PAGE_MATCH_ME, "start_live_pvp_game_fiend_page_find_opponent", 2},
        {ONLINE_NOW_TOAST_ACCEPT, "start_live_pvp_game_toast", 3}};
    auto* flow = std::ranges::find(flows, searchStart, &Flow::from);
    // A start that is not listed, such as the game card in the lobby, gives position 1 and no flow
    // name, whatever the order of the row.
    model.FlowOrder = flow == std::end(flows) ? 1 : flow->firstOrder + order;
    if (flow != std::end(flows)) model.FlowName = flow->name;
}

// Cards at home and toasts are no screens. Their events have the id of the place that shows them.
static constexpr LivePVPUIAnalytics EventsWithIdOfPlace[] = {MATCH_ME_CAROUSEL, ONLINE_NOW_CAROUSEL,
    ONLINE_NOW_TOAST_LOADED, ONLINE_NOW_TOAST_ACCEPT, ONLINE_NOW_TOAST_CANCEL};

void LiveAnalytics::Publish(LivePVPUIAnalytics event) {
    auto* row = std::ranges::find(InteractionRows, event, &InteractionRow::event);
    if (row == std::end(InteractionRows)) {
        // Returning here also leaves the remembered taps untouched, so an unknown event does not
        // break the flow of a search.
        return Log::Warn("No action for this event", {{"event", int(event)}});
    }
    // The search screen loads by itself and is no tap, so it must not push the start of the search
    // out of the history. After a carousel tap and this screen, a cancellation makes the carousel
    // the previous tap and itself the last one.
    if (event != MATCH_ME_SCREEN_LOADED) _previousTap = std::exchange(_lastTap, event);
    UIAnalyticsModel model{.ScreenId = row->screen,
        .ScreenName = row->screen,
        .ScreenType = row->type,
        .ScreenCategory = row->category,
        .ScreenSubcategory = row->subcategory ? Text(row->subcategory) : Text(),
        .InteractionType = row->interaction,
        .InteractionObject = row->object,
        .InteractionObjectCategory = UIInteractionObjectCategory::Display,
        .FlowOrder = row->order};
    Service<INavigationService> navigation;
    if (std::ranges::count(EventsWithIdOfPlace, event)) {
        model.ScreenId = navigation->Current()->ToStringWithoutId();
    }
    // Without an earlier page, the three fields stay empty.
    if (auto previous = navigation->Previous()) {
        model.PreviousScreenId = previous->ToStringWithoutId();
        model.PreviousScreenName = EnumName(previous->View);
        model.PreviousScreenCategory = EnumName(previous->Route);
    }
    // The board is reported as reached from the search, under the screen and category that the
    // rows of the search use. The id of the previous screen still comes from the navigation.
    if (event == MATCH_ME_SCREEN_SUCCESS) {
        model.PreviousScreenName = "matchup";
        model.PreviousScreenCategory = "live_game";
    }
    if (row->flow) {
        model.FlowName = row->flow;
    } else {
        if (_previousTap == ONLINE_NOW_POPUP_ACCEPT) return;  // the popup's flow ends there
        // Loading the screen has not shifted the history, so the start is still the last tap. Any
        // other event has just been recorded as the last one, which makes the start the previous
        // one.
        const LivePVPUIAnalytics searchStart = event == MATCH_ME_SCREEN_LOADED ? _lastTap : _previousTap;
        ContinueFlow(model, searchStart, row->order);
    }
    AnalyticsModule().Publish(model);

    if (!row->funnel) return;
    // A tap that leads into a match counts as an invitation too, in addition to the interface
    // event sent above.
    auto invitation = CreateEvent("send_invitation");
    // Overrides the reference type that CreateEvent may have built from the open game. The
    // carousel gives HomeLobbyCarousel_LiveMatchMe.
    invitation.ReferenceType = Concat(row->funnel, '_', EnumName(row->context));
    // Changes only on taps with a funnel, so it still names the way in while the search screen
    // sends its own events.
    LastFunnel = row->funnel;
    Send(invitation);
}

}

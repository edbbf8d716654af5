/*
 * Carries the steps of a live match out to the server and to the other player, and hands what
 * comes back to the parts of LiveMatches. The constructor ties two peer channels and three domain
 * events to Session, Presence, Rematch and Invites, which do the actual work. Opening a session is
 * the one request here that can be cancelled and has a timeout; its outcome reaches LiveMatches as
 * OnSessionEntered or OnSessionNotEntered. Values in Overrides are checked first and can stand in
 * for the server or the opponent, using the same callbacks as real answers.
 */
#include "modes/live/connection.h"

#include "match/core/api/game_service.h"
#include "metagame/api/profile_service.h"
#include "modes/api/records/live_routes.h"
#include "modes/api/records/settings.h"
#include "modes/live/live_matches.h"
#include "platform/foundation/api/records/errors_and_events.h"
#include "platform/foundation/clock.h"
#include "platform/foundation/errors.h"
#include "platform/games/api/game_data_service.h"
#include "platform/games/api/peer_data_service.h"
#include "platform/network/harbix_network_request_factory.h"
#include "rules/play/api/records/game.h"

namespace Lexaro {

// Ids are kept as text but requests carry Guids. Empty or unreadable text becomes the default
// Guid, which this code treats as "none", instead of failing.
static Guid GuidOf(const Text& id) {
    return Guid::Parse(id.OrIfEmpty("")).value_or(Guid());
}

LiveConnection::LiveConnection(LiveMatches& live)
    : _live(live), _timeout([this] {
          // The request is cancelled before the failure is reported, so that its answer doesn't
          // compete with what OnSessionNotEntered starts.
          _openRequest->Cancel();
          Log::Error("Timeout when Enter Live PVP Session", {{"game_id", _live.Session.GameId()}});
          _live.OnSessionNotEntered();
      }) {
    Service<IPeerDataUpdaterService> peers;
    // Tiles and statuses share the Session channel and are told apart by their message type. In
    // each subscription the first handler takes a message, and the second is called when the other
    // player asks for ours.
    _connections += peers->SubscribeToMessages<LivePVPTilesDto>(
        LivePVPChannels::Session,
        [this](int opponentId, auto& tiles) { _live.Session.OnTiles(opponentId, tiles); },
        [this](int) { _live.Session.OnTilesRequested(); });
    _connections += peers->SubscribeToMessages<ValueContextMessageDto>(
        LivePVPChannels::Session,
        [this](int opponentId, auto& status) { _live.Presence.OnStatusReceived(opponentId, status); },
        [this](int opponentId) { _live.Presence.OnStatusRequested(opponentId); });
    // A rematch wish has the same message type as a status, so only the channel keeps the two
    // apart.
    _connections += peers->SubscribeToMessages<ValueContextMessageDto>(
        LivePVPChannels::Rematch,
        [this](int opponentId, auto& wish) { _live.Rematch.OnWishReceived(opponentId, wish); },
        [this](int opponentId) { _live.Rematch.OnWishRequested(opponentId); });

    _connections += DomainEvents::RegisterDomainEventHandler<LivePVPInviteReceivedEvent>(
        [this](auto& event) { _live.Invites.OnReceived(event.Invite); });
    _connections += DomainEvents::RegisterDomainEventHandler<LivePVPInviteAnswerEvent>([this](auto& event) {
        _live.Session.OnInviteAnswer(event.InformedBy, event.GameId.ToString(), event.IsAccepted);
    });
    // The id may belong to the current match or to an invitation that is still pending, so both
    // parts are told. LiveInvites::OnClosed does nothing if none of its invitations has this
    // session.
    _connections += DomainEvents::RegisterDomainEventHandler<LivePVPSessionClosedEvent>([this](auto& event) {
        _live.Session.OnClosed(event.SessionId);
        _live.Invites.OnClosed(event.SessionId);
    });
}

// ---- To the server ----

void LiveConnection::OpenSession(bool useExtendedTime, std::vector<int> pushTargets) {
    // A new attempt replaces the one before it, even if the overrides answer this one.
    _openRequest->Cancel();
    if (AnswerFromOverrides(useExtendedTime)) return;
    auto request = Make<LivePVPOpenSessionRequest>();
    request->GameId = GuidOf(_live.Session.GameId());
    request->RematchGameId = GuidOf(_live.Session.RematchGameId);
    request->PushNotificationTargets = std::move(pushTargets);
    request->UseExtendedTime = useExtendedTime;

    Function<void(Ref<ResponseOf<LivePVPOpenSessionResponse>>)> onAnswer = [this](auto answer) {
        OnOpenSessionAnswer(answer);
    };
    // The petition has to be made before onAnswer is moved into the request below; afterwards
    // there would be no callback left to wrap.
    _openRequest = NetworkHelper::RequestCallbackWrapper(onAnswer);
    // The timer starts before the request is sent, so OnOpenSessionAnswer has a running timer to
    // stop however early the answer comes.
    _timeout.Start(double(Settings::LivePvpEnterRequestTimeout()));
    Service<INetworkRequestService>()->SendNetworkRequest(Api::OpenLiveMatch(request), std::move(onAnswer));
}

void LiveConnection::OnOpenSessionAnswer(const Ref<ResponseOf<LivePVPOpenSessionResponse>>& answer) {
    _timeout.Stop();
    // Success without data also counts as a failure. Error can be null then, which is why the log
    // checks it.
    if (answer->IsSuccess && answer->Data) return _live.OnSessionEntered(*answer->Data);
    Log::Error("Error when try to enter Live PVP Session",
        {{"error", answer->Error ? answer->Error->Message : ""}, {"game_id", _live.Session.GameId()}});
    _live.OnSessionNotEntered();
}

// True means that the answer has already been delivered through OnSessionEntered, so OpenSession
// must not send a request as well.
bool LiveConnection::AnswerFromOverrides(bool useExtendedTime) {
    if (!Overrides.Invites) return false;
    LivePVPOpenSessionResponse answer;
    answer.Status = *Overrides.Invites;
    // This must differ from the default Guid, which LeaveSession takes to mean that no session was
    // opened.
    answer.SessionId = *Guid::Parse("dddddddd-dddd-dddd-dddd-dddddddddddd");
    answer.ExpirationTime = Clock::Instance()->ServerTime().AddSeconds(useExtendedTime
            ? Settings::LivePvpInviteWaitingTimeOfflineSeconds()
            : Settings::LivePvpInviteWaitingTimeSeconds());
    _live.OnSessionEntered(answer);
    return true;
}

// Each path ends in RefreshState: at once if there is no session, otherwise after the server's
// answer, even if leaving has failed. The weak reference covers an answer that arrives when
// LiveMatches is already gone.
void LiveConnection::LeaveSession(Guid sessionId) {
    if (sessionId == Guid()) return _live.RefreshState();  // the server has opened no session
    auto request = Make<LivePVPLeaveSessionRequest>();
    request->SessionId = sessionId;
    Service<INetworkRequestService>()->SendNetworkRequest(
        Api::LeaveLiveMatch(request), [live = Weak(&_live)](auto answer) {
            if (!answer->IsSuccess) {
                Log::Error("Error when try to leave a Live PVP Session",
                    {{"error", answer->Error ? answer->Error->Message : ""}});
            }
            if (live) live->RefreshState();
        });
}

// Errors aren't logged here but left to onAnswered. LiveInvites::Answer uses it to enter the
// session, while AnswerAll passes none.
void LiveConnection::AnswerInvite(const Text& gameId, bool isAccepted, Answer<Ref<Response>> onAnswered) {
    auto request = Make<LivePVPInviteAnswerRequest>();
    request->GameId = GuidOf(gameId);
    request->IsAccepted = isAccepted;
    Service<INetworkRequestService>()->SendNetworkRequest(
        Api::AnswerLiveInvitation(request), std::move(onAnswered));
}

void LiveConnection::RequestState(bool leavesUnknown) {
    auto request = Make<LivePVPStateRequest>();
    for (auto& game : Service<IGameDataService>()->Games()) {
        // Games whose id can't be parsed are left out. With three games, one of them without a
        // valid id, two ids are sent and the priority is High; with no valid id at all it is
        // Alone.
        if (auto id = Guid::Parse(game->GameId.OrIfEmpty(""))) request->CurrentGames.push_back(*id);
    }
    const auto priority =
        request->CurrentGames.empty() ? NetworkRequestPriority::Alone : NetworkRequestPriority::High;
    Service<INetworkRequestService>()->SendNetworkRequest(
        Api::ListLiveMatches(request).At(priority), [live = Weak(&_live), leavesUnknown](const auto& answer) {
            if (!live) return;
            if (answer->IsSuccess && answer->Data) {
                live->OnState(*answer->Data, leavesUnknown);
            } else {
                Log::Error("Error when try to request the LivePVPState failed",
                    {{"error", answer->Error ? answer->Error->Message : ""}});
            }
        });
}

// The server may take seconds to answer, so the request isn't sent together with others.
void LiveConnection::FindMatch(const Text& funnel, Answer<Ref<GameDetailDto>> onFound) {
    // The simulated search only looks through the games this device already has, and calls onFound
    // before it returns. A missing game gives null, just like a real search without a result.
    if (Overrides.MatchMeOpponent) {
        for (auto& game : Service<IGameDataService>()->Games()) {
            if (game->Player(*Overrides.MatchMeOpponent)) return onFound(game);
        }
        Log::Warn(Concat("Game against userId ", *Overrides.MatchMeOpponent, " not found"));
        return onFound(nullptr);
    }
    auto request = Make<LivePVPMatchMeRequest>();
    request->Locale = Service<ILexaroProfileService>()->PrimaryLanguage();
    request->GameCreationFunnel = funnel;
    // A failed request and a search without an opponent look the same to the caller: both give
    // null.
    Service<INetworkRequestService>()->SendNetworkRequest(
        Api::FindLiveMatch(request).At(NetworkRequestPriority::Alone),
        [onFound = std::move(onFound)](
            const auto& answer) { onFound(answer->IsSuccess ? answer->Data : nullptr); });
}

// ---- To the other player ----

static Ref<ValueContextMessageDto> CreateMessage(const Text& value, const Text& context) {
    auto message = Make<ValueContextMessageDto>();
    message->Value = value;
    message->Context = context;
    return message;
}

void LiveConnection::SendStatus(bool requiresFeedback, const std::vector<int>& players) {
    if (players.empty()) return;
    // While this override is set, the own status isn't sent to anybody.
    if (Overrides.OpponentStatus) {
        // The simulated opponents only answer if they are asked.
        if (!requiresFeedback) return;
        for (int player : players) {
            // The simulated status names the current game as its context and takes the same way
            // into Presence as a message from the Session channel.
            _live.Presence.OnStatusReceived(
                player, *CreateMessage(EnumName(*Overrides.OpponentStatus), _live.Session.GameId()));
        }
        return;
    }
    auto& ownPresence = _live.Model.Own;
    // A hidden player is reported as offline, but Model.Own keeps the real value, so nothing has
    // to be restored when hiding ends.
    const auto status = _live.IsHidden() ? LivePVPStatus::OFFLINE : ownPresence.Value;
    Service<IPeerDataUpdaterService>()->SendData(LivePVPChannels::Session,
        CreateMessage(EnumName(status), ownPresence.Context), players, requiresFeedback);
}

void LiveConnection::SendTiles(Ref<LivePVPTilesDto> tiles) {
    // This writes into the caller's object, so an UpdateTime set earlier is lost.
    tiles->UpdateTime = Clock::Instance()->DeviceTime();
    Service<IPeerDataUpdaterService>()->SendData(LivePVPChannels::Session, std::move(tiles),
        Service<ILexaroGameService>()->OpponentsIds(), _live.Model.TilesRequiredFeedback);
}

void LiveConnection::SendRematch(bool requiresFeedback, bool isTrying, const std::vector<int>& players) {
    // The wish travels as the text "True" or "False", with the game's id as context to show which
    // game it is about.
    Service<IPeerDataUpdaterService>()->SendData(LivePVPChannels::Rematch,
        CreateMessage(isTrying ? "True" : "False", _live.Model.GameId), players, requiresFeedback);
}

}

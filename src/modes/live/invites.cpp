/*
 * Keeps the pending invitations to live matches, shows them and sends the player's answers. A
 * received invitation first waits for its game and its sender to be loaded, then AddOrUpdate
 * stores it and Show chooses between a popup, a toast and accepting at once. The choices of the
 * player end in Answer, which tells the server and removes the invitation; after an acceptance the
 * state stays LOADING until the server's answer or a timeout. Callbacks hold weak references to
 * this object because requests, toasts and popups can outlast it.
 */
#include "modes/live/invites.h"

#include "app/games/start/answer_game.h"
#include "app/popups/api/error_popups.h"
#include "framework/shell/api/navigation_service.h"
#include "framework/shell/api/popups_service.h"
#include "framework/shell/api/toast_service.h"
#include "framework/shell/api/trigger_service.h"
#include "metagame/api/player_service.h"
#include "modes/api/records/live_pvp.h"
#include "modes/api/records/settings.h"
#include "modes/live/live_matches.h"
#include "modes/live/live_toast.h"
#include "platform/foundation/clock.h"
#include "platform/foundation/errors.h"
#include "platform/games/api/game_data_service.h"
#include "rules/play/api/records/game.h"

namespace Lexaro {

// Compared with the server's time, so a wrong clock on the device doesn't matter. At the exact
// moment of expiry the invitation still counts as valid.
bool LivePVPInviteModel::IsExpired() const {
    return ExpirationTime < Clock::Instance()->ServerTime();
}

// An inviterId of 0 matches any sender. Expired invitations may stay in the list until
// RemoveExpired runs, so they are skipped here.
LiveInvites::Invite LiveInvites::Find(const Text& gameId, int inviterId) const {
    auto found = std::ranges::find_if(_pendingInvites, [&](auto& invite) {
        return invite->GameId == gameId && (!inviterId || invite->PlayerModel->UserId == inviterId) &&
            !invite->IsExpired();
    });
    return found == _pendingInvites.end() ? nullptr : *found;
}

// ---- Receiving ----

void LiveInvites::OnReceived(Ref<LivePVPInviteDto> dto) {
    if (!dto) return;
    auto invite = Make<LivePVPInviteModel>();
    invite->GameId = dto->GameId.ToString();
    // The default Guid means that this isn't a rematch. The text then stays empty, which is what
    // Show tests.
    if (dto->RematchGameId != Guid()) invite->RematchGameId = dto->RematchGameId.ToString();
    invite->SessionId = dto->SessionId;
    invite->ExpirationTime = dto->ExpirationTime;
    // The status is updated before the report, which reads whether the player is available.
    _live.Presence.UpdateOwnStatus();
    _live.Analytics.OnInviteReceived(*dto, _live.Model.Own.IsAvailable());
    // During a live match the invitation is reported but neither stored nor shown.
    if (_live.Model.IsConnected()) return;

    // The game may be new to this device, or over by now, so it is requested from the server.
    Service<IGameDataService>()->GetGameFromServer(
        invite->GameId, [self = Weak(this), invite, inviterId = dto->InformedBy](const auto& answer) {
            if (!self || !answer->IsSuccess || !IsGameLivePVPEligible(answer->Data)) return;
            Service<ILexaroPlayerService>()->GetPlayer(
                inviterId, [self, invite](const Ref<LexaroPlayerModel>& player) {
                    if (!self || !player) return;
                    // The player is set before the invitation gets into the list. Find, Reconcile
                    // and Show use PlayerModel without checking it, so nothing may be added
                    // without one.
                    invite->PlayerModel = player;
                    self->AddOrUpdate(invite);
                });
        });
}

void LiveInvites::AddOrUpdate(Invite invite) {
    // If both players have invited each other, their live match may already have begun.
    if (invite->IsExpired() || _live.Model.IsConnected()) return;
    // The known object is changed in place, because toasts and popups hold a reference to it. A
    // second invitation from the same player to the same game therefore only brings a new session
    // and a new end.
    if (auto knownInvite = Find(invite->GameId, invite->PlayerModel->UserId)) {
        knownInvite->SessionId = invite->SessionId;
        knownInvite->ExpirationTime = invite->ExpirationTime;
        knownInvite->OnExpirationTimeUpdated.Raise();
    } else {
        _pendingInvites.push_back(invite);
        // The player has stopped waiting for this game, so the invitation is declined unseen.
        // Answer also takes it off the list and raises the event, which is why the rest can be
        // skipped.
        if (_live.Search.HasGivenUp(invite->GameId)) return Answer(invite, /*isAccepted=*/false);
        Show(invite);
    }
    RemoveExpired();
}

// Removes expired invitations, and runs again when the next one expires. The event also updates the lobby's
// cards, which show whose invitation can be accepted.
void LiveInvites::RemoveExpired() {
    std::erase_if(_pendingInvites, [](auto& known) { return known->IsExpired(); });
    // The smallest element of an empty list is undefined, so the timer is only started if
    // something is left.
    if (!_pendingInvites.empty()) {
        const auto nextToExpire =
            std::ranges::min(_pendingInvites, {}, [](auto& known) { return known->ExpirationTime; });
        // The extra 0.1 seconds are needed because an invitation isn't expired at its exact end.
        // One that ends at 30.0 seconds is checked at 30.1 and removed; at 30.0 it would be kept.
        _expiryTimer.Start(nextToExpire->ExpirationTime.AddSeconds(0.1));
    }
    LivePVPOnPendingInviteUpdatedEvent::Raise();
}

void LiveInvites::OnClosed(Guid sessionId) {
    auto found =
        std::ranges::find(_pendingInvites, sessionId, [](auto& invite) { return invite->SessionId; });
    if (found == _pendingInvites.end()) return;
    // A copy keeps the invitation alive when RemoveExpired takes it off the list.
    auto invite = *found;
    // An end in the past makes IsExpired true at once, so RemoveExpired below drops the
    // invitation.
    invite->ExpirationTime = Clock::Instance()->ServerTime().AddSeconds(-1);
    // This removes the toast, and the timer closes the popup at the board.
    invite->OnExpirationTimeUpdated.Raise();
    // There is only a timer if ShowAtBoard has opened a popup for this invitation.
    if (invite->QuestionTimer) invite->QuestionTimer->SetExpireTime(TimerModel::GetCurrentTime());
    RemoveExpired();
}

// The server's list decides. With A and B pending and B and C on the server, A is dropped, B is
// renewed and C goes the way of a new invitation. Game and sender identify an invitation here, not
// the session, which may have changed.
void LiveInvites::Reconcile(const std::vector<Ref<LivePVPInviteDto>>& serverInvites) {
    std::erase_if(_pendingInvites, [&](auto& known) {
        return std::ranges::none_of(serverInvites, [&](auto& invite) {
            return known->GameId == invite->GameId.ToString() &&
                known->PlayerModel->UserId == invite->InformedBy;
        });
    });
    for (auto& invite : serverInvites) OnReceived(invite);
}

// ---- Showing ----

void LiveInvites::Show(const Invite& invite) {
    // The invitation stays in the list during a search; it just isn't shown.
    if (_live.Search.IsSearching()) return;
    const auto currentPlace = Service<INavigationService>()->Current();
    const bool isAtBoard =
        currentPlace->Route == NavigationRoute::GAME && currentPlace->GameId() == invite->GameId;
    // A rematch of a game other than the current one is treated like an ordinary invitation.
    const bool isRematch = !invite->RematchGameId.Empty() && invite->RematchGameId == _live.Model.GameId;
    // Both players want the rematch, so there is nothing left to ask.
    if (isRematch && _live.Rematch.IsRequested()) return OpenBoardAndAccept(invite);
    LivePVPInviteShownEvent::Raise(invite->GameId, invite->PlayerModel->UserId);
    if (isRematch || isAtBoard) return ShowAtBoard(invite, isRematch);
    Service<IToastService> toasts;
    // Toasts wait until hints are closed, but the other player is waiting for an answer.
    if (!toasts->Paused()) Service<ITriggerService>()->HintClose(/*force=*/true, /*raiseEvent=*/true);
    toasts->QueueToast(CreateToast(invite));
}

// Opens a popup over the board.
void LiveInvites::ShowAtBoard(const Invite& invite, bool isRematch) {
    // The timer is kept in the invitation so that OnClosed can end the popup early.
    invite->QuestionTimer = Make<TimerModel>(invite->ExpirationTime);
    PopupActions actions{.timer = invite->QuestionTimer};
    actions.cancel = [self = Weak(this), invite] {
        if (self) self->Answer(invite, /*isAccepted=*/false);
    };
    if (isRematch) {
        // A rematch is a new game, so its board has to be opened before the invitation is
        // accepted. In the other case below the right board is already open, and Answer is enough.
        actions.ok = [self = Weak(this), invite] {
            if (self) self->OpenBoardAndAccept(invite);
        };
        return _live.OpenPopup(LivePVPInfoType::OPPONENT_REMATCH, std::move(actions));
    }
    actions.ok = [self = Weak(this), invite] {
        Service<IPopupsService>()->DestroyPagesOfPlace();  // closes the chat, for instance
        if (self) self->Answer(invite, /*isAccepted=*/true);
    };
    // Closing only reports to analytics; the server gets no answer.
    actions.close = [self = Weak(this), invite] {
        if (self) self->_live.Analytics.OnInviteAnswered("cancel_timeout_invitation", *invite);
    };
    actions.mustChoose = true;
    _live.OpenPopup(LivePVPInfoType::RECEIVE_INVITE_WHILE_IN_GAME, std::move(actions));
}

Ref<LivePVPToastModel> LiveInvites::CreateToast(const Invite& invite) {
    auto toast = Make<LivePVPToastModel>(invite);
    toast->OnAccept = [self = Weak(this), invite] {
        if (self) self->OpenBoardAndAccept(invite);
    };
    toast->OnCancel = [self = Weak(this), invite] {
        if (self) self->Answer(invite, /*isAccepted=*/false);
    };
    toast->OnClose = [self = Weak(this), invite] {
        if (self) self->_live.Analytics.OnInviteAnswered("cancel_timeout_invitation", *invite);
    };
    toast->OnRemoved = [self = Weak(this), invite] {
        Service<IToastService> toasts;
        // An invitation that has been answered or has expired is no longer in the list and must
        // not come back.
        if (!self || !std::ranges::count(self->_pendingInvites, invite)) return;
        // At the board of the game, a popup shows the invitation instead.
        if (invite->GameId == self->_live.Model.GameId) return;
        // A toast removed while toasts are paused is queued again as a new model, so the
        // invitation isn't lost. One removed at any other time stays away.
        if (toasts->Ready() && toasts->Paused()) toasts->QueueToast(self->CreateToast(invite));
    };
    return toast;
}

// Toasts are paused during the player's own turn. The chat button of the match then shows that an invitation
// is waiting, and a tap on it opens the invitation.
LiveInvites::Invite LiveInvites::FindHeldInvite() const {
    // An invitation is held if it is still valid, has a ToastCount of zero and belongs to a game
    // other than the current one.
    auto heldInvite = std::ranges::find_if(_pendingInvites, [this](auto& invite) {
        return !invite->IsExpired() && !invite->ToastCount && invite->GameId != _live.Model.GameId;
    });
    return heldInvite == _pendingInvites.end() ? nullptr : *heldInvite;
}

bool LiveInvites::HasHeldInvite() const {
    return FindHeldInvite() != nullptr;
}

void LiveInvites::ShowHeldInvite() {
    auto invite = FindHeldInvite();
    if (!invite) return;
    Service<IToastService> toasts;
    // Toasts for this game that are already there go first, otherwise the same invitation could
    // appear twice.
    toasts->DismissToastsForRefId(invite->GameId);
    toasts->ShowToast(CreateToast(invite));
    LivePVPOnPendingInviteUpdatedEvent::Raise();
}

// ---- Answering ----

void LiveInvites::OpenBoardAndAccept(const Invite& invite) {
    AcceptGame(invite->GameId);
    // Set before navigating, so that it is already known while the board opens. It is cleared
    // again if the player doesn't arrive.
    _live.AcceptedGameId = invite->GameId;
    Service<INavigationService>()->Navigate(
        NavigationViews::GAME_LEXARO, invite->GameId, [self = Weak(this), invite](bool hasArrived) {
            if (!self) return;
            if (!hasArrived) {
                self->_live.AcceptedGameId = {};
                Log::Warn("Error while try to navigate from livePVP toast invite",
                    {{"game_id", invite->GameId}, {"is_expired", invite->IsExpired()}});
            }
            // If the board couldn't be opened, the invitation is declined, so the opponent isn't
            // left waiting.
            self->Answer(invite, hasArrived);
        });
}

void LiveInvites::Answer(const Invite& invite, bool isAccepted) {
    if (isAccepted) {
        _live.Model.SetState(LivePVPState::LOADING);
        _answerTimeout.Start(double(Settings::LivePvpEnterRequestTimeout()));
        // Gives this acceptance its own number, which the callback below remembers. If it is 5, a
        // timeout raises the count to 6 in OnAcceptanceAnswered, and an answer that still carries
        // 5 is ignored.
        ++_acceptedCount;
    }
    _live.Connection.AnswerInvite(invite->GameId, isAccepted,
        [self = Weak(this), isAccepted, count = _acceptedCount](const Ref<Response>& answer) {
            if (self && isAccepted && self->_acceptedCount == count) {
                self->OnAcceptanceAnswered(answer->Error);
            }
        });
    _live.Analytics.OnInviteAnswered(isAccepted ? "accept_invitation" : "decline_invitation", *invite);
    // The argument must be the caller's own reference and not an element of _pendingInvites,
    // because erasing moves the elements while they are compared with it.
    std::erase(_pendingInvites, invite);
    LivePVPOnPendingInviteUpdatedEvent::Raise();
    if (isAccepted) return;
    // AfterSession did nothing while the opponent wanted a rematch, so it is called again.
    const bool wantedRematch = std::exchange(_live.Model.IsOpponentTryingRematch, false);
    // The flag has already been cleared at this point; otherwise AfterSession would hold back once
    // more.
    if (wantedRematch) _live.Session.AfterSession(/*showAds=*/true);
}

void LiveInvites::OnAcceptanceAnswered(const Ref<Error>& error) {
    ++_acceptedCount;  // after a timeout, a late answer of the server is ignored
    _answerTimeout.Stop();
    // The state may have changed while the server was answering. Then the result no longer matters
    // and no popup is shown.
    if (!_live.Model.Is(LivePVPState::LOADING)) return;
    if (!error) return _live.EnterSession();
    // The failed entry is reported before any popup opens, whichever error it was.
    _live.OnSessionNotEntered();
    // The opponent has left before the server got the answer.
    if (Errors::General::EntityNotFound.Is(error)) {
        return _live.OpenPopup(LivePVPInfoType::ACCEPTED_BUT_OPPONENT_LEFT, {});
    }
    auto config = Make<TextErrorMessagePopupContent::Config>();
    config->Error = error;
    config->AllowRetry = false;
    Service<IPopupsService>()->OpenPopup(config);
}

// Answers for a game as a whole, whoever sent the invitations and even if none is pending. Unlike
// Answer, it doesn't change the state, wait for the result or report to analytics.
void LiveInvites::AnswerAll(const Text& gameId, bool isAccepted) {
    if (isAccepted) AcceptGame(gameId);  // also needed for games that MatchMe has found
    _live.Connection.AnswerInvite(gameId, isAccepted);
    std::erase_if(_pendingInvites, [&](auto& invite) { return invite->GameId == gameId; });
}

}

#include "modes/live/invites.h"

#include "app/games/start/end_game.h"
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

bool LivePVPInviteModel::IsExpired() const {
    return ExpirationTime < Clock::Instance()->ServerTime();
}

LiveInvites::Invite LiveInvites::Find(const Text& gameId, int inviterId) const {
    auto found = std::ranges::find_if(_pending, [&](auto& invite) {
        return invite->GameId == gameId && (!inviterId || invite->PlayerModel->UserId == inviterId) &&
            !invite->IsExpired();
    });
    return found == _pending.end() ? nullptr : *found;
}

// ---- Receiving ----

void LiveInvites::OnReceived(Ref<LivePVPInviteDto> dto) {
    if (!dto) return;
    auto invite = Make<LivePVPInviteModel>();
    invite->GameId = dto->GameId.ToString();
    if (dto->RematchGameId != Guid()) invite->RematchGameId = dto->RematchGameId.ToString();
    invite->SessionId = dto->SessionId;
    invite->ExpirationTime = dto->ExpirationTime;
    _live.Presence.UpdateOwn();
    _live.Analytics.OnInviteReceived(*dto, _live.Model.Own.IsAvailable());
    if (_live.Model.IsConnected()) return;

    // The game may be new to this device, or over by now, so it is requested from the server.
    Service<IGameDataService>()->GetGameFromServer(
        invite->GameId, [self = Weak(this), invite, by = dto->InformedBy](const auto& answer) {
            if (!self || !answer->IsSuccess || !IsGameLivePVPEligible(answer->Data)) return;
            Service<ILexaroPlayerService>()->GetPlayer(
                by, [self, invite](const Ref<LexaroPlayerModel>& player) {
                    if (!self || !player) return;
                    invite->PlayerModel = player;
                    self->Process(invite);
                });
        });
}

void LiveInvites::Process(Invite invite) {
    // If both players have invited each other, their live match may already have begun.
    if (invite->IsExpired() || _live.Model.IsConnected()) return;
    if (auto known = Find(invite->GameId, invite->PlayerModel->UserId)) {
        known->SessionId = invite->SessionId;
        known->ExpirationTime = invite->ExpirationTime;
        known->OnExpirationTimeUpdated.Raise();
    } else {
        _pending.push_back(invite);
        if (_live.Search.HasGivenUp(invite->GameId)) return Answer(invite, /*isAccepted=*/false);
        Show(invite);
    }
    DropLapsed();
}

// Removes expired invitations, and runs again when the next one expires. The event also updates the lobby's
// cards, which show whose invitation can be accepted.
void LiveInvites::DropLapsed() {
    std::erase_if(_pending, [](auto& known) { return known->IsExpired(); });
    if (!_pending.empty()) {
        const auto next = std::ranges::min(_pending, {}, [](auto& known) { return known->ExpirationTime; });
        _lapse.Start(next->ExpirationTime.AddSeconds(0.1));
    }
    LivePVPOnPendingInviteUpdatedEvent::Raise();
}

void LiveInvites::OnClosed(Guid sessionId) {
    auto found = std::ranges::find(_pending, sessionId, [](auto& invite) { return invite->SessionId; });
    if (found == _pending.end()) return;
    auto invite = *found;
    invite->ExpirationTime = Clock::Instance()->ServerTime().AddSeconds(-1);
    // This removes the toast, and the timer closes the popup at the board.
    invite->OnExpirationTimeUpdated.Raise();
    if (invite->Question) invite->Question->SetExpireTime(TimerModel::GetCurrentTime());
    DropLapsed();
}

void LiveInvites::Reconcile(const std::vector<Ref<LivePVPInviteDto>>& listed) {
    std::erase_if(_pending, [&](auto& known) {
        return std::ranges::none_of(listed, [&](auto& invite) {
            return known->GameId == invite->GameId.ToString() &&
                known->PlayerModel->UserId == invite->InformedBy;
        });
    });
    for (auto& invite : listed) OnReceived(invite);
}

// ---- Showing ----

void LiveInvites::Show(const Invite& invite) {
    if (_live.Search.IsSearching()) return;
    const auto currentPlace = Service<INavigationService>()->Current();
    const bool isAtBoard =
        currentPlace->Route == NavigationRoute::GAME && currentPlace->GameId() == invite->GameId;
    const bool isRematch = !invite->RematchGameId.Empty() && invite->RematchGameId == _live.Model.GameId;
    if (isRematch && _live.Rematch.IsWanted()) return AcceptAtBoard(invite);
    LivePVPInviteShownEvent::Raise(invite->GameId, invite->PlayerModel->UserId);
    if (isRematch || isAtBoard) return ShowAtBoard(invite, isRematch);
    Service<IToastService> toasts;
    // Toasts wait until hints are closed, but the other player is waiting for an answer.
    if (!toasts->Paused()) Service<ITriggerService>()->HintClose(/*force=*/true, /*raiseEvent=*/true);
    toasts->QueueToast(ToastFor(invite));
}

// Opens a popup over the board.
void LiveInvites::ShowAtBoard(const Invite& invite, bool isRematch) {
    invite->Question = Make<TimerModel>(invite->ExpirationTime);
    PopupActions actions{.timer = invite->Question};
    actions.cancel = [self = Weak(this), invite] {
        if (self) self->Answer(invite, /*isAccepted=*/false);
    };
    if (isRematch) {
        actions.ok = [self = Weak(this), invite] {
            if (self) self->AcceptAtBoard(invite);
        };
        return _live.OpenPopup(LivePVPInfoType::OPPONENT_REMATCH, std::move(actions));
    }
    actions.ok = [self = Weak(this), invite] {
        Service<IPopupsService>()->LeavePlace();  // closes the chat, for instance
        if (self) self->Answer(invite, /*isAccepted=*/true);
    };
    actions.close = [self = Weak(this), invite] {
        if (self) self->_live.Analytics.OnInviteAnswered("cancel_timeout_invitation", *invite);
    };
    actions.mustChoose = true;
    _live.OpenPopup(LivePVPInfoType::RECEIVE_INVITE_WHILE_IN_GAME, std::move(actions));
}

Ref<LivePVPToastModel> LiveInvites::ToastFor(const Invite& invite) {
    auto toast = Make<LivePVPToastModel>(invite);
    toast->OnAccept = [self = Weak(this), invite] {
        if (self) self->AcceptAtBoard(invite);
    };
    toast->OnCancel = [self = Weak(this), invite] {
        if (self) self->Answer(invite, /*isAccepted=*/false);
    };
    toast->OnClose = [self = Weak(this), invite] {
        if (self) self->_live.Analytics.OnInviteAnswered("cancel_timeout_invitation", *invite);
    };
    toast->OnCutOff = [self = Weak(this), invite] {
        Service<IToastService> toasts;
        if (!self || !std::ranges::count(self->_pending, invite)) return;
        // At the board of the game, a popup shows the invitation instead.
        if (invite->GameId == self->_live.Model.GameId) return;
        if (toasts->Ready() && toasts->Paused()) toasts->QueueToast(self->ToastFor(invite));
    };
    return toast;
}

// Toasts are paused during the player's own turn. The chat button of the match then shows that an invitation
// is waiting, and a tap on it opens the invitation.
LiveInvites::Invite LiveInvites::FirstHeld() const {
    auto held = std::ranges::find_if(_pending, [this](auto& invite) {
        return !invite->IsExpired() && !invite->Toasts && invite->GameId != _live.Model.GameId;
    });
    return held == _pending.end() ? nullptr : *held;
}

bool LiveInvites::IsAnyHeld() const {
    return FirstHeld() != nullptr;
}

void LiveInvites::ShowHeld() {
    auto invite = FirstHeld();
    if (!invite) return;
    Service<IToastService> toasts;
    toasts->DismissToastsForRefId(invite->GameId);
    toasts->ShowToast(ToastFor(invite));
    LivePVPOnPendingInviteUpdatedEvent::Raise();
}

// ---- Answering ----

void LiveInvites::AcceptAtBoard(const Invite& invite) {
    AcceptGame(invite->GameId);
    _live.AcceptedGameId = invite->GameId;
    Service<INavigationService>()->Navigate(
        NavigationViews::GAME_LEXARO, invite->GameId, [self = Weak(this), invite](bool arrived) {
            if (!self) return;
            if (!arrived) {
                self->_live.AcceptedGameId = {};
                Log::Warn("Error while try to navigate from livePVP toast invite",
                    {{"game_id", invite->GameId}, {"is_expired", invite->IsExpired()}});
            }
            self->Answer(invite, arrived);
        });
}

void LiveInvites::Answer(const Invite& invite, bool accepted) {
    if (accepted) {
        _live.Model.SetState(LivePVPState::LOADING);
        _patience.Start(double(Settings::LivePvpEnterRequestTimeout()));
        ++_accepted;
    }
    _live.Connection.AnswerInvite(invite->GameId, accepted,
        [self = Weak(this), accepted, count = _accepted](const Ref<Response>& answer) {
            if (self && accepted && self->_accepted == count) self->OnTaken(answer->Error);
        });
    _live.Analytics.OnInviteAnswered(accepted ? "accept_invitation" : "decline_invitation", *invite);
    std::erase(_pending, invite);
    LivePVPOnPendingInviteUpdatedEvent::Raise();
    if (accepted) return;
    // ShowAdAfterSession did nothing while the opponent wanted a rematch, so it is called again.
    const bool wantedRematch = std::exchange(_live.Model.IsOpponentTryingRematch, false);
    if (wantedRematch) _live.Session.ShowAdAfterSession();
}

void LiveInvites::OnTaken(const Ref<Error>& error) {
    ++_accepted;  // after a timeout, a late answer of the server is ignored
    _patience.Stop();
    if (!_live.Model.Is(LivePVPState::LOADING)) return;
    if (!error) return _live.Enter();
    _live.OnNotEntered();
    // The opponent has left before the server got the answer.
    if (Errors::General::EntityNotFound.Is(error)) {
        return _live.OpenPopup(LivePVPInfoType::ACCEPTED_BUT_OPPONENT_LEFT, {});
    }
    auto config = Make<TextErrorMessagePopupContent::Config>();
    config->Error = error;
    config->AllowRetry = false;
    Service<IPopupsService>()->OpenPopup(config);
}

void LiveInvites::Clear(const Text& gameId, bool accepted) {
    if (accepted) AcceptGame(gameId);  // also needed for games that MatchMe has found
    _live.Connection.AnswerInvite(gameId, accepted);
    std::erase_if(_pending, [&](auto& invite) { return invite->GameId == gameId; });
}

}

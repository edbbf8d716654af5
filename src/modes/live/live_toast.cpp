/*
 * Fills the models of live match toasts and drives their buttons, countdown and language icon.
 * When the view starts, it takes its model from the ToastVM. From then on, a button or the timer
 * ends the toast through CloseWith, which runs the model's matching callback. The invitation's
 * ToastCount is raised in OnStarted and lowered in OnDestroyed, so both must use the same
 * condition.
 */
#include "modes/live/live_toast.h"

#include "app/popups/toast_vm.h"
#include "engine/node.h"
#include "engine/parts.h"
#include "framework/mvvm/observable_behaviour.h"
#include "framework/shell/delayed_callback.h"
#include "metagame/api/profile_service.h"
#include "modes/live/register.h"
#include "modes/api/live_pvp_service.h"
#include "platform/foundation/clock.h"
#include "platform/games/api/game_data_service.h"
#include "rules/play/api/records/game.h"

namespace Lexaro {

LivePVPToastModel::LivePVPToastModel(Ref<LexaroPlayerModel> player, const Text& gameId, LivePVPToastType type)
    : Kind(type) {
    ToastType = ::Lexaro::ToastType::LivePVP;
    Priority = ToastPriorities::LIVE_PVP_INVITE;
    RefId = gameId;
    SkipConnectivityCheck = true;
    MessageParameters = player->DisplayName();
    Title = "LIVEPVP_TOAST_TITLE"_text;
    // The name of the kind is part of the text key: GO_ON gives "LIVEPVP_TOAST:GO_ON". Renaming an
    // enum value therefore changes the key.
    Message = {"LIVEPVP_TOAST:" + EnumName(type), ""};
    // Moved last, because DisplayName is read through `player` above.
    RefPlayer = std::move(player);
}

LivePVPToastModel::LivePVPToastModel(const Ref<LivePVPInviteModel>& invite)
    : LivePVPToastModel(invite->PlayerModel, invite->GameId, LivePVPToastType::INVITE_ANSWER) {
    Invite = invite;
    IgnoreCooldown = true;
    // Captures the invitation and not the model, so the model doesn't own a reference to itself.
    TestValid = [invite] { return !invite->IsExpired(); };
}

namespace {

// Stands on the same node as the toast's ToastVM, and adds the buttons. The toast of an invitation stays
// until the invitation expires.
class LivePVPToastVM final : public ObservableBehaviour {
    // In seconds. The offer to continue a match stays longer, because the player has just started the
    // program.
    static constexpr double TOAST_DURATION = 5, ContinueOfferSeconds = 15;

    void Fields(ObservableBinder& binder) override {
        SCREEN_FIELDS(binder, _acceptAction, _rejectAction, _canReject, _endTime, _hasTimer, _gameLocale,
            _showIconDifferentLanguage);
        ObservableBehaviour::Fields(binder);
    }
    void OnStarted() override {
        ObservableBehaviour::OnStarted();
        _view = node->Get<ToastVM>();
        _toast = _view->Model().As<LivePVPToastModel>();
        // Without a live toast model, the view stays passive, and OnDestroyed skips its work by
        // the same test.
        if (!_toast) return;
        _canReject.Set(bool(_toast->OnCancel));
        RestartTimer();
        if (auto& invite = _toast->Invite) {
            _expiryConnection = invite->OnExpirationTimeUpdated.Connect([this] { RestartTimer(); });
            // Counted before the event is raised, so that its listeners see the new number.
            ++invite->ToastCount;
            LivePVPOnPendingInviteUpdatedEvent::Raise();
        }
        Service<IGameDataService> games;
        if (auto game = games->GetGameById(_toast->RefId)) {
            ShowLanguage(*game);
        } else if (_toast->Invite && !_toast->RefId.Empty()) {
            // Only an invitation's game is fetched from the server. The toast may be gone when the
            // answer arrives, hence the weak reference.
            games->GetGameFromServer(_toast->RefId, [self = Weak(this)](const auto& answer) {
                if (self && answer && answer->Data) self->ShowLanguage(*answer->Data);
            });
        }
        Publish(LivePVPUIAnalytics::ONLINE_NOW_TOAST_LOADED);
    }
    void OnDestroyed() override {
        ObservableBehaviour::OnDestroyed();
        if (!_toast || !_toast->Invite) return;
        --_toast->Invite->ToastCount;
        if (!_hasEnded && _toast->OnRemoved) _toast->OnRemoved();
        LivePVPOnPendingInviteUpdatedEvent::Raise();
    }
    static void Publish(LivePVPUIAnalytics event) {
        Service<ILivePVPService>()->PublishSysUIAnalytics(event);
    }

    void ShowLanguage(const GameDetailDto& game) {
        _gameLocale.Set(game.GameLocale().value_or(GameLocale::Unknown));
        _showIconDifferentLanguage.Set(_gameLocale != Service<ILexaroProfileService>()->PrimaryLanguage());
    }
    // An invitation closes at its expiration time, and runs again through here when that time
    // changes. Other toasts have no countdown and close after 15 seconds for GO_ON, or 5 for the
    // other kinds.
    void RestartTimer() {
        _hasTimer.Set(_toast->Invite != nullptr);
        if (!_toast->Invite) {
            return _closeTimer.Start(
                _toast->Kind == LivePVPToastType::GO_ON ? ContinueOfferSeconds : TOAST_DURATION);
        }
        _endTime.Set(_toast->Invite->ExpirationTime);
        _closeTimer.Start(_toast->Invite->ExpirationTime);
    }
    // `action` must be a callback of the model, because only the model is kept alive here. After
    // KillToast, this view may be destroyed, so the code below it must not touch a member.
    void CloseWith(Function<void()>& action) {
        if (_view->IsKilled()) return;
        auto toast = _toast;  // keeps `action` alive if KillToast destroys this view
        // Set before KillToast, because OnDestroyed would otherwise call OnRemoved in addition to
        // `action`.
        _hasEnded = true;
        _closeTimer.Stop();
        _view->KillToast();
        if (action) action();
    }
    void Accept() {
        Publish(LivePVPUIAnalytics::ONLINE_NOW_TOAST_ACCEPT);
        CloseWith(_toast->OnAccept);
    }
    void Reject() {
        if (!_toast->Invite) Publish(LivePVPUIAnalytics::ONLINE_NOW_TOAST_CANCEL);
        CloseWith(_toast->OnCancel);
    }

    Weak<ToastVM> _view;
    Ref<LivePVPToastModel> _toast;
    Observable<Action<>> _acceptAction{{this, &LivePVPToastVM::Accept}},
        _rejectAction{{this, &LivePVPToastVM::Reject}};
    Observable<DateTime> _endTime;
    Observable<bool> _hasTimer, _canReject, _showIconDifferentLanguage;
    Observable<GameLocale> _gameLocale;
    DelayedCallback _closeTimer{[this] { CloseWith(_toast->OnClose); }};
    Connection _expiryConnection;
    bool _hasEnded = false;
};

}

void RegisterLiveToast() {
    REGISTER_PARTS(LivePVPToastVM);
}

}

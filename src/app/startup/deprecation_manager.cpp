/*
 * Checks the version's status and turns it into a dialog, a restart or a plain answer. A check
 * goes from Refresh to OnLoad, which first obeys an order to clear the caches and then tries to
 * show a dialog. Complete answers the waiting callbacks, either directly or when the player closes
 * the dialog. The list of callbacks marks a check under way, and `_isDialogOpen` keeps a second
 * dialog from opening over the first.
 */
#include "app/startup/deprecation_manager.h"

#include "app/startup/api/web_pages.h"
#include "engine/device.h"
#include "framework/mvvm/client_events.h"
#include "framework/mvvm/game_console.h"
#include "framework/mvvm/player_prefs_proxy.h"
#include "framework/shell/api/native_popups.h"
#include "framework/shell/api/teardown_service.h"
#include "platform/foundation/clock.h"
#include "platform/network/api/network_health_service.h"

namespace Lexaro {

DeprecationManager::DeprecationManager() {
    // A player who comes back while the last status wasn't Ok gets a new check. Offline, the last
    // known status is handled again, so a blocked version stays blocked without a connection.
    _lasting += DomainEvents::RegisterDomainEventHandler<ApplicationPauseEvent>([this](auto& e) {
        if (e.IsPaused || IsOk()) return;
        if (NetworkHealthHelper::IsInternetReachable()) {
            Refresh();
        } else {
            OnLoad(nullptr);
        }
    });
    _lasting += GameConsole::AddCallback(
        "deprecation-set", [this](int which) { SimulateStatus(which); },
        "[deprecation-set N] 0: default, 1: soft deprecation, 2: hard deprecation, 3: server maintenance");
}

// Changes nothing on the screen by itself; the next Refresh uses the simulated status in place of
// a request.
void DeprecationManager::SimulateStatus(int which) {
    using enum VersionStatus;
    constexpr std::array statuses{Ok, Ok, Deprecated, Maintenance};  // by the command's argument
    if (which < 0 || which >= int(statuses.size())) return Log::Warn("Parameter out of range");
    // Cleared before the test for 0, so that 0 leads back to the server's answers. An argument out
    // of range returns earlier and keeps the current simulation.
    _simulatedStatus = nullptr;
    if (which == 0) return Log::Info("Resetting deprecation service to default");
    _simulatedStatus = Make<VersionStatusResponse>();
    _simulatedStatus->Status = statuses[size_t(which)];
    // ShowDialog looks at updates before maintenance. With an update available, argument 3 would
    // first bring up the optional update. Argument 1 is Ok with an update, which is the soft
    // deprecation.
    _simulatedStatus->UpdateAvailable = _simulatedStatus->Status != Maintenance;
    _simulatedStatus->DownloadUrl = WebPages::ApplicationUpdate();
    _simulatedStatus->Message = Concat("From command \"deprecation-set ", which, '"');
    _simulatedStatus->AcceptButtonText = "OK";
    _simulatedStatus->CancelButtonText = "Cancel";
}

void DeprecationManager::Refresh(Answer<bool> callback) {
    // With a good last status the client needn't wait for the network. The check still runs and
    // may open a dialog later.
    if (IsOk()) callback(true);
    // A check is under way as long as there are callbacks. So this one is kept even if it has just been
    // called; an Answer does nothing the second time.
    _callbacks.push_back(std::move(callback));
    // The check that is already under way will answer this callback too.
    if (_callbacks.size() > 1) return;
    if (_simulatedStatus) return OnLoad(_simulatedStatus);
    // The answer may come after the manager is gone, so the request holds it weakly.
    Service<VersionStatusService>()->CheckStatus([self = Weak(this)](const auto& response) {
        if (self) self->OnLoad(response.IsSuccess() ? response.Data : nullptr);
    });
}

void DeprecationManager::OnLoad(const Ref<VersionStatusResponse>& newStatus) {
    if (newStatus) _status = newStatus;
    ClearCacheIfRequested();
    // The new status is kept, but the callbacks go on waiting: the open dialog calls Complete when
    // it closes.
    if (_isDialogOpen) return;
    if (!ShowDialog()) Complete();
}

void DeprecationManager::ClearCacheIfRequested() {
    // This preference holds the date of the last order from the server that was carried out.
    constexpr const char* key = "ClearLocalCacheDate";
    DateTime now = Clock::Instance()->ServerTime();
    // On the first start the current time is saved, so orders given before it are never carried
    // out here.
    if (!PlayerPrefsProxy::HasKey(key)) return PlayerPrefsProxy::PutDateTime(key, now);
    auto requestedDate = _status->ClearLocalCacheDate;
    // An equal date means that this order was already obeyed. With 1 May saved, an order of 1 May
    // is skipped and one of 2 May is carried out.
    if (!requestedDate || *requestedDate <= PlayerPrefsProxy::GetDateTime(key, now)) return;
    Service<ITeardownService>()->Teardown(
        "Forced by version status response in deprecation manager", /*clearDiskCache=*/true);
    // Saved only now, because the restart may have deleted all preferences.
    PlayerPrefsProxy::PutDateTime(key, *requestedDate);
}

bool DeprecationManager::ShowDialog() {
    auto& status = *_status;
    if (IsOk() && !status.UpdateAvailable) return false;
    // A dialog without a message or button text isn't shown. The check then completes, and the
    // callbacks still get false if the status isn't Ok.
    if (status.AcceptButtonText.Empty() || status.Message.Empty()) {
        Log::Warn("Missing required parameters from VersionStatusResponse");
        return false;
    }
    Ref<NativePopupContent> dialog;
    Function<void()> accept = [url = status.DownloadUrl] { System::OpenUrl(url); };
    // The order of the cases matters: a forced update comes before an optional one, and that
    // before maintenance. The optional one is the only dialog with a cancel button.
    if (status.Status == VersionStatus::Deprecated) {
        Log::Info("Current Version is marked as HARD Deprecated");
        dialog = Make<NativePopupContent>();
    } else if (status.UpdateAvailable && !status.DownloadUrl.Empty() && !_hasSeenSoftDeprecation) {
        // Kept in memory only, so a new manager offers the update again.
        _hasSeenSoftDeprecation = true;
        Log::Info("Current Version is marked as SOFT Deprecated");
        auto question = Make<NativePopupDialog>();
        question->CancelButton = {{}, status.CancelButtonText};
        dialog = question;
    } else if (status.Status == VersionStatus::Maintenance) {
        Log::Info("Version is in maintenance mode. Stop everything");
        dialog = Make<NativePopupContent>();
        // There is nothing to download during maintenance, so accepting restarts the client
        // instead and keeps the disk cache.
        accept = [] { Service<ITeardownService>()->Teardown("Maintenance Popup", /*clearDiskCache=*/false); };
    } else {
        return false;
    }
    dialog->Message = {{}, status.Message};
    dialog->AcceptButton = {{}, status.AcceptButtonText};
    _isDialogOpen = true;
    dialog->Display(
        [self = Weak(this), accept = std::move(accept)](NativePopupContent::PopupActionStates choice) {
            if (!self) return;
            // Must be reset before OnLoad below, which would otherwise return early and not open
            // the dialog again.
            self->_isDialogOpen = false;
            self->Complete();
            if (choice == NativePopupContent::PopupActionStates::ACCEPT_ACTION) accept();
            // The player can't go on with a deprecated version, so the dialog opens again.
            if (self->_status->Status == VersionStatus::Deprecated) self->OnLoad(nullptr);
        });
    return true;
}

void DeprecationManager::Complete() {
    _isResolved = true;
    // The list is emptied first. A callback that calls Refresh thereby starts a new check instead
    // of joining the one that is ending.
    for (auto& waiting : std::exchange(_callbacks, {})) {
        // An exception from one callback must not keep the others from being answered.
        try {
            waiting(IsOk());
        } catch (...) {
            MainThread::Report("Failed running DeprecationManager init callback");
        }
    }
}

}

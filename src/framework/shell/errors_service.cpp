/*
 * Turns errors from domain events, failed requests and direct calls into popups, log warnings and
 * analytics events. Handle applies the limit of the error's code, then queues a popup config if a
 * generator is registered for that code. ProcessErrors moves the front of the queue to
 * _currentError, which holds back the others until the popup is dismissed, disappears or fails to
 * open. No queued popup opens before both Init and SetReady(true) have been called. The popup's
 * content sets up its buttons from the same config and reports back through ErrorDismissed.
 */
#include "framework/shell/errors_service.h"

#include "framework/mvvm/client_events.h"
#include "framework/mvvm/game_console.h"
#include "framework/shell/api/error_message_popup.h"
#include "framework/shell/api/navigation_service.h"
#include "framework/shell/api/popup.h"
#include "framework/shell/api/teardown_service.h"
#include "platform/foundation/clock.h"
#include "platform/foundation/errors.h"
#include "platform/network/harbix_network_request_factory.h"
#include "sdk/analytics/api/framework_events.h"

namespace Harbix {

struct ErrorAnalyticsEvent : AnalyticsEvent {
    int ErrorCode = 0, StatusCode = 0;
    Text FeatureRequested, LastGameTrigger;

    Text GetAnalyticsEventName() const override { return "error_event"; }
    Value::Map ToEventSpec() const override {
        return {{"error_code", ErrorCode}, {"status_code", StatusCode},
            {"feature_requested", FeatureRequested}, {"last_game_trigger", LastGameTrigger}};
    }
};

// Attempts to open an error's popup, one per second. After each MaxTriesInARow, the other errors get their
// turn. After MaxTries, the error is dropped.
static constexpr int MaxTriesInARow = 10, MaxTries = 60;

// Relies on the order of the codes: each code from the permanent game ban to the temporary device
// ban counts, both ends included.
bool IErrorsService::IsBanRelatedError(int errorCode) {
    using namespace Errors::Sessions;
    return errorCode >= UserIsPermanentlyBannedFromGame.ErrorCode &&
        errorCode <= DeviceIsTemporarilyBannedFromGame.ErrorCode;
}

ErrorsService::ErrorsService() {
    _lasting += DomainEvents::RegisterDomainEventHandler<ErrorDomainEvent>([this](auto& e) { Handle(e); });
    _lasting += DomainEvents::RegisterDomainEventHandler<GameTriggerInvokedEvent>(
        [this](auto& e) { _lastGameTrigger = e.Trigger; });
    // A state other than COMPLETE makes the service unready again. Errors are still queued then,
    // but they wait.
    _lasting += DomainEvents::RegisterDomainEventHandler<StartupStateChangeEvent>(
        [this](auto& e) { SetReady(e.State == StartupState::COMPLETE); });
    // A popup that is removed without being closed doesn't call
    // ErrorDismissed, so its disappearance is noticed here.
    _lasting += DomainEvents::RegisterDomainEventHandler<PopupServiceChangedEvent>(
        [this](const PopupServiceChangedEvent& e) {
            // While a popup is opening or loading, the current error's popup can be missing from
            // the list although it is still to come.
            if (!_currentError || e.Opening || _popups->IsLoadingAnyPopup()) return;
            const bool isStillOpen = std::ranges::any_of(e.Popups,
                [&](Popup* popup) { return popup->Content->popupConfig.Get() == _currentError.Get(); });
            if (isStillOpen) return;
            // Must be cleared before the routine runs, since ProcessErrors returns while there is
            // a current error. The error isn't queued again, so it counts as dismissed.
            _currentError = nullptr;
            _routines.Start(ProcessErrorsLater(0));
        });
}

void ErrorsService::Init() {
    // The exchange returns the old flag, so a second call leaves before it connects the handlers
    // twice.
    if (std::exchange(_isInit, true)) return;
    _lasting += Service<HarbixNetworkRequestFactory>()->OnRequestFailure.Connect([this](auto failure) {
        ErrorDomainEvent event(failure.Error, [retry = failure.Retry] { (*retry)(); }, failure.Context);
        // A failure without an error must not be dereferenced here; Handle then ignores it. If the
        // error isn't to be shown, it is still counted, logged and reported.
        Handle(event, failure.Error && ShowsFailedRequests(*failure.Error));
    });
    // When many requests fail together, the first failure is handled and later ones of the same
    // code are ignored for 30 seconds. The two codes below are counted separately.
    const ReportingLimit onceInHalfMinute{.MaxCount = 1, .TimeoutDuration = TimeSpan::FromSeconds(30)};
    RegisterErrorLimit(Errors::General::NetworkingError, onceInHalfMinute);
    RegisterErrorLimit(Errors::General::NetworkRequestTimedOut, onceInHalfMinute);
    _lasting += GameConsole::AddCallback(
        "show-error-popup", [this](Text code) { ShowErrorPopup(code); },
        "[show-error-popup ERROR_CODE] Show popup for error code, if it is registered");
}

// A later registration for the same code replaces the earlier one, and an empty generator removes
// it. Popups that already wait keep the config they were made with.
void ErrorsService::RegisterMessage(const Ref<Error>& error, Generator generator) {
    if (generator) {
        _messages[error->ErrorCode] = {error, std::move(generator)};
    } else {
        _messages.erase(error->ErrorCode);
    }
}

// A new limit keeps the count and start time of a code that already has an entry, so its running
// period goes on. Removing the limit forgets them.
void ErrorsService::RegisterErrorLimit(const Ref<Error>& error, std::optional<ReportingLimit> limit) {
    if (limit) {
        _limits[error->ErrorCode].limit = *limit;
    } else {
        _limits.erase(error->ErrorCode);
    }
}

// ---- From a failure to its popup ----

void ErrorsService::HandleError(Ref<Error> error, Action<> retry, Text featureRequested) {
    Handle(ErrorDomainEvent(std::move(error), std::move(retry), std::move(featureRequested)));
}

// The limit comes first, so an ignored error leaves no popup, log entry or analytics event. An
// error without a registered message is still logged and reported.
void ErrorsService::Handle(const ErrorDomainEvent& event, bool show) {
    if (!event.Error || !CheckReportingThresholds(*event.Error)) return;
    if (show) QueueError(event);
    Log()
        .WithDimension("feature_requested", event.FeatureRequested)
        .WithDimension("error_message", event.Error->Message)
        .WithDimension("error_stacktrace", event.Error->StackTrace)
        .Warn("Error for feature_requested");
    ErrorAnalyticsEvent report;
    report.ErrorCode = event.Error->ErrorCode;
    report.StatusCode = event.Error->StatusCode;
    report.FeatureRequested = event.FeatureRequested;
    report.LastGameTrigger = _lastGameTrigger;
    AnalyticsModule().Publish(report);
}

// The period starts at the first counted error, and ignored errors don't extend it. With MaxCount
// 1 and 30 seconds, an error at second 0 passes, one at second 10 is ignored, and one at second 30
// starts a new period and passes.
bool ErrorsService::CheckReportingThresholds(const Error& error) {
    auto found = _limits.find(error.ErrorCode);
    if (found == _limits.end()) return true;
    auto& [limit, count, firstError] = found->second;
    DateTime now = Clock::Instance()->DeviceTime();
    if (!firstError || now - *firstError >= limit.TimeoutDuration) {
        firstError = now;
        count = 0;
    } else if (count >= limit.MaxCount) {
        return false;
    }
    ++count;
    return true;
}

void ErrorsService::QueueError(const ErrorDomainEvent& event) {
    auto message = _messages.find(event.Error->ErrorCode);
    if (message == _messages.end()) return;
    auto hasSameCode = [&](const Ref<ErrorMessageConfig>& other) {
        return other && other->Error->ErrorCode == event.Error->ErrorCode;
    };
    // One popup per code is enough, whether it is open or waiting. The later error's Retry is
    // dropped with it, so the popup keeps the first one.
    if (hasSameCode(_currentError) || std::ranges::any_of(_waitingErrors, hasSameCode)) return;

    auto config = message->second.generator(event.Error);
    // The generator's own Error and Retry take precedence. Error must be set before the config
    // enters the queue, because the comparisons of codes dereference it.
    if (!config->Error) config->Error = event.Error;
    if (!config->Retry) config->Retry = event.Retry;
    // Finds the first waiting error with a lower priority, so equal ones keep their order of
    // arrival. With 5, 3, 3 waiting, a new 4 goes after the 5 and a new 3 goes to the end.
    const auto place = std::ranges::find_if(
        _waitingErrors, [&](auto& other) { return other->ErrorPriority < config->ErrorPriority; });
    _waitingErrors.insert(place, config);
    ProcessErrors();
}

// Matches by code, so any instance of the error will do. The current error has already left the
// queue, so its popup stays open.
void ErrorsService::DropWaitingPopup(const Ref<Error>& error) {
    std::erase_if(_waitingErrors, [&](auto& config) { return config->Error->ErrorCode == error->ErrorCode; });
}

void ErrorsService::ProcessErrors() {
    if (!_isInit || !_isReady || _waitingErrors.empty() || _currentError) return;
    // Set before OpenPopup, so that the callback finds its error as the current one even if it is
    // called at once.
    _currentError = _waitingErrors.front();
    _waitingErrors.pop_front();
    _popups->OpenPopup(
        _currentError, false, [self = Weak(this), config = _currentError](PopupContent* content) {
            // The content may belong to another config, which counts as a failure. If the service
            // is gone or the error is no longer the current one, there is nothing left to retry.
            const bool hasOpened = content && content->popupConfig.Get() == config.Get();
            if (self && self->_currentError == config && !hasOpened) self->OnPopupFailed(config);
        });
}

// The popup can't be loaded, popups are paused, or another error's popup of the same kind is open. The error
// goes back to the waiting ones.
void ErrorsService::OnPopupFailed(const Ref<ErrorMessageConfig>& config) {
    // Counts failures of the same config in a row; a failure of another one starts again at 1.
    // Failures 1 to 9 put the error back in front, the 10th puts it at the end. MaxTries is
    // checked first because 60 is a multiple of 10 too, and the error then stays out of the queue.
    _failedTries = _lastFailedError == config ? _failedTries + 1 : 1;
    _lastFailedError = config;
    _currentError = nullptr;
    if (_failedTries >= MaxTries) {
        Log::Error("An error's popup does not open", {{"error_code", config->Error->ErrorCode}});
    } else if (_failedTries % MaxTriesInARow == 0) {
        _waitingErrors.push_back(config);
    } else {
        _waitingErrors.push_front(config);
    }
    // Cancels an attempt that is already scheduled, so that the next one comes a full second after
    // this failure.
    _routines.StopAll();
    _routines.Start(ProcessErrorsLater(1));
}

Routine ErrorsService::ProcessErrorsLater(double seconds) {
    co_await Seconds(seconds);
    ProcessErrors();
}

// Compares addresses, not codes. A popup opened from the console has a config that was never the
// current one, so closing it doesn't release the queue.
void ErrorsService::ErrorDismissed(const ErrorMessageConfig& config) {
    if (_currentError.Get() == &config) _currentError = nullptr;
    ProcessErrors();
}

// Becoming unready only holds back further popups; an open one stays.
void ErrorsService::SetReady(bool ready) {
    _isReady = ready;
    ProcessErrors();
}

// Opens the popup directly, past the queue, the limits and the reports. Text that isn't a number
// is read as 0, and an unregistered code logs the known ones instead.
void ErrorsService::ShowErrorPopup(const Text& code) {
    int number = std::atoi(code.CStr());
    if (auto message = _messages.find(number); message != _messages.end()) {
        auto config = message->second.generator(message->second.error);
        if (!config->Error) config->Error = message->second.error;
        return _popups->OpenPopup(config);
    }
    std::string codes;
    for (auto& [known, message] : _messages) codes += Concat(codes.empty() ? "" : ", ", known);
    Log()
        .WithDimension("error_code", number)
        .WithDimension("error_keys", codes)
        .Info("No error popup registered, only registered popup for error_keys");
}

// ---- The popup ----

void ErrorMessagePopupContent::Fields(ObservableBinder& binder) {
    SCREEN_FIELDS(binder, _hasSupportButton, _openSupportPage);
    DynamicGamePopupContent::Fields(binder);
}

// The base runs first, so the button settings made here have the last word. ForceReload takes
// precedence over a retry. Without either, a single OK button remains, since there is nothing to
// cancel.
void ErrorMessagePopupContent::ProcessConfig() {
    DynamicGamePopupContent::ProcessConfig();
    auto& config = ErrorConfig();
    _hasSupportButton.Set(config.CustomerSupportButtonModel.IsVisible);
    if (config.ForceReload) {
        acceptButtonLocalizationKey = "ERROR_MESSAGING:RESTART_BUTTON";
        acceptButtonString = "Restart";
        return;
    }
    isCancelButtonVisible = config.OffersRetry();
    if (config.OffersRetry()) {
        acceptButtonLocalizationKey = "ERROR_MESSAGING:RETRY";
        acceptButtonString = "Retry";
    } else {
        acceptButtonLocalizationKey = "ERROR_MESSAGING:OK";
        acceptButtonString = "OK";
    }
}

void ErrorMessagePopupContent::Accept() {
    // A second press while the popup closes must not reload or retry twice.
    if (IsBeingClosed()) return;
    auto& config = ErrorConfig();
    PopupContent::Accept();
    if (config.ForceReload) {
        Service<ITeardownService>()->Teardown("Error Message popup with ForceReload", false);
    } else if (config.OffersRetry()) {
        config.Retry();
    }
    // Comes last, so that the reload or retry has been called before the next waiting error can
    // open its popup.
    Service<IErrorsService>()->ErrorDismissed(config);
}

// Closes the popup as Accept does, but then nothing is reloaded or tried again.
void ErrorMessagePopupContent::Cancel() {
    PopupContent::Accept();
    Service<IErrorsService>()->ErrorDismissed(ErrorConfig());
}

void ErrorMessagePopupContent::OnIntroComplete() {
    analyticsModule.PublishOpenPopupContentAnalytic(*popupConfig->PopupContentAnalyticsModel);
}

void ErrorMessagePopupContent::OnClose() {
    analyticsModule.PublishClosePopupContentAnalytic(*popupConfig->PopupContentAnalyticsModel);
    DynamicGamePopupContent::OnClose();
}

// Doesn't call ErrorDismissed, so the error stays the current one until its popup is closed or
// disappears. Without an article, the general help view opens.
void ErrorMessagePopupContent::OpenSupportPage() {
    analyticsModule.PublishContactSupportButtonPressedAnalytic(*popupConfig->PopupContentAnalyticsModel);
    const Text& article = ErrorConfig().CustomerSupportButtonModel.SupportArticleID;
    Service<INavigationService> navigation;
    if (article.Empty()) {
        navigation->Navigate(NavigationViews::HELP);
    } else {
        navigation->OpenFaqArticle(article);
    }
}

}

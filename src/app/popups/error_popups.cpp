/*
 * Shows errors and plain messages in popups, from texts given by a feature or from an error code.
 * ProcessConfig runs the inherited version first and then overrides titles, texts and buttons with
 * what the config holds. Buttons run optional callbacks, send support analytics or navigate. The
 * popup for an account in use elsewhere goes further: it claims this device from the server,
 * reloads the player's data and returns to the lobby once the answer has arrived.
 */
#include "app/popups/api/error_popups.h"

#include "app/startup/api/version_extension.h"
#include "framework/shell/api/navigation_service.h"
#include "framework/shell/api/popups_service.h"
#include "framework/shell/api/teardown_service.h"
#include "framework/shell/api/trigger_service.h"
#include "metagame/api/profile_service.h"
#include "platform/foundation/api/records/account_routes.h"
#include "platform/network/api/network_health_service.h"
#include "platform/network/harbix_network_request_factory.h"
#include "sdk/analytics/api/event_data_service.h"

namespace Lexaro {

static void CallIfSet(const Action<>& callback) {
    if (callback) callback();
}

// ---- Errors reported by features ----

void ErrorPopupContent::Fields(ObservableBinder& binder) {
    SCREEN_FIELDS(binder, _message, _arguments);
    PopupContent::Fields(binder);
}

void ErrorPopupContent::ProcessConfig() {
    PopupContent::ProcessConfig();
    auto& config = ConfigAs<Config>();
    // A localized text wins. Otherwise the plain text serves as both key and default, and if that
    // is empty too, the result is empty.
    auto localizedOr = [](const LocalizableString& text, const Text& plain) {
        return text.Empty() ? LocalizableString{plain, plain} : text;
    };
    _arguments.Set(config.Args);
    _message.Set(localizedOr(config.localizedMessage, config.message));
    // With no title in the config, the title that the popup already has stays in place.
    if (auto title = localizedOr(config.localizedTitle, config.title); !title.Empty()) {
        titleLocalizationKey = title.Key;
        titleString = title.DefaultValue;
    }
    acceptButtonLocalizationKey = config.mainButtonLocalizationKey.OrIfEmpty(acceptButtonLocalizationKey);
    isCancelButtonVisible = config.isCloseButtonVisible;
}

void ErrorPopupContent::Accept() {
    PopupContent::Accept();
    // The callback runs after the inherited Accept, so the popup has already been accepted when
    // the feature's code starts. OkCancelErrorPopupContent does it the other way round.
    CallIfSet(ConfigAs<Config>().mainButtonCallback);
}

void ErrorPopupContent::Cancel() {
    PopupContent::Cancel();
    CallIfSet(ConfigAs<Config>().closeButtonCallback);
}

void ZizErrorPopupContent::Fields(ObservableBinder& binder) {
    SCREEN_FIELDS(binder, _hasSupportButton, _onSupportButtonPressed);
    ErrorPopupContent::Fields(binder);
}

void ZizErrorPopupContent::ProcessConfig() {
    ErrorPopupContent::ProcessConfig();
    // The support config is optional: with any other kind of config _support is null, the button
    // stays hidden and no analytics are sent on opening or closing.
    _support = popupConfig.As<SupportConfig>();
    _hasSupportButton.Set(_support && _support->CustomerSupportButtonModel.IsVisible);
}

void ZizErrorPopupContent::OnIntroComplete() {
    if (_support) analyticsModule.PublishOpenPopupContentAnalytic(*_support->PopupContentAnalyticsModel);
}

void ZizErrorPopupContent::OpenSupport() {
    // _support is used without a check here, which relies on the button being visible only when
    // _support is set.
    analyticsModule.PublishContactSupportButtonPressedAnalytic(*_support->PopupContentAnalyticsModel);
    Service<INavigationService>()->OpenFaqArticle(_support->CustomerSupportButtonModel.SupportArticleID);
}

void ZizErrorPopupContent::OnClose() {
    if (_support) analyticsModule.PublishClosePopupContentAnalytic(*_support->PopupContentAnalyticsModel);
    ErrorPopupContent::OnClose();
}

// ---- Plain messages ----

void MessagePopupContent::Fields(ObservableBinder& binder) {
    SCREEN_FIELDS(binder, _localizedMessage);
    PopupContent::Fields(binder);
}

void MessagePopupContent::ProcessConfig() {
    PopupContent::ProcessConfig();
    auto& config = ConfigAs<Config>();
    // The plain message becomes the default value of a text with an empty key, unlike in
    // ErrorPopupContent, where it is the key as well.
    _localizedMessage.Set(
        config.localizedMessage.Empty() ? LocalizableString{{}, config.message} : config.localizedMessage);
}

void OkCancelErrorPopupContent::Fields(ObservableBinder& binder) {
    SCREEN_FIELDS(binder, _messageText);
    PopupContent::Fields(binder);
}

void OkCancelErrorPopupContent::ProcessConfig() {
    PopupContent::ProcessConfig();
    auto& config = ConfigAs<Config>();
    _messageText.Set(config.messageText);
    // Title and button text are replaced even when the config leaves them empty, so callers have
    // to supply both.
    titleLocalizationKey = config.titleText.Key;
    titleString = config.titleText.DefaultValue;
    acceptButtonLocalizationKey = config.okText.Key;
    acceptButtonString = config.okText.DefaultValue;
}

void OkCancelErrorPopupContent::Accept() {
    // The callback comes before the inherited Accept, so it runs while the popup has not yet been
    // accepted. Cancel keeps the same order.
    CallIfSet(ConfigAs<Config>().onOkPressed);
    PopupContent::Accept();
}

void OkCancelErrorPopupContent::Cancel() {
    CallIfSet(ConfigAs<Config>().onCancelPressed);
    PopupContent::Cancel();
}

// ---- Errors by their code ----

void TextErrorMessagePopupContent::Fields(ObservableBinder& binder) {
    SCREEN_FIELDS(binder, _errorName, _errorText, _errorCode, _errorCodeText, _statusCode, _statusCodeText,
        _versionNumber);
    ErrorMessagePopupContent::Fields(binder);
}

void TextErrorMessagePopupContent::ProcessConfig() {
    ErrorMessagePopupContent::ProcessConfig();
    auto& error = *ErrorConfig().Error;
    auto config = popupConfig.As<Config>();
    // Errors may also come with another kind of config. Then there is no lobby button and the
    // accept button keeps its usual text.
    _lobbyButton = config && config->LobbyButton;
    if (_lobbyButton) {
        acceptButtonLocalizationKey = "ERROR_MESSAGING:LOBBY";
        acceptButtonString = "Back to the lobby";
    }
    // An error without a title of its own gets the popup's usual title.
    titleString = LocalizableString{titleLocalizationKey, titleString}.Localize();
    // The old key is used up in the line above, so it may be replaced only now. Error code 42, for
    // example, gives the key "ERROR_TITLE:42", with the usual title, already localized, as its
    // default.
    titleLocalizationKey = Concat("ERROR_TITLE:", error.ErrorCode);
    // An error code without a name of its own falls back to the general name, and one without a
    // text falls back to the message in the error.
    _errorName.Set({Concat("ERROR_NAME:", error.ErrorCode), "ERROR_NAME"_text.Localize()});
    _errorText.Set({Concat("ERROR_TEXT:", error.ErrorCode), error.Message});
    _errorCode.Set(error.ErrorCode);
    _statusCode.Set(error.StatusCode);
    _versionNumber.Set(VersionExtension::DisplayVersionFull());
    isCancelButtonVisible = true;
}

void TextErrorMessagePopupContent::OnClose() {
    // Tied to closing and not to the accept button, because the cancel button is visible as well.
    if (_lobbyButton) Service<INavigationService>()->Navigate(NavigationViews::LOBBY_HOME);
    ErrorMessagePopupContent::OnClose();
}

// ---- The account is in use on another device ----

void MultipleDeviceErrorPopupContent::ProcessConfig() {
    ErrorMessagePopupContent::ProcessConfig();
    acceptButtonLocalizationKey = "MULTIPLE_DEVICES_ACCEPT";
    acceptButtonString = "Play here";
    Service<IEventDataService>()->ServerPush();
}

void MultipleDeviceErrorPopupContent::Accept() {
    // During the ftue no device is claimed: the game is torn down instead, with its disk cache
    // cleared.
    if (Service<ITriggerService>()->FtueRunning()) {
        return Service<ITeardownService>()->Teardown(
            "Multiple Device detected while ftue was running", /*clearDiskCache=*/true);
    }
    // Further presses are ignored while a claim is pending. The flag is reset by the timeout, not
    // by the answer.
    if (std::exchange(_isClaimingDevice, true)) return;
    // After this time the player can try again, even if the server hasn't answered the request yet.
    constexpr double claimTimeoutSeconds = 10;
    _claimTimeout = TickerTimeout(claimTimeoutSeconds, [this] {
        _isClaimingDevice = false;
        NetworkHealthHelper::CheckInternetReachableWithNetworkTimeoutPopup();
    });
    auto claim = Api::SetDevice().At(NetworkRequestPriority::Alone);
    // The answer may arrive after the popup has gone, so the callback holds a weak reference. An
    // answer that comes after the timeout is still handled if the popup exists.
    Service<INetworkRequestService>()->SendNetworkRequest(std::move(claim), [self = Weak(this)](auto) {
        if (self) self->OnDeviceClaimed();
    });
}

void MultipleDeviceErrorPopupContent::OnDeviceClaimed() {
    // Stopped first, or the timeout could still report a network problem after the claim has been
    // answered.
    _claimTimeout.Dispose();
    Service<IEventDataService>()->ServerPull();
    Service<ILexaroProfileService> profiles;
    // The other device may have changed the profile.
    if (profiles->Self()) profiles->SetDirty(profiles->Self()->UserId);
    profiles->LoadSelf(nullptr);
    // Calls the inherited Accept on purpose: the one in this class would return early or start
    // another claim.
    ErrorMessagePopupContent::Accept();
    Service<IPopupsService>()->DestroyAllPopups();
    Service<INavigationService>()->Navigate(NavigationViews::LOBBY_HOME);
}

}

// Popups with which a feature tells the player that something went wrong, or shows a plain message.
//
//   auto config = Make<ErrorPopupContent::Config>();
//   config->localizedMessage = "UNABLE_TO_LOAD_FRIENDS"_text;
//   _popups->OpenPopup(config);
#pragma once
#include "base/answer.h"
#include "framework/assets/api/localizable_string.h"
#include "framework/shell/api/error_message_popup.h"
#include "platform/foundation/clock.h"

namespace Lexaro {

class ErrorPopupContent : public PopupContent {
public:
    struct Config : PopupConfig {
        LocalizableString localizedTitle, localizedMessage;
        Text title, message;  // used without the localized ones; key and English text at once
        Text Args;            // replaces {0} in the message
        Text mainButtonLocalizationKey;
        Action<> mainButtonCallback, closeButtonCallback;
        bool isCloseButtonVisible = false;

        explicit Config(Text asset = "ErrorPopupContent", Text bundle = "globals/prefabs.ab")
            : PopupConfig(std::move(asset), std::move(bundle)) {}
    };

    void ProcessConfig() override;
    void Accept() override;
    void Cancel() override;

protected:
    void Fields(ObservableBinder& binder) override;

private:
    Observable<LocalizableString> _message;
    Observable<Text> _arguments;
};

// The same popup, with the mascot who says the message.
class ZizErrorPopupContent : public ErrorPopupContent {
public:
    struct Config : ErrorPopupContent::Config {
        Config() : ErrorPopupContent::Config("ZizErrorPopupContent", "popups/errors.ab") {}
    };
    struct SupportConfig : ErrorPopupContent::Config {
        ::Harbix::CustomerSupportButtonModel CustomerSupportButtonModel =
            ::Harbix::CustomerSupportButtonModel::Purchases();
        SupportConfig() : Config("ZizSupportPopupContent", "popups/errors.ab") {}
    };

    void ProcessConfig() override;
    void OnIntroComplete() override;
    void OnClose() override;

private:
    void Fields(ObservableBinder& binder) override;
    void OpenSupport();

    Ref<SupportConfig> _support;
    Observable<bool> _hasSupportButton;
    Observable<Action<>> _onSupportButtonPressed{{this, &ZizErrorPopupContent::OpenSupport}};
};

class MessagePopupContent : public PopupContent {
public:
    struct Config : PopupConfig {
        Text message;  // shown as it is, if localizedMessage is empty
        LocalizableString localizedMessage;
        Answer<> callback;  // called when the popup has gone, even if the player didn't close it

        Config() : PopupConfig("MessagePopupContent", "globals/prefabs.ab") {}
    };

    void ProcessConfig() override;
    void Settle() override { ConfigAs<Config>().callback(); }

private:
    void Fields(ObservableBinder& binder) override;

    Observable<LocalizableString> _localizedMessage;
};

class OkCancelErrorPopupContent : public PopupContent {
public:
    struct Config : ErrorMessageConfig {
        LocalizableString titleText, messageText, okText;
        Action<> onOkPressed, onCancelPressed;

        Config() : ErrorMessageConfig("OkCancelErrorPopupContent", "globals/prefabs.ab") {}
    };

    void ProcessConfig() override;
    void Accept() override;
    void Cancel() override;

private:
    void Fields(ObservableBinder& binder) override;

    Observable<LocalizableString> _messageText;
};

// Describes an error of the errors service. The texts have the keys ERROR_TITLE:, ERROR_NAME: and
// ERROR_TEXT:, each followed by the error's code.
class TextErrorMessagePopupContent : public ErrorMessagePopupContent {
public:
    struct Config : ErrorMessageConfig {
        bool LobbyButton = false;  // closing it leads to the lobby

        explicit Config(Text asset = "TextErrorPopupContent")
            : ErrorMessageConfig(std::move(asset), "globals/prefabs.ab") {
            AllowRetry = true;
            CustomerSupportButtonModel.SupportArticleID = Text();
        }
    };

    void ProcessConfig() override;
    void OnClose() override;

protected:
    void Fields(ObservableBinder& binder) override;

private:
    Observable<LocalizableString> _errorName, _errorText, _errorCodeText{"ERROR_CODE_LABEL"_text},
        _statusCodeText{"STATUS_CODE_LABEL"_text};
    Observable<int> _errorCode, _statusCode;
    Observable<Text> _versionNumber;
    bool _lobbyButton = false;
};

class NetworkErrorMessagePopupContent : public TextErrorMessagePopupContent {
public:
    struct NetworkErrorConfig : Config {
        NetworkErrorConfig() : Config("NetworkErrorPopupContent") {}
    };
};

// The account is in use on another device. Accepting moves it back to this device.
class MultipleDeviceErrorPopupContent : public ErrorMessagePopupContent {
public:
    struct MultipleDeviceErrorConfig : ErrorMessageConfig {
        MultipleDeviceErrorConfig()
            : ErrorMessageConfig("MultipleDeviceErrorPopupContent", "globals/prefabs.ab") {}
    };

    void ProcessConfig() override;
    void Accept() override;

private:
    void OnDeviceClaimed();
    bool _isClaimingDevice = false;
    TickerTimeout _claimTimeout;  // after it, the player can try again
};

}

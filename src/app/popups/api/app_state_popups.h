// Popups about the program itself. All except the first two are opened only by the server's rules.
#pragma once
#include "framework/shell/api/error_message_popup.h"
#include "framework/shell/api/native_popups.h"

namespace Lexaro {

class MaintenancePopupContent : public ErrorMessagePopupContent {
public:
    struct Config : ErrorMessageConfig {
        Config() : ErrorMessageConfig("MaintenancePopupContent", "globals/prefabs.ab") {
            AllowRetry = ForceReload = true;
        }
    };
};

// Whether the player's clock is running in a match or an arena round, or will run as soon as the opponent has
// played. The clock doesn't stop when the player leaves the program.
bool MayRunOutOfTime();

class QuitAppPopupContent : public PopupContent {
public:
    struct Config : PopupConfig {
        LocalizableString Message;

        Config();
    };
    void ProcessConfig() override;
    void OnOutroAfterAcceptComplete() override;

private:
    void Fields(ObservableBinder& binder) override;

    Observable<LocalizableString> _message;
};

// Accepting takes the player to the new version.
class UpdateAvailablePopupContent : public DynamicGamePopupContent {
public:
    struct Config : DynamicGamePopupConfig {
        Config()
            : DynamicGamePopupConfig("UpdateAvailablePopupContent", "popups/updateavailable/prefabs.ab") {}
    };
    void Accept() override;
};

class LexaroDeprecationPopup : public UpdateAvailablePopupContent {
public:
    struct Config : DynamicGamePopupConfig {
        explicit Config(bool isHard)
            : DynamicGamePopupConfig(isHard ? "harddeprecationpopupcontent" : "softdeprecationpopupcontent",
                  "popups/deprecation/prefabs.ab") {}
    };
};

// Texts and buttons of the popup, if the server's rules set them.
struct RateUsPopupModel : ModelBase {
    Text HeaderCopy, BodyCopy, AcceptButtonCopy, DismissButtonCopy;
    bool EnableCloseButton = true, EnableAcceptButtonStar = true;
};

class RateUsAndroidPopupContent : public DynamicGamePopupContent {
public:
    class Config : public DynamicGamePopupConfig {
    public:
        explicit Config(const Text& popupId);

    private:
        void FillDynamicEvent(DynamicContentEvent& event) const override;
        Text _templateId;
    };
    void ProcessConfig() override;

private:
    void Fields(ObservableBinder& binder) override;
    void RateUs();
    void LeaveFeedback();
    void ReportConversion(const char* button) const;

    Observable<LocalizableString> _body{"RATE_US_TEXT"_text}, _rateUsText{"RATE_US_ACCEPT"_text},
        _leaveFeedbackText{"RATE_US_FEEDBACK"_text};
    Observable<bool> _isRateUsIconActive{true};
    Observable<Action<>> _rateUs{{this, &RateUsAndroidPopupContent::RateUs}};
    Observable<Action<>> _leaveFeedback{{this, &RateUsAndroidPopupContent::LeaveFeedback}};
};

class RateUsInterstitial : public NativePopupDialog {
public:
    RateUsInterstitial();

private:
    void OnClickHandler(bool accepted) override;
};

// Welcomes players of the earlier game. The main button turns the pages.
class WelcomeToLexaroVaudryPopupContent : public DynamicGamePopupContent {
public:
    struct Config : DynamicGamePopupConfig {
        Config()
            : DynamicGamePopupConfig(
                  "WelcomeToLexaroVaudryPopupContent", "popups/welcometolexarovaudry/prefabs.ab") {}
    };
    static void Describe(PartFields& f);
    void Accept() override;

private:
    void Fields(ObservableBinder& binder) override;

    Observable<int> SlideIndex;
    int _slides = 1;
};

}

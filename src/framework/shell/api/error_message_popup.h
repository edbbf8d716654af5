// The base of the popups that report errors. Their accept button
// restarts the client, tries again, or only closes the popup.
#pragma once
#include "framework/shell/api/dynamic_game_popup.h"
#include "platform/foundation/api/records/errors_and_events.h"

namespace Harbix {

enum class ErrorPriority : int32_t { LOW = 0, MEDIUM = 1, HIGH = 2 };

struct CustomerSupportButtonModel {
    static constexpr const char* HELPSHIFT_FEEDBACK_AND_QUESTIONS_ARTICLE_ID = "3112";
    static constexpr const char* HELPSHIFT_UNSUCCESSFUL_PURCHASES_AND_REFUND_REQUESTS_ARTICLE_ID = "6169";

    bool IsVisible = false;
    Text SupportArticleID;  // if empty, the button opens the start of the help centre

    static CustomerSupportButtonModel Default() {
        return {.IsVisible = true, .SupportArticleID = HELPSHIFT_FEEDBACK_AND_QUESTIONS_ARTICLE_ID};
    }
    static CustomerSupportButtonModel Purchases() {
        return {.IsVisible = true,
            .SupportArticleID = HELPSHIFT_UNSUCCESSFUL_PURCHASES_AND_REFUND_REQUESTS_ARTICLE_ID};
    }
};

struct ErrorMessageConfig : DynamicGamePopupConfig {
    using DynamicGamePopupConfig::DynamicGamePopupConfig;

    ::Harbix::ErrorPriority ErrorPriority = ::Harbix::ErrorPriority::LOW;
    bool AllowRetry = false;
    bool ForceReload = false;  // the accept button restarts the client
    Ref<::Kindrel::Error> Error;
    Action<> Retry;
    ::Harbix::CustomerSupportButtonModel CustomerSupportButtonModel =
        ::Harbix::CustomerSupportButtonModel::Purchases();

    bool OffersRetry() const { return !ForceReload && AllowRetry && Retry; }
};

class ErrorMessagePopupContent : public DynamicGamePopupContent {
public:
    void ProcessConfig() override;
    void Accept() override;
    void Cancel() override;
    void OnIntroComplete() override;
    void OnClose() override;

protected:
    void Fields(ObservableBinder& binder) override;
    ErrorMessageConfig& ErrorConfig() const { return ConfigAs<ErrorMessageConfig>(); }

private:
    void OpenSupportPage();

    Observable<bool> _hasSupportButton;
    Observable<Action<>> _openSupportPage{{this, &ErrorMessagePopupContent::OpenSupportPage}};
};

}

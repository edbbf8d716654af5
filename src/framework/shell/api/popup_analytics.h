// The analytics events of popups.
#pragma once
#include "framework/mvvm/model_base.h"
#include "sdk/analytics/api/analytics_module.h"

namespace Harbix {

// Says which popup the events are about.
class PopupContentAnalyticsModel : public ModelBase {
public:
    Text ScreenId = "", ScreenName = "";
    Text ScreenType = UIScreenType::Popup;
    Text ScreenCategory = "", ScreenSubcategory = "", FlowName = "", ScreenSection = "";

    PopupContentAnalyticsModel() = default;
    // All seven parameters are Text, so swapped arguments still compile. They come in the same
    // order as the fields above.
    PopupContentAnalyticsModel(Text screenId, Text screenName, Text screenType, Text screenCategory,
        Text screenSubcategory, Text flowName, Text section = {});
    static Ref<PopupContentAnalyticsModel> PurchaseError();
    static Ref<PopupContentAnalyticsModel> AccountRecovery();

    void Update(const PopupContentAnalyticsModel& other);
};

// Publishes the events of one popup, and numbers them.
class PopupContentAnalyticsModule : public AnalyticsModule {
public:
    // True until SetAnalyticsAsTriggered is called. After that, it stays true only if retriggering
    // was allowed, whichever of the two calls came first.
    bool ShouldTriggerAnalytics() const { return _allowRetriggering || !_triggeredAnalyticsReady; }
    void SetAnalyticsAsTriggered() { _triggeredAnalyticsReady = true; }
    void AllowRetriggeringShownEvents() { _allowRetriggering = true; }
    // Checks nothing: it hands out the next number, first 1, then 2. Each call uses one up, so
    // call it once per event and keep the result.
    int ValidateFlowOrder() { return _popupContentFlowOrder++; }

    // Doesn't consult ShouldTriggerAnalytics or mark the event as triggered; both are up to the
    // caller.
    void PublishOpenPopupContentAnalytic(const PopupContentAnalyticsModel& model) {
        PublishEvent(model, UIInteractionType::Load, "screen");
    }
    void PublishClosePopupContentAnalytic(const PopupContentAnalyticsModel& model) {
        PublishEvent(model, UIInteractionType::Tap, "close");
    }
    void PublishContactSupportButtonPressedAnalytic(const PopupContentAnalyticsModel& model) {
        PublishEvent(model, UIInteractionType::Tap, "contact_support_button");
    }
    static UIAnalyticsModel CreateUIAnalyticsModel(const PopupContentAnalyticsModel& model);

private:
    void PublishEvent(const PopupContentAnalyticsModel& model, Text interaction, Text object);

    bool _triggeredAnalyticsReady = false, _allowRetriggering = false;
    // PopupContent holds its module by value, so the numbering starts again at 1 with each new
    // content.
    int _popupContentFlowOrder = 1;
};

}

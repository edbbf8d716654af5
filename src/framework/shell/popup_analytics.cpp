/*
 * Describes popups for analytics and builds the events that are published about them. A
 * PopupContentAnalyticsModel holds what is known about the popup itself. CreateUIAnalyticsModel
 * combines it with the current and previous screens from the navigation service, and PublishEvent
 * adds the interaction and the flow order before publishing.
 */
#include "framework/shell/api/popup_analytics.h"

#include "framework/shell/api/navigation_service.h"

namespace Harbix {

PopupContentAnalyticsModel::PopupContentAnalyticsModel(Text screenId, Text screenName, Text screenType,
    Text screenCategory, Text screenSubcategory, Text flowName, Text section)
    : ScreenId(std::move(screenId)),
      ScreenName(std::move(screenName)),
      ScreenType(std::move(screenType)),
      ScreenCategory(std::move(screenCategory)),
      ScreenSubcategory(std::move(screenSubcategory)),
      FlowName(std::move(flowName)),
      ScreenSection(std::move(section)) {}

Ref<PopupContentAnalyticsModel> PopupContentAnalyticsModel::PurchaseError() {
    return Make<PopupContentAnalyticsModel>("fail_purchase_popup", "fail_purchase_popup", UIScreenType::Popup,
        "purchase", "error", "contact_support_purchase_error");
}

Ref<PopupContentAnalyticsModel> PopupContentAnalyticsModel::AccountRecovery() {
    return Make<PopupContentAnalyticsModel>("fail_account_recovery_popup", "fail_account_recovery_popup",
        UIScreenType::Popup, "account_recovery", "error", "contact_support_account_recovery_error");
}

// Copies the fields first and raises one change at the end, so observers don't see a mix of old
// and new values.
void PopupContentAnalyticsModel::Update(const PopupContentAnalyticsModel& other) {
    ScreenId = other.ScreenId;
    ScreenName = other.ScreenName;
    ScreenType = other.ScreenType;
    ScreenCategory = other.ScreenCategory;
    ScreenSubcategory = other.ScreenSubcategory;
    FlowName = other.FlowName;
    ScreenSection = other.ScreenSection;
    RaiseChange();
}

UIAnalyticsModel PopupContentAnalyticsModule::CreateUIAnalyticsModel(
    const PopupContentAnalyticsModel& model) {
    Service<INavigationService> navigation;
    auto previous = navigation->Previous();
    // The id comes from the screen under the popup, and the popup's own name stands in if that id
    // is empty. A current screen must exist here, while a missing previous screen just leaves its
    // fields empty.
    return {.ScreenId = navigation->Current()->Id.OrIfEmpty(model.ScreenName),
        .ScreenName = model.ScreenName,
        .ScreenType = UIScreenType::Popup,
        .ScreenCategory = model.ScreenCategory,
        .ScreenSubcategory = model.ScreenSubcategory,
        .PreviousScreenId = previous ? previous->Id.OrIfEmpty(Concat(EnumName(previous->View))) : Text(),
        .PreviousScreenName = previous ? Concat(EnumName(previous->View)) : "",
        .PreviousScreenCategory = previous ? Concat(EnumName(previous->Route)) : "",
        .InteractionObjectCategory = UIInteractionObjectCategory::Display,
        .FlowName = model.FlowName};
}

void PopupContentAnalyticsModule::PublishEvent(
    const PopupContentAnalyticsModel& model, Text interaction, Text object) {
    auto event = CreateUIAnalyticsModel(model);
    event.InteractionType = std::move(interaction);
    event.InteractionObject = std::move(object);
    // The flow order is filled in here, not in CreateUIAnalyticsModel, so a model built without
    // publishing doesn't ask for one.
    event.FlowOrder = ValidateFlowOrder();
    Publish(event);
}

}

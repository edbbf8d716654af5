/*
 * Connects the address book screens and the special tile offer to the rest of the app.
 * ContactsFeature bundles the functions here as callbacks: one registers the popups' parts, one
 * creates the contacts service and ties views to it, and one offers popups to the dynamic content
 * rules. The feature's links map routes to those same views, so a view and its route have to be
 * kept in step.
 */
#include "social/contacts/register.h"

#include "app/lobby/api/global_popup_manager.h"
#include "metagame/api/dynamic_content_rule_service.h"
#include "platform/foundation/common_service_factory.h"
#include "social/contacts/contacts_popups.h"
#include "social/contacts/contacts_service.h"
#include "social/contacts/social_vip.h"

namespace Lexaro {

static void RegisterContacts() {
    RegisterContactPopups();
    RegisterSocialVip();
}

static void RegisterContactsService() {
    auto contacts = Make<ContactsService>();
    // Both registrations share one object, so code that asks for the interface and code that asks
    // for the class see the same state.
    CommonServiceFactory::Register<ContactsService>(contacts);
    CommonServiceFactory::Register<IAddressBookService>(contacts);
    const std::pair<NavigationViews, AddressBookIntegrationPoint> links[] = {
        {NavigationViews::POPUP_ADDRESS_BOOK_FLOW, AddressBookIntegrationPoint::DEEP_LINK},
        {NavigationViews::POPUP_ADDRESS_BOOK_FLOW_VALIDATE_PHONE,
            AddressBookIntegrationPoint::DEEP_LINK_TO_VALIDATE_PHONE}};
    for (auto [view, from] : links) {
        // The handler copies from because the loop variable is gone when the view is opened.
        Service<GlobalPopupManager>()->Add(view, [from](auto&, Answer<bool> callback) {
            Service<IAddressBookService>()->StartAddressBookUIFlow(from);
            // Answers right after the call that starts the flow, without looking at how the flow
            // ends.
            callback(true);
        });
    }
    Service<GlobalPopupManager>()->AddPopup(NavigationViews::POPUP_SOCIAL_VIP,
        [](const NavigationModel& from) { return Make<SocialVipConfig>(from.Id); });
}

static void RegisterContactPopupsForRules() {
    Service<IDynamicContentRuleService> rules;
    rules->RegisterGamePopup("SocialButterflyUpsellPopup", Make<SocialVipConfig>());
    rules->RegisterGamePopup("SocialButterflyCongratulationsPopup", Make<SocialVipProgressConfig>());
}

const Feature ContactsFeature{
    .parts = RegisterContacts,
    .services = RegisterContactsService,
    .popups = RegisterContactPopupsForRules,
    .start = {{StartStage::LATE, Initialize<IAddressBookService>}},
    .links = {{TopLevelRoute::SOCIAL_VIP_UPSELL, NavigationViews::POPUP_SOCIAL_VIP, "", Link::TAKEN},
        {TopLevelRoute::ADDRESS_BOOK, NavigationViews::POPUP_ADDRESS_BOOK_FLOW},
        {TopLevelRoute::ADDRESS_BOOK_PHONE, NavigationViews::POPUP_ADDRESS_BOOK_FLOW_VALIDATE_PHONE}},
};

}

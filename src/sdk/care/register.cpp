/*
 * Connects the help centre, notifications and breadcrumbs with the program's start. The feature's
 * table names two functions: one fills the service registry, and the other initializes both
 * notification services at the USER stage, which needs them registered by then.
 */
#include "sdk/care/register.h"

#include "platform/foundation/common_service_factory.h"
#include "sdk/care/help_desk.h"
#include "sdk/care/notifications.h"
#include "sdk/care/steps.h"

namespace Lexaro {

using Services = CommonServiceFactory;

static void RegisterCareServices() {
    // One object goes into the registry under its class and its interface, so callers of either
    // share its waiting games.
    auto notifications = Make<PushNotificationService>();
    Services::Register<PushNotificationService>(notifications);
    Services::Register<IPushNotificationService>(notifications);
    Services::Register<ILocalNotificationService, LocalNotificationService>();
    Services::Register<ICustomerSupportApi, HelpDesk>();
    // It is created now, so that it hears everything from the start.
    Services::Register<PlayerSteps>(Make<PlayerSteps>());
}

static void InitializeCareServices(Answer<>) {
    Service<IPushNotificationService>()->Initialize();
    Service<ILocalNotificationService>()->Initialize();
}

const Feature CareFeature{
    .parts = RegisterHelpPopups,
    .services = RegisterCareServices,
    .start = {{StartStage::USER, InitializeCareServices}},
    .links = {{TopLevelRoute::HELP, NavigationViews::HELP},
        {TopLevelRoute::FAQ_SECTION, NavigationViews::FAQ_SECTION, "", Link::READ},
        {TopLevelRoute::FAQ_ARTICLE, NavigationViews::FAQ_ARTICLE, "", Link::READ}},
};

}

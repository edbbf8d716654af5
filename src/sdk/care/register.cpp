#include "sdk/care/register.h"

#include "platform/foundation/common_service_factory.h"
#include "sdk/care/help_desk.h"
#include "sdk/care/notifications.h"
#include "sdk/care/steps.h"

namespace Lexaro {

using Services = CommonServiceFactory;

void RegisterCareServices() {
    auto notifications = Make<PushNotificationService>();
    Services::Register<PushNotificationService>(notifications);
    Services::Register<IPushNotificationService>(notifications);
    Services::Register<ILocalNotificationService, LocalNotificationService>();
    Services::Register<ICustomerSupportApi, HelpDesk>();
    Services::Register<PlayerSteps>(Make<PlayerSteps>());  // it listens from now on
}

void InitializeCareServices() {
    Services::GetService<IPushNotificationService>()->Initialize();
    Services::GetService<ILocalNotificationService>()->Initialize();
}

}

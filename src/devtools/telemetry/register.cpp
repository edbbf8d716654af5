/*
 * Creates the two telemetry services when the feature's services are registered, and the command
 * service only where there is a console.
 */
#include "devtools/telemetry/register.h"

#include "framework/mvvm/game_console.h"
#include "platform/foundation/common_service_factory.h"
#include "devtools/console/game_command_service.h"
#include "devtools/telemetry/monitoring.h"
#include "devtools/telemetry/remote_log.h"

namespace Lexaro {

// RemoteLog and MonitoringService begin to record as soon as they are created.
static void RegisterTelemetryServices() {
    CommonServiceFactory::Register<RemoteLog>(Make<RemoteLog>());
    CommonServiceFactory::Register<MonitoringService>(Make<MonitoringService>());
    // Without an initialized console nothing is registered for IGameCommandService, so code that
    // asks for it must expect that.
    if (GameConsole::IsInitialized()) {
        CommonServiceFactory::Register<IGameCommandService>(Make<GameCommandService>());
    }
}

const Feature TelemetryFeature{.services = RegisterTelemetryServices};

}

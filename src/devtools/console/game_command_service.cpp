/*
 * Fetches the server's list of commands once authentication completes and adds each one to the
 * console. Entering such a command sends its key and words back through Post, and the server's
 * message goes to the log. Answers arrive later, so the callbacks hold the service weakly.
 */
#include "devtools/console/game_command_service.h"

#include "app/startup/api/auth_service.h"
#include "framework/mvvm/game_console.h"
#include "framework/shell/api/errors_service.h"
#include "platform/network/network_request_factory.h"
#include "platform/network/network_service.h"
#include "devtools/api/records/command_routes.h"

namespace Lexaro {

GameCommandService::GameCommandService() {
    // Kept apart from _commands, which is cleared for each new list: this subscription must
    // survive that, so that a later authentication fetches the list again.
    _lasting += DomainEvents::RegisterDomainEventHandler<AuthenticationCompleteEvent>(
        [this](auto&) { RequestCommands(); });
}

void GameCommandService::RequestCommands() {
    auto addCommands = [self = Weak(this)](const Ref<ResponseOf<CommandInfoList>>& answer) {
        if (!self) return;
        if (!answer->IsSuccess && !IErrorsService::IsBanRelatedError(answer->Error->ErrorCode)) {
            self->Log().Error("Failed to load GameCommands");
        }
        if (!answer->IsSuccess || !answer->Data) return;
        // Reached only with a usable list, so a failed request leaves the earlier commands in
        // place. Clearing first removes the callbacks of the previous list before the same keys
        // are added again.
        self->_commands.Clear();
        for (auto& command : answer->Data->Commands) {
            self->_commands += GameConsole::AddCallback(
                command->Key,
                [self, key = command->Key](GameConsole::Words words) {
                    if (self) self->Post(key, std::move(words));
                },
                command->Description);
        }
    };
    Service<NetworkService>()->QueueNetworkRequest(
        NetworkRequestFactory::CreateNetworkRequest(Api::ListCommands(), addCommands));
}

void GameCommandService::Post(const Text& key, std::vector<Text> arguments, Answer<Text> done) {
    auto command = Make<CommandEvent>();
    command->Key = key;
    command->Arguments = std::move(arguments);
    auto reportResult = [self = Weak(this), key, done = std::move(done)](
                            const Ref<ResponseOf<CommandResponse>>& answer) {
        if (self && answer->IsSuccess) {
            self->Log().Info(answer->Data->Message);
        } else if (self) {
            self->Log()
                .WithDimension("key", key)
                .WithDimension("error", answer->Error->Message)
                .Warn("Failed to do command");
        }
        // Runs even if the service is gone. A failure arrives as empty text, without the error.
        done(answer->IsSuccess ? answer->Data->Message : Text());
    };
    Service<NetworkService>()->QueueNetworkRequest(
        NetworkRequestFactory::CreateNetworkRequest(Api::RunCommand(command), std::move(reportResult)));
}

}

// Requests with which developers list and run the server's commands.
#pragma once
#include "platform/foundation/api/endpoint.h"
#include "rules/play/api/records/game_requests.h"

namespace Lexaro::Api {

inline constexpr Endpoint<void, CommandInfoList> ListCommands{Get, "debug-menu/commands"};
inline constexpr Endpoint<CommandEvent, CommandResponse> RunCommand{Post, "debug-menu/commands"};

}

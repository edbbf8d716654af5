// Actions that the server has already taken for the player, because a rule asked for them. A feature that
// wants to react connects to DynamicActionService::OnAction.
#pragma once
#include "base/signal.h"
#include "base/value.h"
#include "metagame/api/records/dynamic_actions.h"

namespace Lexaro {

struct DynamicActionResultDto {
    Ref<DynamicActionBaseDto> Action;  // a derived record, which depends on its Type
    Value Result;                      // a transaction, an inbox entry or a list of challenge ids
};

// Returns nothing for types of actions that the client ignores. Throws FormatError.
std::optional<DynamicActionResultDto> Deserialize(const SerializedDynamicActionResult& action);

class DynamicActionService {
public:
    // `actions` may be null. An action that can't be read is logged and skipped.
    void HandleActions(const Ref<SerializedDynamicActionsDto>& actions);
    Signal<const DynamicActionResultDto&> OnAction;
};

}

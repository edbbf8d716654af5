// What the server has done to the player on a rule's behalf. It is done already: a feature that wants to react listens here.
#pragma once
#include "base/signal.h"
#include "base/value.h"
#include "metagame/api/records/dynamic_actions.h"

namespace Lexaro {

struct DynamicActionResultDto {
    Ref<DynamicActionBaseDto> Action;  // of its own kind
    Value Result;  // a transaction, an inbox entry or a list of challenge ids
};

// None for a kind that means nothing to the client. Throws FormatError.
std::optional<DynamicActionResultDto> Deserialize(const SerializedDynamicActionResult& action);

class DynamicActionService {
public:
    // may be null; one that can't be read is logged
    void HandleActions(const Ref<SerializedDynamicActionsDto>& actions);
    Signal<const DynamicActionResultDto&> OnAction;
};

}

// Moments of the game that designers answer by name: with popups, promotions, gifts and hints (content/server/features), or with
// a tutorial (content/archives/ftue). Each is declared once, in api/triggers.h of the room that fires it:
//
//   namespace Lexaro::Triggers {
//   inline const Trigger EnterInbox{"ENTER_INBOX"};
//   }
//
//   Service<ITriggerService>()->CheckTrigger(Triggers::EnterInbox);
//
// What a screen fires (GameTriggerBinder, HintsBinder) is declared by that, and so is each tutorial's name. The build refuses
// content that names any other. A running client passes over it: a newer one may know it.
#pragma once
#include "platform/foundation/api/layers.h"

namespace Harbix {

struct Trigger final : Text {
    explicit Trigger(const char* name);
    static bool IsDeclared(const Text& name);
};

}

namespace Lexaro::Triggers {
using Harbix::Trigger;

inline const Trigger EnterAnyPopup{"ENTER_ANY_POPUP"};  // is open, and has no trigger of its own
inline const Trigger EnterAnyExpando{"ENTER_ANY_EXPANDO"};

}
namespace Harbix {
namespace Triggers = Lexaro::Triggers;
}

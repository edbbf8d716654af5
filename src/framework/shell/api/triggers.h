// Triggers are moments of the game that designers can react to by name: with popups, promotions, gifts and
// hints (content/server/features), or with a tutorial (content/archives/ftue). Each trigger is declared
// once, in the file api/triggers.h of the folder that fires it:
//
//   namespace Lexaro::Triggers {
//   inline const Trigger EnterInbox{"ENTER_INBOX"};
//   }
//
//   Service<ITriggerService>()->CheckTrigger(Triggers::EnterInbox);
//
// Triggers that screen files fire (GameTriggerBinder, HintsBinder) and the names of tutorials need no
// declaration. The build refuses content that uses any other name. A running client ignores unknown names,
// because the content may be meant for a newer client.
#pragma once
#include "base/text.h"
#include "platform/foundation/api/layers.h"

namespace Harbix {

struct Trigger final : Text {
    explicit Trigger(const char* name);
    static bool IsDeclared(const Text& name);
};

}

namespace Lexaro::Triggers {
using Harbix::Trigger;

inline const Trigger EnterAnyPopup{"ENTER_ANY_POPUP"};  // for popups without a trigger of their own
inline const Trigger EnterAnyExpando{"ENTER_ANY_EXPANDO"};

}
namespace Harbix {
namespace Triggers = Lexaro::Triggers;
}

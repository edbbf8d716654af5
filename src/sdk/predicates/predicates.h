// Evaluates conditions that come as text with the remote configuration:
//
//   SdkService<Predicates>()->Eval(R"(Device:OSName = "android" AND Device:TimeZoneOffset >= 60)")
//
//   operands     TRUE, false, 2.5, "text", ["a","b"], Namespace:key, (…)
//   comparisons  = != > >= < <= IN
//   connectives  AND OR
//
// Comparisons bind tighter than AND and OR. These two have the same precedence and are evaluated from the
// left: a OR b AND c means (a OR b) AND c.
//
// Missing or superfluous parts of a text are logged and ignored. If the rest can't be evaluated, the
// result is false. Main thread only.
#pragma once
#include "base/function.h"
#include "base/value.h"
#include "platform/foundation/api/layers.h"

namespace Corvane {

class Predicates {
public:
    using Attributes = Function<Value(const Text& key)>;  // returns no value if the key is unknown

    Predicates();  // adds the namespaces "Device" and "User"; "User" has no attributes
    void AddNamespace(const Text& name, Attributes attributes);  // replaces one with the same name

    bool Eval(const Text& predicate) const;  // true if the text is empty, false if the evaluation fails

private:
    OrderedMap<Text, Attributes> _namespaces;
};

}

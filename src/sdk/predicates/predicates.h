// Conditions that arrive as text with the remote configuration:
//
//   SdkService<Predicates>()->Eval(R"(Device:OSName = "android" AND Device:TimeZoneOffset >= 60)")
//
//   operands     TRUE, false, 2.5, "text", ["a","b"], Namespace:key, (…)
//   comparisons  = != > >= < <= IN, which bind tighter than
//   joints       AND OR, of one level, from the left: a OR b AND c is (a OR b) AND c
//
// What a text has too much or too little of is logged and passed over, as these texts have always been read: only what
// then cannot be decided is false. Main thread only.
#pragma once
#include "base/function.h"
#include "base/value.h"
#include "platform/foundation/api/layers.h"

namespace Corvane {

class Predicates {
public:
    using Attributes = Function<Value(const Text& key)>;  // no value for an unknown one

    Predicates();  // knows "Device"; of "User" nothing is known
    void AddNamespace(const Text& name, Attributes attributes);  // in the place of one with the same name

    bool Eval(const Text& predicate) const;  // an empty one is true, one that fails is false

private:
    OrderedMap<Text, Attributes> _namespaces;
};

}

// Checks numbers and dates in the files of content/server. These rules hold for all files, and recognise a
// number by the name of its member.
#pragma once
#include "base/function.h"
#include "base/value.h"
#include "platform/foundation/api/layers.h"

namespace Lexaro::Server {

using ReportFault = Function<void(const std::string& place, const std::string& fault)>;

// Checks the members of an object. If it `holdsQuantities`, they are commodities, as in {"Coins": 5}.
void CheckNumbers(const Value& object, bool holdsQuantities, const std::string& place, ReportFault& report);
// Checks the order of a list. `member` is the name of the member that contains it.
void CheckOrder(const Value& list, const std::string& place, const std::string& member, ReportFault& report);

}

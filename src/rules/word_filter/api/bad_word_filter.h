// Tells which words players may not write to each other, in any language.
#pragma once
#include "platform/foundation/api/layers.h"

namespace Lexaro {

class IBadWordFilter {
public:
    virtual ~IBadWordFilter() = default;
    virtual bool IsBadWord(std::string_view word) const = 0;
    virtual bool ContainsBadWord(std::string_view text) const = 0;
};

}

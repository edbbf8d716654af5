#pragma once
#include "platform/foundation/api/layers.h"

namespace Lexaro {

// What nobody is to write to others, in any language.
class IBadWordFilter {
public:
    virtual ~IBadWordFilter() = default;
    virtual bool IsBadWord(std::string_view word) const = 0;
    virtual bool ContainsBadWord(std::string_view text) const = 0;
};

}

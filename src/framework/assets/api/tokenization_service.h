#pragma once
#include "framework/mvvm/base_service.h"

namespace Harbix {

// Fills in what stands in square brackets: "[USER_NAME]".
class ITokenizationService : public virtual IBaseService {
public:
    virtual Text Tokenize(const Text& text) = 0;
};

}

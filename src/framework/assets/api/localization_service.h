#pragma once
#include "framework/mvvm/base_service.h"

namespace Harbix {

// The texts of the language that the player has chosen, by key.
class ILocalizationService : public virtual IBaseService {
public:
    virtual Text GetLocalizedValue(const Text& key, const Text& defaultValue) const { return (void)key, defaultValue; }
};

}

// Chooses between values that differ among the company's games.
#pragma once
#include "platform/foundation/api/records/inventory.h"

namespace Kindrel {

class GameSpecific {
public:
    // Each of the company's games has a number. The Rollix games are 0 and 14.
    static void SetGame(int game) { _isRollix = game == 0 || game == 14; }
    template <class T>
    static T Choice(T rollixChoice, T otherChoice) {
        return _isRollix ? rollixChoice : otherChoice;
    }

private:
    static inline bool _isRollix = false;
};

inline bool HasAnyAdjustments(const Ref<InventoryAdjustmentDto>& adjustments) {
    return adjustments && !adjustments->Adjustments.empty();
}

}

#pragma once
#include "framework/assets/api/asset_config.h"
#include "framework/mvvm/model_base.h"

namespace Harbix {

// An event's or a quest's mark: still, and moving.
struct LogoModel : ModelBase {
    AssetConfig LogoSprite, LogoAnimatedPrefab;

    bool Equals(const LogoModel& other) const {
        return LogoSprite.Equals(other.LogoSprite) && LogoAnimatedPrefab.Equals(other.LogoAnimatedPrefab);
    }
};

}

// The logo of an event or a quest, as a picture and as an animation.
#pragma once
#include "framework/assets/api/asset_config.h"
#include "framework/mvvm/model_base.h"

namespace Harbix {

struct LogoModel : ModelBase {
    AssetConfig LogoSprite, LogoAnimatedPrefab;

    bool Equals(const LogoModel& other) const {
        return LogoSprite.Equals(other.LogoSprite) && LogoAnimatedPrefab.Equals(other.LogoAnimatedPrefab);
    }
};

}

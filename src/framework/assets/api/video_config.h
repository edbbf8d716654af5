// A video that a screen shows.
#pragma once
#include "engine/device.h"
#include "platform/foundation/api/layers.h"

namespace Harbix {

struct VideoConfig : Object {
    Text Url;
    Text StreamingAssetsPath;  // a file in the content folder, used instead of Url if set

    Text Address() const {
        return StreamingAssetsPath.Empty() ? Url : Text(Device::ContentFolder() / StreamingAssetsPath.Str());
    }
};

}

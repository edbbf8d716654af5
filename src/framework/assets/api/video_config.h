#pragma once
#include "engine/device.h"
#include "platform/foundation/api/layers.h"

namespace Harbix {

// A film: of the game's own, or from the network.
struct VideoConfig : Object {
    Text Url, StreamingAssetsPath;  // the latter within the content

    Text Address() const {
        return StreamingAssetsPath.Empty() ? Url : Text(Device::ContentFolder() / StreamingAssetsPath.Str());
    }
};

}

// A context stands for a screen or a service. All assets that it has loaded are unloaded together.
#pragma once
#include "engine/node.h"
#include "platform/foundation/api/layers.h"

namespace Harbix {

class IAssetContextHolder {
public:
    virtual ~IAssetContextHolder() = default;
    virtual Text GetAssetContext() const = 0;
};

namespace AssetContext {
inline constexpr std::string_view OTHER = "Other";

// Returns the context of the nearest holder, on the component's node or above it.
inline Text GetParentContext(const Component& component) {
    auto* holder = component.node->GetInParents<IAssetContextHolder>();
    return (holder ? holder->GetAssetContext() : Text()).Or(OTHER);
}

}

}

// Names an asset. Files write {"assetName": "Banner", "assetBundleName": "lobby/events.ab"}, or only the
// two values: ["Banner", "lobby/events.ab"].
#pragma once
#include "base/object.h"
#include "base/text.h"
#include "platform/foundation/api/layers.h"

namespace Engine {
class PartFields;
}

namespace Harbix {

struct AssetConfig : Object {
    Text assetName, assetBundleName;

    AssetConfig() = default;
    // Inside the parentheses the names mean the parameters, which hide the members, so the
    // arguments are moved and not the members themselves.
    AssetConfig(Text assetName, Text assetBundleName)
        : assetName(std::move(assetName)), assetBundleName(std::move(assetBundleName)) {}

    // Both names are needed. LoadAssetTask calls its `fail` at once for a config with only one of
    // them, such as {"Banner", ""}.
    bool IsValid() const { return !assetName.Empty() && !assetBundleName.Empty(); }
    bool Equals(const AssetConfig& other) const {
        return assetName == other.assetName && assetBundleName == other.assetBundleName;
    }
    std::string ToString() const { return Concat("Name: ", assetName, "  BundleName: ", assetBundleName); }
    static void Describe(PartFields& f);
};

}

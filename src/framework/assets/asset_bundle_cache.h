// The archives in use. Each stays for as long as one of the contexts that asked for it does.
#pragma once
#include "base/routine.h"
#include "engine/asset.h"
#include "framework/assets/asset_manifest.h"

namespace Harbix {

class AssetBundleCache {
public:
    // The server's, when it offers one and that is on this device; else the one that came with the program. Null for neither.
    Ref<Archive> Open(const Text& name, const Text& context);

    bool NeedsDownload(const Text& name) const;
    RoutineHandle Download(const Text& name);  // one for all who ask meanwhile

    void Unload(const Text& name) { _entries.erase(name); }
    void UnloadContext(const Text& context);
    void UnloadAll();
    std::vector<Text> Held(bool onlyInUse) const;  // in use: somebody also holds an asset of it
    void Log() const;

private:
    struct Entry {
        Ref<Archive> Bundle;
        std::set<Text> Contexts;
    };
    static Routine Fetch(AssetDownloadManifest manifest);

    std::map<Text, Entry> _entries;
    std::map<Text, RoutineHandle> _downloads;
    Service<AssetBundleConfigManager> _manifest;
    Routines _routines;
};

}

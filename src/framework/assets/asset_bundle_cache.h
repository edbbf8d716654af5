// Keeps archives open until all contexts that have opened them are unloaded.
#pragma once
#include "base/routine.h"
#include "engine/asset.h"
#include "framework/assets/asset_manifest.h"

namespace Harbix {

class AssetBundleCache {
public:
    // Returns the server's version of an archive if it has been downloaded, or else the one that came
    // with the program. Null if there is neither.
    Ref<Archive> Open(const Text& name, const Text& context);

    bool NeedsDownload(const Text& name) const;
    RoutineHandle Download(const Text& name);  // calls at the same time share one download

    void Unload(const Text& name) { _entries.erase(name); }
    void UnloadContext(const Text& context);
    void UnloadAll();
    std::vector<Text> ArchiveNames(bool onlyInUse) const;  // onlyInUse: only archives whose assets are in use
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

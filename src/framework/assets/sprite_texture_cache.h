// Loads pictures from the network. Loads of the same picture share one download. A picture stays in memory
// until all contexts that asked for it have been unloaded. On this device, it is kept for a week.
#pragma once
#include "base/date_time.h"
#include "base/routine.h"
#include "base/signal.h"
#include "engine/texture.h"
#include "platform/foundation/api/layers.h"

namespace Harbix {

class SpriteTextureCache {
public:
    struct Picture {
        Text url;
        int version = 0;  // 0 if it has none
        Text cacheName;   // if absent, the URL without its query
    };
    // If the picture can't be loaded, `done` gets null.
    Connection Load(const Picture& picture, Function<void(const Ref<Texture>&)> done, const Text& context);

    void UnloadContext(const Text& context);
    void UnloadAll();     // also cancels all loads, without calling `done`
    bool Enabled = true;  // false: pictures are kept neither in memory nor on this device
    std::vector<Text> PictureNames() const;
    void LogMemory() const;  // logs how much memory the pictures take, and which of them are large

    static Text GetDiskPath(const Text& cacheName, int version);  // "cachedTextures/_a_b.png_3"

private:
    struct Entry {
        Ref<Texture> texture;  // null while it is loading
        DateTime downloaded;
        std::set<Text> contexts;
        Signal<Ref<Texture>> loaded;
    };
    Routine Fetch(Picture picture, Text key, Ref<Entry> entry);

    std::map<Text, Ref<Entry>> _entries;  // by cache name, in lower case
    Routines _routines;
};

}

// Pictures from the network. Each is fetched once, however many ask at a time; it stays in memory for as long as a context
// that asked for it does, and on this device for a week.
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
        int version = 0;  // 0: it has none
        Text cacheName;  // none: the address without its query
    };
    // null when it can't be had
    Connection Load(const Picture& picture, Function<void(const Ref<Texture>&)> done, const Text& context);

    void UnloadContext(const Text& context);
    void UnloadAll();  // whoever waits hears nothing more
    bool Enabled = true;  // false: nothing is kept
    std::vector<Text> Held() const;
    void LogMemory() const;  // what the pictures take, and which are large

    static Text GetDiskPath(const Text& cacheName, int version);  // "cachedTextures/_a_b.png_3"

private:
    struct Entry {
        Ref<Texture> texture;  // none while it is on its way
        DateTime downloaded;
        std::set<Text> contexts;
        Signal<Ref<Texture>> loaded;
    };
    Routine Fetch(Picture picture, Text key, Ref<Entry> entry);

    std::map<Text, Ref<Entry>> _entries;  // by name, in lower case
    Routines _routines;
};

}

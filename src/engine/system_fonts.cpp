/*
 * Asks fontconfig for the installed fonts once and answers searches from that list. BeginReading
 * lets a detached thread fill a promise, and KnownFonts, which both searches go through, takes the
 * result over when it is ready. Without such a thread, KnownFonts reads the list on the spot.
 * knownFonts and wasMissed have no lock, so searches belong on the main thread, where the posted
 * task reads wasMissed, too.
 */
#include "engine/system_fonts.h"

#include <fontconfig/fontconfig.h>

#include <future>

#include "base/main_thread.h"

namespace Engine {

namespace {

struct FontList {
    FcFontSet* letters = nullptr;  // the best font first. Each has characters that those before it lack
    std::optional<FontFile> emojis;
};

// If the pattern doesn't have the property, the answer stays FcFalse.
bool HasColors(FcPattern* font) {
    FcBool answer = FcFalse;
    FcPatternGetBool(font, FC_COLOR, /*n=*/0, &answer);
    return answer;
}

FontFile FileOf(FcPattern* font) {
    FcChar8* path = nullptr;
    int index = 0;
    FcPatternGetString(font, FC_FILE, /*n=*/0, &path);
    FcPatternGetInteger(font, FC_INDEX, /*n=*/0, &index);
    return {reinterpret_cast<const char*>(path), index};
}

FontList ReadFontList() {
    FontList list;
    FcConfig* config = FcInitLoadConfigAndFonts();
    auto describe = [&](const char* family, FcBool isColored) {
        FcPattern* font = FcPatternBuild(nullptr, FC_FAMILY, FcTypeString, family, FC_SCALABLE, FcTypeBool,
            FcTrue, FC_COLOR, FcTypeBool, isColored, nullptr);
        // The configured substitutions must come before the defaults, which only fill in what is
        // still unset.
        FcConfigSubstitute(config, font, FcMatchPattern);
#if FC_VERSION >= 21701
        FcConfigSetDefaultSubstitute(config, font);  // the older function would read all settings once more
#else
        FcDefaultSubstitute(font);
#endif
        return font;
    };
    FcResult result;
    FcPattern* wanted = describe("Lato", FcFalse);
    list.letters = FcFontSort(config, wanted, /*trim=*/FcTrue, /*csp=*/nullptr, &result);
    FcPatternDestroy(wanted);

    wanted = describe("Noto Color Emoji", FcTrue);
    if (FcPattern* found = FcFontMatch(config, wanted, &result)) {
        // FcFontMatch returns the closest font even if it has no colours, so the result is
        // checked.
        if (HasColors(found)) list.emojis = FileOf(found);
        FcPatternDestroy(found);
    }
    FcPatternDestroy(wanted);
    FcConfigDestroy(config);
    return list;
}

std::optional<FontList> knownFonts;
std::shared_future<FontList> listBeingRead;  // by a thread
bool wasMissed = false;  // a search has found nothing because the list wasn't read yet

const FontList& KnownFonts() {
    static const FontList none;
    if (knownFonts) return *knownFonts;
    // Waiting for zero seconds only asks for the state, so a search doesn't block while the thread
    // reads.
    const bool isReading =
        listBeingRead.valid() && listBeingRead.wait_for(std::chrono::seconds(0)) != std::future_status::ready;
    if (isReading) {
        wasMissed = true;
        return none;
    }
    knownFonts = listBeingRead.valid() ? listBeingRead.get() : ReadFontList();
    return *knownFonts;
}

}

void SystemFonts::BeginReading(void (*searchAgain)()) {
    // A shared_future stays valid after get, so a second call starts no second thread.
    if (knownFonts || listBeingRead.valid()) return;
    std::promise<FontList> result;
    listBeingRead = result.get_future().share();
    std::thread([searchAgain, result = std::move(result)]() mutable {
        // The list is set before the task is posted, so searchAgain finds it ready.
        result.set_value(ReadFontList());
        MainThread::Post([searchAgain] {
            if (wasMissed) searchAgain();
        });
    }).detach();
}

std::optional<FontFile> SystemFonts::FindWith(char32_t code) {
    const FcFontSet* fonts = KnownFonts().letters;
    for (int i = 0; fonts && i < fonts->nfont; ++i) {
        FcPattern* font = fonts->fonts[i];
        FcCharSet* characters = nullptr;
        FcPatternGetCharSet(font, FC_CHARSET, /*n=*/0, &characters);
        // Coloured fonts are passed over here; FindEmojis offers one separately.
        if (!HasColors(font) && characters && FcCharSetHasChar(characters, code)) return FileOf(font);
    }
    return {};
}

const FontFile* SystemFonts::FindEmojis() {
    auto& file = KnownFonts().emojis;
    // The pointer leads into knownFonts, which isn't changed once it is set.
    return file ? &*file : nullptr;
}

}

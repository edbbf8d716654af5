#include "engine/system_fonts.h"

#include <fontconfig/fontconfig.h>

#include "base/main_thread.h"

namespace Engine {

namespace {

struct FontList {
    FcFontSet* letters = nullptr;  // the best font first. Each has characters that those before it lack
    std::optional<FontFile> emojis;
};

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
        FcConfigSubstitute(config, font, FcMatchPattern);
        FcDefaultSubstitute(font);
        return font;
    };
    FcResult result;
    FcPattern* wanted = describe("Lato", FcFalse);
    list.letters = FcFontSort(config, wanted, /*trim=*/FcTrue, /*csp=*/nullptr, &result);
    FcPatternDestroy(wanted);

    wanted = describe("Noto Color Emoji", FcTrue);
    if (FcPattern* found = FcFontMatch(config, wanted, &result)) {
        if (HasColors(found)) list.emojis = FileOf(found);
        FcPatternDestroy(found);
    }
    FcPatternDestroy(wanted);
    FcConfigDestroy(config);
    return list;
}

std::optional<FontList> knownFonts;
bool isReading = false;  // a thread reads the list
bool wasMissed = false;  // a search has found nothing because of that

const FontList& KnownFonts() {
    static const FontList none;
    if (!knownFonts && isReading) {
        wasMissed = true;
        return none;
    }
    if (!knownFonts) knownFonts = ReadFontList();
    return *knownFonts;
}

}

void SystemFonts::BeginReading(void (*searchAgain)()) {
    if (knownFonts || std::exchange(isReading, true)) return;
    std::thread([searchAgain] {
        MainThread::Post([searchAgain, list = ReadFontList()] {
            knownFonts = list;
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
        if (!HasColors(font) && characters && FcCharSetHasChar(characters, code)) return FileOf(font);
    }
    return {};
}

const FontFile* SystemFonts::FindEmojis() {
    auto& file = KnownFonts().emojis;
    return file ? &*file : nullptr;
}

}

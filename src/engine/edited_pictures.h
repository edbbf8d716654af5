// Finds pictures that an edit has probably spoilt: nothing can be seen, the drawing is a speck on a large page,
// or an icon that the game colours is no longer white. All this can be meant. So the build only mentions it.
#pragma once
#include "base/text.h"

namespace Engine {
using namespace Base;

// Portraits are shown in a circle. Frames lie over them.
enum class PictureUse : uint8_t { Any, Portrait, Frame };

// A version of a picture file.
struct PictureFile {
    std::string ending;  // such as ".svg"
    Bytes content;
    PictureUse use = PictureUse::Any;
};

// Draws both versions as the build does, and returns what is unlikely about the edit. Returns an empty text if
// there is nothing. `before` is null if the picture is new.
std::string FindUnlikelyEdit(const PictureFile* before, const PictureFile& now);

// Looks for such pictures in the folder `content`. It finds the edited ones by copies, which it keeps in the
// folder `accepted`. Each message begins with the picture's file.
std::vector<std::string> FindUnlikelyPictures(
    const std::filesystem::path& content, const std::filesystem::path& accepted);

}

// Tries every file of the archives beside this program, as the game would. The build fails with the first fault of each.
#include <iostream>

#include "base/json.h"
#include "engine/device.h"
#include "engine/template.h"
#include "rooms.h"

using namespace Engine;
namespace fs = std::filesystem;

static void Check(Archive& archive, const std::string& file) {
    fs::path path = file;
    std::string name = path.stem(), ending = path.extension();
    auto load = [&](std::string_view type) {
        if (!archive.Load(*Archive::TypeNamed(type), name)) throw FormatError(Concat(archive.PathOf(file), ": it can't be loaded"));
    };
    if (ending == ".json") {
        Value kind;
        try {
            kind = ParseJson(AsChars(*archive.Read(file)), true)["$type"];
        } catch (const FormatError& e) {
            throw FormatError(Concat(archive.PathOf(file), ": ", e.what()));
        }
        if (kind.None()) return archive.Load<Template>(name)->Check();
        if (!Archive::TypeNamed(kind.ToText())) throw FormatError(Concat(archive.PathOf(file), ": no data is called ", kind.ToText()));
        return load(kind.ToText());
    }
    if (ending == ".atlas") return load("Atlas");
    if (ending == ".png" || ending == ".jpg") return load("Texture");
    if (ending == ".ogg" || ending == ".wav") return load("AudioClip");
    if (ending == ".txt" || ending == ".csv" || ending == ".tsv" || ending == ".bytes") return load("TextAsset");
    throw FormatError(Concat(archive.PathOf(file), ": nobody reads files of this kind"));
}

int main() {
    setenv("SDL_AUDIODRIVER", "dummy", 1);  // sounds are read, not heard
    RegisterRooms();
    int faults = 0;
    auto root = Device::ContentFolder() / "archives";
    for (auto& entry : fs::recursive_directory_iterator(root)) {
        if (entry.path().extension() != ".ab") continue;
        auto archive = Archive::Named(fs::relative(entry.path(), root).string());
        for (auto& file : archive->Files()) {
            try {
                Check(*archive, file);
            } catch (const std::exception& e) {
                std::cerr << "content/archives/" << e.what() << "\n";
                ++faults;
            }
        }
    }
    return faults > 0;
}

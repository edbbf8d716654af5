/*
 * Names the word list files, finds their folder and reads them. ReadDawgFile first lets
 * NearestDawgFile pick a list that exists, so the bytes may come from a longer list than the one
 * asked for.
 */
#include "rules/words/dawg_file.h"

#include "base/files.h"
#include "base/unicode.h"

namespace Lexaro {

Text GetSuffix(DawgType type, bool withSeparator) {
    if (type == DawgType::Full) return "";
    return (withSeparator ? "-" : "") + ToLower(EnumName(type));
}

// The reverse of GetSuffix without the separator: an empty suffix is the full list.
DawgType FromSuffix(const Text& suffix) {
    if (suffix.Empty()) return DawgType::Full;
    for (DawgType type : EnumValues<DawgType>()) {
        if (suffix == ToLower(EnumName(type))) return type;
    }
    throw InvalidOperation(Concat("No kind of word list is called ", suffix));
}

Text DawgFile::FileName() const {
    return Concat("dawg_", ToIsoString(Locale), GetSuffix(DawgType, true), ".bin");
}

static std::filesystem::path PathOf(const DawgFile& file) {
    namespace fs = std::filesystem;
    const char* variable = std::getenv("LEXARO_WORDS");
    const fs::path folder =
        variable ? fs::path(variable) : fs::read_symlink("/proc/self/exe").parent_path() / "content/words";
    return folder / file.FileName().Str();
}

DawgFile NearestDawgFile(DawgFile file) {
    // Steps down one kind at a time and ends at Full without testing that it exists. If that file
    // is missing too, ReadDawgFile throws.
    while (file.DawgType != DawgType::Full && !std::filesystem::exists(PathOf(file))) {
        file.DawgType = DawgType(int(file.DawgType) - 1);
    }
    return file;
}

Bytes ReadDawgFile(const DawgFile& file) {
    const auto path = PathOf(NearestDawgFile(file));
    if (auto bytes = ReadFile(path)) return *bytes;
    throw IoError(Concat("Cannot read the word list ", path.string(),
        ": build the program, or set LEXARO_WORDS to its folder"));
}

}

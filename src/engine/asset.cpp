/*
 * Finds assets in folders and zip files, and hands out the same object as long as it is in use. An
 * address is split into an archive and an asset name; the archive is looked up among the open ones
 * or opened from the content folder, and the loader registered for the type reads the file.
 * Archives and assets are remembered by watchers, which don't keep them alive. Only
 * packagedArchives holds its archives, until UnloadUnused lets them go.
 */
#include "engine/asset.h"

#include <zip.h>

#include "base/files.h"
#include "engine/device.h"

namespace Engine {

namespace fs = std::filesystem;

namespace {

class FolderArchive final : public Archive {
public:
    FolderArchive(Text name, fs::path path) : Archive(std::move(name)), _path(std::move(path)) {}

    std::vector<std::string> Files() const override {
        std::vector<std::string> files;
        for (auto& entry : fs::directory_iterator(_path)) {
            if (entry.is_regular_file()) files.push_back(entry.path().filename());
        }
        std::ranges::sort(files);
        return files;
    }
    std::optional<Bytes> Read(std::string_view file) const override {
        auto path = PathBelow(_path, file);
        return path ? ReadFile(*path) : std::nullopt;
    }

private:
    const fs::path _path;
};

class ZipArchive final : public Archive {
public:
    ZipArchive(Text name, const fs::path& path) : Archive(std::move(name)) {
        int error = 0;
        _zip = zip_open(path.c_str(), ZIP_RDONLY, &error);
        // Without a handle, the message has to be made from the error code alone. The text is
        // copied before zip_error_fini, which may free it.
        if (_zip) return;
        zip_error_t why;
        zip_error_init_with_code(&why, error);
        std::string reason = zip_error_strerror(&why);
        zip_error_fini(&why);
        throw IoError(Concat("Archive ", path.string(), " can't be read: ", reason));
    }
    ~ZipArchive() override { zip_discard(_zip); }

    std::vector<std::string> Files() const override {
        std::vector<std::string> files;
        for (zip_int64_t i = 0, count = zip_get_num_entries(_zip, 0); i < count; ++i) {
            files.push_back(zip_get_name(_zip, i, 0));
        }
        return files;
    }
    std::optional<Bytes> Read(std::string_view name) const override {
        zip_int64_t index = zip_name_locate(_zip, std::string(name).c_str(), 0);
        // Only a missing name gives an empty result. A file that is listed but can't be read in
        // full throws.
        if (index < 0) return std::nullopt;
        zip_stat_t stat;
        std::unique_ptr<zip_file_t, int (*)(zip_file_t*)> file(zip_fopen_index(_zip, index, 0), zip_fclose);
        if (file && zip_stat_index(_zip, index, 0, &stat) == 0) {
            Bytes bytes(stat.size);
            if (zip_fread(file.get(), bytes.data(), stat.size) == zip_int64_t(stat.size)) return bytes;
        }
        throw IoError(Concat(PathOf(name), ": ", zip_strerror(_zip)));
    }

private:
    zip_t* _zip;
};

std::map<std::string, Watcher, std::less<>> openArchives;  // all archives that were opened; some may be gone
// Archives that came with the program. They stay open until UnloadUnused.
std::map<std::string, Ref<Archive>, std::less<>> packagedArchives;

// Archives use the addresses of these entries as keys. An unordered_map doesn't move its elements
// as it grows, so the addresses stay valid when more types are registered.
std::unordered_map<std::type_index, AssetType>& AssetTypes() {
    static std::unordered_map<std::type_index, AssetType> types;
    return types;
}

}

// ---- Archives ----

Ref<Archive> Archive::Open(Text name, const fs::path& path) {
    auto archive = OpenUnlisted(name, path);
    openArchives[name.Str()] = archive.Held();
    return archive;
}

Ref<Archive> Archive::OpenUnlisted(Text name, const fs::path& path) {
    Ref<Archive> archive;
    // A path that doesn't exist isn't a directory either, so it ends in ZipArchive, which throws.
    if (fs::is_directory(path)) {
        archive = Make<FolderArchive>(name, path);
    } else {
        archive = Make<ZipArchive>(name, path);
    }
    archive->path = path;
    return archive;
}

Ref<Archive> Archive::Named(std::string_view name) {
    if (auto found = openArchives.find(name); found != openArchives.end()) {
        if (auto archive = found->second.Hold()) return Ref<Archive>(archive);
    }
    auto path = PathBelow(Device::ContentFolder() / "archives", name);
    std::error_code none;
    if (!path || !fs::exists(*path, none)) return {};
    // The right side of an assignment is evaluated first, so if Open throws, no null entry is left
    // behind for UnloadUnused to dereference.
    return packagedArchives[std::string(name)] = Open(name, *path);
}

Ref<Asset> Archive::Load(const AssetType& type, std::string_view asset) {
    // The reference stays valid even if the loader loads further assets from this archive, because
    // a map doesn't move its entries. If nothing is loaded, the watcher stays empty and the next
    // call tries again.
    auto& watcher = _loadedAssets[{&type, std::string(asset)}];
    if (auto loaded = watcher.Hold()) return Ref<Asset>(loaded);
    auto loaded = type.load(*this, asset);
    if (!loaded) return {};
    loaded->name = asset;
    loaded->archive = name;
    watcher = loaded.Held();
    return loaded;
}

std::string Archive::PathOf(std::string_view file) const {
    return Concat(name.View().substr(0, name.View().rfind('.')), '/', file);
}

bool Archive::IsInUse() const {
    return std::ranges::any_of(_loadedAssets, [](auto& entry) { return !entry.second.Gone(); });
}

const AssetType& Archive::TypeOf(const std::type_info& type) {
    auto found = AssetTypes().find(type);
    if (found == AssetTypes().end()) {
        throw InvalidOperation(Concat("No way to load assets of the type ", TypeName(type), ": register it"));
    }
    return found->second;
}

Ref<Asset> TextAsset::Load(Archive& archive, std::string_view name) {
    // The exact name goes first. Without an ending, "Door" gives Door.txt rather than Door.json if
    // both exist.
    for (auto* ending : {"", ".txt", ".json", ".csv", ".tsv", ".bytes"}) {
        if (auto bytes = archive.Read(Concat(name, ending))) {
            auto text = Make<TextAsset>();
            text->bytes = std::move(*bytes);
            return text;
        }
    }
    return {};
}

const AssetType* Archive::TypeNamed(std::string_view name) {
    auto found = std::ranges::find_if(AssetTypes(), [&](auto& type) { return type.second.name == name; });
    return found == AssetTypes().end() ? nullptr : &found->second;
}

// ---- By address ----

void Assets::Register(const std::type_info& type, AssetType assetType) {
    AssetTypes()[type] = assetType;
}

Ref<Asset> Assets::Load(const AssetType& type, std::string_view address) {
    // "seasons/all/Spring" becomes the archive "seasons/all.ab" and the asset "Spring". Without a
    // slash there is no archive to look in.
    size_t slash = address.rfind('/');
    if (slash == address.npos) return {};
    auto archive = Archive::Named(Concat(address.substr(0, slash), ".ab"));
    return archive ? archive->Load(type, address.substr(slash + 1)) : nullptr;
}

void Assets::UnloadUnused() {
    // An archive whose assets are in use has to stay, even if nobody else holds the archive
    // itself: it has their watchers, and a newly opened one would load second copies.
    std::erase_if(packagedArchives,
        [](auto& entry) { return entry.second.Held().IsOnlyOne() && !entry.second->IsInUse(); });
}

}

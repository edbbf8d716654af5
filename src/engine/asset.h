// Assets are the contents of files beside the program: pictures, templates, clips, texts and data. An archive
// holds the assets of one folder in content/archives. For example, the asset "lobby/scenes2/Lobby2" is
// "Lobby2" in "lobby/scenes2.ab".
#pragma once
#include "base/object.h"
#include "base/text.h"

namespace Engine {
using namespace Base;

class Archive;

class Asset : public Object, public Tracked {
public:
    Text name;  // the file's name without its ending; assets of different types may have the same name
    Text archive;  // "lobby/scenes2.ab"
};

// Loads the assets of one type. Each type is registered once, in the Register… function of its folder:
//   Assets::Register<Sprite>("Sprite", [](Archive& archive, std::string_view name) -> Ref<Asset> { … });
struct AssetType {
    std::string_view name;
    // Returns null if the archive doesn't have the asset. Throws if the asset is broken.
    Ref<Asset> (*load)(Archive& archive, std::string_view name);
};

class Archive {
public:
    // Opens a packed file or a folder. As long as the archive is in use, Named finds it. Throws IoError if it
    // can't be read.
    static Ref<Archive> Open(Text name, const std::filesystem::path& path);
    // Like Open, but Named doesn't find the archive. So any thread may call this.
    static Ref<Archive> OpenUnlisted(Text name, const std::filesystem::path& path);
    // Returns the open archive of this name, or else opens the one that came with the program. Returns null
    // if there is neither.
    static Ref<Archive> Named(std::string_view name);
    virtual ~Archive() = default;

    const Text name;  // "lobby/scenes2.ab"
    std::filesystem::path path;

    std::string PathOf(std::string_view file) const;  // for messages: "lobby/scenes2/Lobby2.json"
    virtual std::vector<std::string> Files() const = 0;  // "Lobby2.json"
    virtual std::optional<Bytes> Read(std::string_view file) const = 0;  // empty if the file is missing

    // Returns the same object as before, as long as it is in use. Returns null if the archive has no asset of
    // this name and type.
    template <class A>
    Ref<A> Load(std::string_view asset) {
        return Load(TypeOf(typeid(A)), asset).template As<A>();
    }
    Ref<Asset> Load(const AssetType& type, std::string_view asset);

    bool IsInUse() const;  // whether any of its assets is in use

    static const AssetType& TypeOf(const std::type_info& type);  // throws if the type isn't registered
    static const AssetType* TypeNamed(std::string_view name);  // null if there is no such type

protected:
    explicit Archive(Text name) : name(std::move(name)) {}

private:
    std::map<std::pair<const AssetType*, std::string>, Watcher, std::less<>> _loadedAssets;
};

// The unchanged content of a file: ".txt", ".json", ".csv", ".tsv" or ".bytes". It can be loaded with or
// without its ending.
class TextAsset final : public Asset {
public:
    Bytes bytes;
    std::string_view View() const { return AsChars(bytes); }
    static Ref<Asset> Load(Archive& archive, std::string_view name);
};

class Assets {
public:
    template <class A>
    static void Register(std::string_view name, Ref<Asset> (*load)(Archive&, std::string_view)) {
        Register(typeid(A), {name, load});
    }

    // Registers a type of data. It describes its fields as components do (parts.h), and its files look like
    // {"$type": "Season", "title": …}.
    template <class A>
    static void RegisterData(std::string_view name);

    // Loads the asset with an address such as "lobby/scenes2/Lobby2" (see Archive::Named). Returns null if it
    // is missing.
    template <class A>
    static Ref<A> Load(std::string_view address) {
        return Load(Archive::TypeOf(typeid(A)), address).template As<A>();
    }
    static Ref<Asset> Load(const AssetType& type, std::string_view address);
    static void UnloadUnused();  // closes the archives that came with the program and aren't in use

private:
    static void Register(const std::type_info& type, AssetType assetType);
};

}

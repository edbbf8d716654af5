// What lives in files beside the program: pictures, templates, clips, texts, data. An archive holds the assets of one
// folder below content/archives: "lobby/scenes2/Lobby2" is "Lobby2" in "lobby/scenes2.ab".
#pragma once
#include "base/object.h"
#include "base/text.h"

namespace Engine {
using namespace Base;

class Archive;

class Asset : public Object, public Tracked {
public:
    Text name;  // within its archive, without the file's ending; assets of different types may share one
    Text archive;  // "lobby/scenes2.ab"
};

// How assets of one type are made. Each type is entered once, in its room's Register… function:
//   Assets::Register<Sprite>("Sprite", [](Archive& archive, std::string_view name) -> Ref<Asset> { … });
struct AssetType {
    std::string_view name;
    // Null when the archive has no such asset; throws when it is there and broken.
    Ref<Asset> (*load)(Archive& archive, std::string_view name);
};

class Archive {
public:
    // A packed file or a plain folder; found by its name for as long as it is held. Throws IoError when it can't be read.
    static Ref<Archive> Open(Text name, const std::filesystem::path& path);
    // One that is open, or else the one that came with the program; null when there is none.
    static Ref<Archive> Named(std::string_view name);
    virtual ~Archive() = default;

    const Text name;  // "lobby/scenes2.ab"
    std::filesystem::path path;

    std::string PathOf(std::string_view file) const;  // for messages: "lobby/scenes2/Lobby2.json"
    virtual std::vector<std::string> Files() const = 0;  // "Lobby2.json"
    virtual std::optional<Bytes> Read(std::string_view file) const = 0;  // null when it is missing

    // The same object for as long as somebody holds it. Null when the archive has none of that name and type.
    template <class A>
    Ref<A> Load(std::string_view asset) {
        return Load(TypeOf(typeid(A)), asset).template As<A>();
    }
    Ref<Asset> Load(const AssetType& type, std::string_view asset);

    bool InUse() const;  // somebody holds an asset of it

    static const AssetType& TypeOf(const std::type_info& type);  // throws when it was never registered
    static const AssetType* TypeNamed(std::string_view name);  // null for an unknown one

protected:
    explicit Archive(Text name) : name(std::move(name)) {}

private:
    std::map<std::pair<const AssetType*, std::string>, Watcher, std::less<>> _loaded;
};

// A file as it is: ".txt", ".json", ".csv", ".tsv" or ".bytes". May be asked for with its ending.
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

    // Data: a type that describes its fields as components do (parts.h), in a file {"$type": "Season", "title": …}.
    template <class A>
    static void RegisterData(std::string_view name);

    // By address, "lobby/scenes2/Lobby2", from the archives that are open or came with the program; null when missing.
    template <class A>
    static Ref<A> Load(std::string_view address) {
        return Load(Archive::TypeOf(typeid(A)), address).template As<A>();
    }
    static Ref<Asset> Load(const AssetType& type, std::string_view address);
    static void UnloadUnused();  // archives that came with the program and whose assets nobody holds

private:
    static void Register(const std::type_info& type, AssetType how);
};

}

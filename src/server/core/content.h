// The files in content/server, which people edit. Each is declared once, beside the
// record that describes it:
//
//   static const Content<Offer> offer{"showdown.json"};
//
//   offer->FreeEntries    // shared by all requests, so nothing may change it
//   offer.Copy()          // a copy that may be changed
//
// A file is read when it is first used, and again after it has been edited. The next request gets the new
// version. Requests that still use the old one can go on with it. If the edited file has a fault, the last
// good version is used. The build checks all files (server/checks/content_check.h).
#pragma once
#include "base/files.h"
#include "base/json.h"
#include "platform/foundation/api/setting.h"

namespace Lexaro::Server {

std::filesystem::path ContentFolder();  // the folder "content" beside the program
void UseContentFolder(const std::filesystem::path& folder);  // for tests that change files

// From now on, the prices, prizes and definitions in src/server/test_prices.json replace those in
// content/server. So designers can edit theirs without breaking tests.
void UseTestPrices();
// Returns the file with these prices in place of its own. A map of quantities, such as
// {"Coins": 5, "Gems": 1}, or of definitions is replaced as a whole. The entries of a list are named by a
// member, as in {"TierId 2": {…}}, or they are in a list with the same order. Names that the file doesn't
// have are ignored, and added to `unknownNames`.
Value WithPrices(const Value& file, const Value& prices, std::vector<Text>& unknownNames);

class ContentFile {
public:
    // In content/server. If it is a folder, the lists in its files are joined.
    const std::string_view Name;

    const void* Read() const;  // throws FormatError if the file has a fault when it is first read
    DateTime LastEdit() const;
    // For the build. Load reads the content again, and throws if it has a fault.
    void Load() const;
    std::vector<std::filesystem::path> Files() const;  // the file itself, or those of the folder
    // Called before each request. So a request sees the same version of a file from beginning to end.
    static void LookForEdits();

    static const std::vector<const ContentFile*>& All();

protected:
    explicit ContentFile(std::string_view name);
    ~ContentFile() = default;
    virtual Holder ReadTree(const Value& tree) const = 0;

private:
    Holder LoadContent() const;
    std::filesystem::file_time_type EditDate() const;

    mutable std::mutex _lock;
    mutable std::vector<Holder> _versions;  // old versions are kept, because they may still be used
    mutable std::filesystem::file_time_type _editDate;
    mutable int _lastLookCount =
        0;  // the number of LookForEdits calls when Read last looked at the file's date
};

// A file with content of the type T. A name that T doesn't have is a fault. `prepare` can complete the
// content when it has been read. It throws FormatError if the mode would fail with this content.
template <class T>
class Content : public ContentFile {
public:
    explicit Content(std::string_view name, void (*prepare)(T&) = nullptr)
        : ContentFile(name), _prepare(prepare) {}

    const T& operator*() const { return *static_cast<const T*>(Read()); }
    const T* operator->() const { return &**this; }
    Ref<T> Copy() const { return DeepCopy(**this).template As<T>(); }

private:
    Holder ReadTree(const Value& tree) const override {
        auto read = Make<T>();
        if constexpr (std::same_as<T, Value>) {
            *read = tree;
        } else if constexpr (std::derived_from<T, Record>) {
            read = FromJson<T>(tree, true);
        } else {
            FromJson(tree, valueType<T>, read.Get(), true);
        }
        if (_prepare) _prepare(*read);
        return std::move(read).Held();
    }

    void (*_prepare)(T&);
};

// The settings in settings.json, as clients get them. To read a single setting, use its declaration
// (platform/foundation/api/setting.h).
class ServerSettings final : public ISettings {
public:
    OrderedMap<Text, Text> All() const;
    Text FindSetting(const Text& key) const override;
    void Override(const Text& key, const Text& value);  // for tests and developers

private:
    mutable std::mutex _lock;
    OrderedMap<Text, Text> _overrides;
};

}

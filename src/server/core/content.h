// Files for the server that people edit: content/server. Each is declared once, beside the record that says what it holds:
//
//   static const Content<Offer> offer{"showdown.json"};
//
//   offer->FreeEntries    // the same for everybody, so nobody changes it
//   offer.Copy()          // one's own
//
// A file is read at its first use, and again when it has been edited: the next request finds the new version, and what was read
// before stays for whoever still looks at it. After a slip the last good version holds. The build tries them all
// (server/content_check.h).
#pragma once
#include "base/files.h"
#include "base/json.h"
#include "platform/foundation/api/setting.h"

namespace Lexaro::Server {

std::filesystem::path ContentFolder();  // beside the program

// What tests count on, src/server/test_prices.json, lies over what designers work on: by name and place. Quantities,
// {"Coins": 5, "Gems": 1}, are replaced as one. What a file doesn't have is passed over, and named in `unknown`.
void UseTestPrices();
Value WithPrices(const Value& file, const Value& prices, std::vector<Text>& unknown);

class ContentFile {
public:
    const std::string_view Name;  // in content/server; of a folder, the lists in its files are one

    const void* Read() const;  // the first time, it throws FormatError with the file's name
    DateTime LastEdit() const;
    static void LookForEdits();  // before each request, which sees one version from its beginning to its end

    static const std::vector<const ContentFile*>& All();

protected:
    explicit ContentFile(std::string_view name);
    ~ContentFile() = default;
    virtual Holder Make(const Value& tree) const = 0;

private:
    Holder ReadAnew() const;
    std::filesystem::file_time_type EditDate() const;

    mutable std::mutex _reading;
    mutable std::vector<Holder> _versions;
    mutable std::filesystem::file_time_type _edited;
    mutable int _looked = 0;
};

// Strictly: a misspelt name is an error. `prepare` completes what was read.
template <class T>
class Content : public ContentFile {
public:
    explicit Content(std::string_view name, void (*prepare)(T&) = nullptr)
        : ContentFile(name), _prepare(prepare) {}

    const T& operator*() const { return *static_cast<const T*>(Read()); }
    const T* operator->() const { return &**this; }
    Ref<T> Copy() const { return DeepCopy(**this).template As<T>(); }

private:
    Holder Make(const Value& tree) const override {
        auto read = Base::Make<T>();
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

// settings.json, as clients are told it. Whoever reads one setting uses its declaration (platform/foundation/api/setting.h).
class ServerSettings final : public ISettings {
public:
    OrderedMap<Text, Text> All() const;
    Text FindSetting(const Text& key) const override;
    void Override(const Text& key, const Text& value);  // for tests

private:
    mutable std::mutex _lock;
    OrderedMap<Text, Text> _overrides;
};

}

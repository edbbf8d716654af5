// Reads the files in content/server, which hold what is the same for all players, and tells clients the
// settings and the version notices from them.
#include "server/core/content.h"

#include "app/startup/api/records/client_storage.h"
#include "app/startup/api/records/startup_routes.h"
#include "base/json_lines.h"
#include "metagame/api/records/inventory.h"
#include "platform/foundation/api/records/account_routes.h"
#include "platform/foundation/api/records/errors_and_events.h"
#include "platform/foundation/clock.h"
#include "platform/foundation/common_service_factory.h"
#include "platform/foundation/log.h"
#include "server/core/call.h"
#include "server/core/storefront_mappings.h"
#include "devtools/api/records/diagnostics.h"

namespace Lexaro::Server {

namespace fs = std::filesystem;

static fs::path& CurrentContentFolder() {
    static fs::path folder = fs::read_symlink("/proc/self/exe").parent_path() / "content";
    return folder;
}

fs::path ContentFolder() {
    return CurrentContentFolder();
}

void UseContentFolder(const fs::path& folder) {
    CurrentContentFolder() = folder;
}

// ---- Files ----

static fs::path PathOf(std::string_view name) {
    return ContentFolder() / "server" / name;
}

std::vector<fs::path> ContentFile::Files() const {
    const auto path = PathOf(Name);
    if (!fs::is_directory(path)) return {path};
    std::vector<fs::path> files;
    std::error_code ignored;
    for (auto& file : fs::directory_iterator(path, ignored)) {
        if (file.path().extension() == ".json" && !IsHiddenOrBackup(file)) files.push_back(file.path());
    }
    std::ranges::sort(files);
    return files;
}

static Value testPrices;  // empty except in tests

void UseTestPrices() {
    testPrices = ParseJson(AsChars(ReadFile(ContentFolder() / "test_prices.json").value()), true);
}

// Whether the object has this member, or an object in it has.
static bool HasMember(const Value& object, const Text& name, const Text& value) {
    if (!object.Is<Value::Map>()) return false;
    return object[name].ToText() == value || std::ranges::any_of(object.As<Value::Map>(), [&](auto& member) {
        return HasMember(member.second, name, value);
    });
}

template <class T>
static bool HasOnly(const Value::Map& map) {
    return std::ranges::all_of(map, [](auto& entry) { return entry.second.template Is<T>(); });
}

Value WithPrices(const Value& file, const Value& prices, std::vector<Text>& unknownNames) {
    // A map of numbers alone holds quantities, such as {"Coins": 5, "Gems": 1}, and one of texts alone has
    // definitions. These are replaced as a whole.
    if (prices.Is<Value::Map>() && file.Is<Value::Map>() && !HasOnly<int64_t>(file.As<Value::Map>()) &&
        !HasOnly<Text>(file.As<Value::Map>())) {
        auto map = file.As<Value::Map>();
        for (auto& [key, inner] : prices.As<Value::Map>()) {
            if (auto* entry = map.Find(key)) {
                *entry = WithPrices(*entry, inner, unknownNames);
            } else {
                unknownNames.push_back(key);
            }
        }
        return map;
    }
    if (prices.Is<Value::Map>() && file.Is<Value::List>()) {
        auto list = file.As<Value::List>();
        for (auto& [key, inner] : prices.As<Value::Map>()) {
            const auto member = Split(key.View(), " ");
            const auto entry = std::ranges::find_if(
                list, [&](auto& entry) { return HasMember(entry, member.at(0), member.at(1)); });
            if (entry != list.end()) {
                *entry = WithPrices(*entry, inner, unknownNames);
            } else {
                unknownNames.push_back(key);
            }
        }
        return list;
    }
    if (prices.Is<Value::List>() && file.Is<Value::List>()) {
        auto list = file.As<Value::List>();
        auto& inner = prices.As<Value::List>();
        for (size_t i = 0; i < std::min(list.size(), inner.size()); ++i) {
            list[i] = WithPrices(list[i], inner[i], unknownNames);
        }
        return list;
    }
    return prices;
}

static std::vector<const ContentFile*>& DeclaredFiles() {
    static auto& files = *new std::vector<const ContentFile*>;
    return files;
}

ContentFile::ContentFile(std::string_view name) : Name(name) {
    DeclaredFiles().push_back(this);
}

const std::vector<const ContentFile*>& ContentFile::All() {
    return DeclaredFiles();
}

// Refuses ranges from which no number can be drawn, because the smaller end comes last.
static void CheckRanges(const Value& value, const std::string& place) {
    if (value.Is<Value::List>()) {
        for (int index = 0; auto& element : value.As<Value::List>()) {
            CheckRanges(element, Concat(place, '[', index++, ']'));
        }
    }
    if (!value.Is<Value::Map>()) return;
    const std::string prefix = Concat(place, place.empty() ? "" : ".");
    for (auto& [name, inner] : value.As<Value::Map>()) CheckRanges(inner, Concat(prefix, name));
    for (const char* drawn : {"", "Times", "PremiumTilesSetup"}) {
        const Value& least = value[Concat("Min", drawn)];
        const Value& most = value[Concat("Max", drawn)];
        if (least.Is<int64_t>() && most.Is<int64_t>() && least.As<int64_t>() > most.As<int64_t>()) {
            throw FormatError(Concat(prefix, "Min", drawn, ": it can't be more than Max", drawn));
        }
    }
}

Holder ContentFile::LoadContent() const {
    Value::List joined;
    for (auto& path : Files()) {
        try {
            const auto file = ReadFile(path);
            if (!file) throw IoError("it can't be read");
            Value tree = ParseJson(AsChars(*file), true);
            if (std::vector<Text> unknownNames; !testPrices[Name].None()) {
                tree = WithPrices(tree, testPrices[Name], unknownNames);
            }
            CheckRanges(tree, "");
            // A single file is returned as it is. The lists in the files of a folder are joined.
            if (path == PathOf(Name)) return ReadTree(tree);
            for (auto& entry : tree.As<Value::List>()) joined.push_back(entry);
        } catch (const std::exception& failure) {
            const auto file = fs::path("content/server") / fs::relative(path, PathOf("."));
            const auto fault = Concat(file.lexically_normal().string(), ": ", failure.what());
            throw FormatError(WithLine(fault, fs::canonical(PathOf(".")).parent_path().parent_path()));
        }
    }
    return ReadTree(joined);
}

// The number of LookForEdits calls. Read looks at a file's date only once after each of them.
static std::atomic<int> lookCount = 0;

void ContentFile::LookForEdits() {
    ++lookCount;
}

const void* ContentFile::Read() const {
    std::lock_guard hold(_lock);
    if (_versions.empty() || _lastLookCount != lookCount) {
        _lastLookCount = lookCount;
        const auto oldDate = std::exchange(_editDate, EditDate());
        if (_versions.empty()) {
            _versions.push_back(LoadContent());
        } else if (_editDate != oldDate) {
            try {
                _versions.push_back(LoadContent());
            } catch (const std::exception& failure) {
                Log::Error(failure);  // the last good version stays
            }
        }
    }
    return _versions.back().Object();
}

void ContentFile::Load() const {
    std::lock_guard hold(_lock);
    _versions.push_back(LoadContent());
}

// The latest change. The date of a folder counts, too: it changes when a file in it is deleted.
fs::file_time_type ContentFile::EditDate() const {
    std::error_code ignored;  // a missing file has the earliest date
    const auto path = PathOf(Name);
    auto date = fs::last_write_time(path, ignored);
    for (auto& file : Files()) date = std::max(date, fs::last_write_time(file, ignored));
    return date;
}

DateTime ContentFile::LastEdit() const {
    const auto time = std::chrono::file_clock::to_sys(EditDate()).time_since_epoch();
    return DateTime::FromUnixSeconds(std::chrono::duration<double>(time).count());
}

// ---- Settings ----

// Designers write numbers and objects as JSON. Clients get every setting as a text.
static void ConvertToTexts(Value& file) {
    Value::Map texts;
    for (auto& [key, value] : file.As<Value::Map>()) texts.Set(key, value.Is<Text>() ? value : ToJson(value));
    file = texts;
}

static const Content<Value> settingsFile{"settings.json", ConvertToTexts};

OrderedMap<Text, Text> ServerSettings::All() const {
    auto settings = settingsFile->To<OrderedMap<Text, Text>>();
    std::lock_guard hold(_lock);
    for (auto& [key, value] : _overrides) settings.Set(key, value);
    return settings;
}

Text ServerSettings::FindSetting(const Text& key) const {
    std::lock_guard hold(_lock);
    const auto* overridden = _overrides.Find(key);
    return overridden ? *overridden : (*settingsFile)[key].ToText();
}

void ServerSettings::Override(const Text& key, const Text& value) {
    std::lock_guard hold(_lock);
    _overrides.Set(key, value);
}

// ---- Routes ----

template <class R>
static Ref<Response> SendEmptyRecord(Call&) {
    return Response::Success<R>(Make<R>());
}

// The server runs on the player's own machine, so its locale names the country: "DE" for "de_DE.UTF-8".
static Text CountryCode() {
    const char* locale = std::getenv("LANG");
    const std::string_view name = locale ? locale : "";
    const size_t region = name.find('_');
    return region == name.npos ? "" : Text(name.substr(region + 1, 2));
}

static Ref<Response> GetSettings(Call&) {
    auto answer = Make<ConfigSettingsResponse>();
    answer->CountryCode = CountryCode();
    answer->Settings = Service<ServerSettings>()->All();
    answer->StorefrontMappingManifest = storefrontMappings.Copy();
    return Response::Success<ConfigSettingsResponse>(answer);
}

namespace {

struct VersionNotice : VersionStatusResponse {
    // Only clients older than this version get the notice. If it is empty, all clients do.
    Text Below;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

RECORD(VersionNotice, Below = 101);

}

// With a wrong version, the notice would keep everybody from playing.
static void CheckNotices(std::vector<Ref<VersionNotice>>& notices) {
    for (auto& notice : notices) {
        const bool isVersion = notice->Below.Empty() || ClientVersion::TryCreate(notice->Below);
        if (!isVersion) throw FormatError(Concat("Below: ", notice->Below, " is no version, such as 1.70"));
    }
}

static const Content<std::vector<Ref<VersionNotice>>> versionNotices{"version_status.json", CheckNotices};

static Ref<Response> GetVersionStatus(Call& call) {
    const auto version = ClientVersion::TryCreate(call.query.Get("fullBuildVersion").View());
    auto isForClient = [&](const Ref<VersionNotice>& notice) {
        const auto firstUnconcerned = ClientVersion::TryCreate(notice->Below.View());
        return !firstUnconcerned || (version && *version < *firstUnconcerned);
    };
    const auto notice = std::ranges::find_if(*versionNotices, isForClient);
    auto status = notice == versionNotices->end() ? Make<VersionStatusResponse>()
                                                  : Make<VersionStatusResponse>(**notice);
    status->LastRefresh = Clock::Instance()->ServerTime();
    return Response::Success<VersionStatusResponse>(status);
}

Routes ContentRoutes() {
    return {
        {Api::GetSettings, GetSettings, /*isForEverybody=*/true},
        {Api::GetFeatures, SendEmptyRecord<FeatureManifestResponse>, /*isForEverybody=*/true},
        {Api::GetVersionStatus, GetVersionStatus, /*isForEverybody=*/true},
    };
}

}

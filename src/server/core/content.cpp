// What is the same for everybody: files beside the program, which people edit.
#include "server/core/content.h"

#include "app/startup/api/records/client_storage.h"
#include "app/startup/api/records/startup_routes.h"
#include "metagame/api/records/inventory.h"
#include "platform/foundation/api/records/account_routes.h"
#include "platform/foundation/api/records/errors_and_events.h"
#include "platform/foundation/clock.h"
#include "server/core/call.h"
#include "tools/api/records/diagnostics.h"

namespace Lexaro::Server {

std::filesystem::path ContentFolder() {
    static const auto folder = std::filesystem::read_symlink("/proc/self/exe").parent_path() / "content";
    return folder;
}

static bool usesTestEconomy = false;

void UseTestEconomy() { usesTestEconomy = true; }

std::filesystem::path ContentFile(std::string_view name) {
    const auto frozen = ContentFolder() / "test_economy" / name;
    return usesTestEconomy && std::filesystem::exists(frozen) ? frozen : ContentFolder() / "server" / name;
}

template <class R>
static Ref<Response> Nothing(Call&) { return Response::Success<R>(Make<R>()); }

static std::mutex overriding;
static std::map<Text, Text> overrides;

void OverrideSetting(const Text& key, const Text& value) {
    std::lock_guard hold(overriding);
    overrides[key] = value;
}

std::filesystem::file_time_type EditDate(std::string_view name) { return std::filesystem::last_write_time(ContentFile(name)); }

OrderedMap<Text, Text> ReadSettings() {
    static OrderedMap<Text, Text> kept;
    static std::optional<std::filesystem::file_time_type> date;
    std::lock_guard hold(overriding);
    if (const auto edited = EditDate("settings.json"); date != edited) {
        const Value file = ReadContent<Value>("settings.json");
        kept = {};
        for (auto& [key, value] : file.As<Value::Map>()) kept.Set(key, value.Is<Text>() ? value.As<Text>() : Text(ToJson(value)));
        date = edited;
    }
    auto settings = kept;
    for (auto& [key, value] : overrides) settings.Set(key, value);
    return settings;
}

// The players sit at this machine: "de_DE.UTF-8" is "DE".
static Text CountryCode() {
    const char* locale = std::getenv("LANG");
    const std::string_view name = locale ? locale : "";
    const size_t region = name.find('_');
    return region == name.npos ? "" : Text(name.substr(region + 1, 2));
}

static Ref<Response> Settings(Call&) {
    auto answer = Make<ConfigSettingsResponse>();
    answer->CountryCode = CountryCode();
    answer->Settings = ReadSettings();
    answer->StorefrontMappingManifest = ReadContent<StorefrontMappingEligibilityManifest>("storefront_mappings.json");
    return Response::Success<ConfigSettingsResponse>(answer);
}

namespace {

struct VersionNotice : VersionStatusResponse {
    Text Below;  // the first version that it does not concern; none: it concerns all

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

const RecordType VersionNotice::record = RecordType::Of<VersionNotice>("VersionNotice", &VersionStatusResponse::record, {
    {101, "Below", &VersionNotice::Below},
});

}

static Ref<Response> TellVersionStatus(Call& call) {
    const auto version = ClientVersion::TryCreate(call.query.Get("fullBuildVersion").View());
    auto concerns = [&](const Ref<VersionNotice>& notice) {
        const auto below = ClientVersion::TryCreate(notice->Below.View());
        return !below || (version && *version < *below);
    };
    const auto notices = ReadContent<std::vector<Ref<VersionNotice>>>("version_status.json");
    const auto notice = std::ranges::find_if(notices, concerns);
    auto status = notice == notices.end() ? Make<VersionStatusResponse>() : Make<VersionStatusResponse>(**notice);
    status->LastRefresh = Clock::Instance()->ServerTime();
    return Response::Success<VersionStatusResponse>(status);
}

Routes ContentRoutes() {
    return {
        {Api::GetSettings, Settings, true},
        {Api::GetFeatures, Nothing<FeatureManifestResponse>, true},
        {Api::GetVersionStatus, TellVersionStatus, true},
    };
}

}

#include "sdk/config/remote_config.h"

#include "base/json.h"
#include "base/strings.h"
#include "engine/preferences.h"
#include "platform/foundation/clock.h"
#include "sdk/core/logger.h"
#include "sdk/core/native_info.h"
#include "sdk/core/service_factory.h"
#include "sdk/core/service_host.h"

namespace Corvane {

using Engine::Preferences;

namespace {

constexpr const char* RemoteConfigTag = "ZINTERA-REMOTECONFIG";
constexpr const char* LastDownloadKey = "QD.Config.LastDownload";
const RemoteSetting<float> FreshMinutes{
    "general/config_freshness", "QD.Config.ConfigFreshness", 60, std::numeric_limits<float>::denorm_min()};

}

// ---- Settings ----

static std::vector<const RemoteSettingBase*>& AllRemoteSettings() {
    static auto& all = *new std::vector<const RemoteSettingBase*>;
    return all;
}

RemoteSettingBase::RemoteSettingBase(std::string_view path) : Path(path) {
    AllRemoteSettings().push_back(this);
}

const std::vector<const RemoteSettingBase*>& RemoteSettingBase::All() {
    return AllRemoteSettings();
}

template <class T>
T RemoteSetting<T>::Get() const {
    auto& preferences = Preferences::Shared();
    if constexpr (std::same_as<T, bool>) {
        return preferences.GetText(_preference, _defaultValue ? "true" : "false") == "true";
    } else if constexpr (std::same_as<T, Text>) {
        return preferences.GetText(_preference, _defaultValue);
    } else if constexpr (std::same_as<T, int>) {
        return preferences.GetInt(_preference, _defaultValue);
    } else {
        return preferences.GetFloat(_preference, _defaultValue);
    }
}

template <class T>
void RemoteSetting<T>::Set(T value) const {
    auto& preferences = Preferences::Shared();
    if constexpr (std::same_as<T, bool>) {
        preferences.Set(_preference, value ? "true" : "false");
    } else if constexpr (std::same_as<T, Text>) {
        preferences.Set(_preference, value.View());
    } else {
        preferences.Set(_preference, value);
    }
}

template <class T>
void RemoteSetting<T>::Read(const Value& document) const {
    const Value* found = &document;
    for (auto& name : Split(Path, "/")) found = &(*found)[name];
    if (found->None()) return;
    T value = found->To<T>();
    if constexpr (std::is_arithmetic_v<T>) {
        const bool isWithinLimits = value >= _min && value <= _max;
        if (!isWithinLimits) value = _defaultValue;
    }
    Set(value);
}

template <class T>
void RemoteSetting<T>::CheckValue(const Value& value) const {
    if constexpr (std::same_as<T, bool> || std::same_as<T, Text>) {
        if (!value.Is<T>()) throw FormatError(std::same_as<T, bool> ? "it is true or false" : "it is a text");
    } else {
        if (!value.Is<int64_t>() && !value.Is<double>()) throw FormatError("it is a number");
        if (const T number = value.To<T>(); number < _min || number > _max) {
            throw FormatError(Concat(number, " is beyond its limits"));
        }
    }
}

template class RemoteSetting<bool>;
template class RemoteSetting<int>;
template class RemoteSetting<float>;
template class RemoteSetting<Text>;

// ---- The document ----

void RemoteConfig::Start() {
    if (IsFresh()) {
        OnLoaded.RaiseGuarded(RemoteConfigTag);
    } else {
        _routines.Start(Download());
    }
}

bool RemoteConfig::IsFresh() const {
    auto downloadTime = DateTime::Parse(Preferences::Shared().GetText(LastDownloadKey));
    return downloadTime &&
        Kindrel::IsFresh(*downloadTime, TimeSpan::FromMinutes(FreshMinutes.Get()), DateTime::UtcNow());
}

Routine RemoteConfig::Download() {
    SdkService<ServiceHost> host;
    co_await Until([host] { return host->IsReachable(); });
    auto answer = co_await Engine::Http::Send({
        // The time makes each address unique, so that no cache can answer.
        .url = Concat(host->Address(), "/v1/", NativeInfo::GetPackageName(), "/", NativeInfo::GetPlatform(),
            "/corvane_sdk_config.json?time=", DateTime::Now().Ticks()),
        .timeoutSeconds = 30,
    });
    if (!answer.Ok()) {
        QDLogger::LogWarning(
            Concat("No new settings, the last ones hold: ", answer.message), RemoteConfigTag);
    } else if (!answer.body.empty()) {
        ApplyDocument(answer.Text());
    }
    OnLoaded.RaiseGuarded(RemoteConfigTag);
}

void RemoteConfig::ApplyDocument(std::string_view body) {
    auto runGuarded = [](auto read) {
        try {
            read();
        } catch (const std::exception& failure) {
            QDLogger::LogWarning(Concat("Settings that cannot be read, the last ones hold: ", failure.what()),
                RemoteConfigTag);
        }
    };
    runGuarded([&] {
        Value document = ParseJson(body);
        for (auto* setting : RemoteSettingBase::All()) runGuarded([&] { setting->Read(document); });
    });
    Preferences::Shared().Set(LastDownloadKey, DateTime::UtcNow().Format("MM/dd/yyyy HH:mm:ss"));
    Preferences::SaveShared();
}

}

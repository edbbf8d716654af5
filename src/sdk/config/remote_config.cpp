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

constexpr const char* configTag = "ZINTERA-REMOTECONFIG";
constexpr const char* lastDownload = "QD.Config.LastDownload";
const RemoteSetting<float> freshMinutes{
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
    auto& kept = Preferences::Shared();
    if constexpr (std::same_as<T, bool>) {
        return kept.GetText(_preference, _builtIn ? "true" : "false") == "true";
    } else if constexpr (std::same_as<T, Text>) {
        return kept.GetText(_preference, _builtIn);
    } else if constexpr (std::same_as<T, int>) {
        return kept.GetInt(_preference, _builtIn);
    } else {
        return kept.GetFloat(_preference, _builtIn);
    }
}

template <class T>
void RemoteSetting<T>::Set(T value) const {
    auto& kept = Preferences::Shared();
    if constexpr (std::same_as<T, bool>) {
        kept.Set(_preference, value ? "true" : "false");
    } else if constexpr (std::same_as<T, Text>) {
        kept.Set(_preference, value.View());
    } else {
        kept.Set(_preference, value);
    }
}

template <class T>
void RemoteSetting<T>::Read(const Value& document) const {
    const Value* found = &document;
    for (auto& name : Split(Path, "/")) found = &(*found)[name];
    if (found->None()) return;
    T value = found->To<T>();
    if constexpr (std::is_arithmetic_v<T>) {
        const bool isWithinLimits = value >= _least && value <= _most;
        if (!isWithinLimits) value = _builtIn;
    }
    Set(value);
}

template <class T>
void RemoteSetting<T>::CheckValue(const Value& value) const {
    if constexpr (std::same_as<T, bool> || std::same_as<T, Text>) {
        if (!value.Is<T>()) throw FormatError(std::same_as<T, bool> ? "it is true or false" : "it is a text");
    } else {
        if (!value.Is<int64_t>() && !value.Is<double>()) throw FormatError("it is a number");
        if (const T number = value.To<T>(); number < _least || number > _most) {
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
        OnLoaded.RaiseGuarded(configTag);
    } else {
        _routines.Start(Download());
    }
}

bool RemoteConfig::IsFresh() const {
    auto last = DateTime::Parse(Preferences::Shared().GetText(lastDownload));
    return last && Kindrel::IsFresh(*last, TimeSpan::FromMinutes(freshMinutes.Get()), DateTime::UtcNow());
}

Routine RemoteConfig::Download() {
    SdkService<ServiceHost> host;
    co_await Until([host] { return host->IsReachable(); });
    auto answer = co_await Engine::Http::Send({
        // The time makes each address unique, so that no cache can answer.
        .url = Concat(host->Address(), "/v1/", NativeInfo::GetPackageName(), "/", NativeInfo::GetPlatform(),
            "/corvane_sdk_config.json?time=", DateTime::Now().Ticks()),
        .timeout = 30,
    });
    if (!answer.Ok()) {
        QDLogger::LogWarning(Concat("No new settings, the last ones hold: ", answer.message), configTag);
    } else if (!answer.body.empty()) {
        Read(answer.Text());
    }
    OnLoaded.RaiseGuarded(configTag);
}

void RemoteConfig::Read(std::string_view body) {
    auto guarded = [](auto read) {
        try {
            read();
        } catch (const std::exception& failure) {
            QDLogger::LogWarning(
                Concat("Settings that cannot be read, the last ones hold: ", failure.what()), configTag);
        }
    };
    guarded([&] {
        Value document = ParseJson(body);
        for (auto* setting : RemoteSettingBase::All()) guarded([&] { setting->Read(document); });
    });
    Preferences::Shared().Set(lastDownload, DateTime::UtcNow().Format("MM/dd/yyyy HH:mm:ss"));
    Preferences::SaveShared();
}

}

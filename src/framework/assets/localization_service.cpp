#include "framework/assets/localization_service.h"

#include "base/culture.h"
#include "base/json.h"
#include "base/strings.h"
#include "base/unicode.h"
#include "engine/device.h"
#include "framework/assets/api/asset_configs.h"
#include "framework/assets/api/localizable_string.h"
#include "framework/mvvm/player_prefs_proxy.h"
#include "platform/services/device_info.h"
#include "rules/board/character_mappings.h"

namespace Harbix {

using Lexaro::GameLocale;

static constexpr const char* ChosenLocaleKey = "UserLocale";

// Returns the language and region of the device. If the game doesn't have them, returns the language as it
// is used in another region, or else English.
static GameLocale DeviceLocale() {
    auto language = Device::Language();
    auto region = Device::Region();
    auto exact = Lexaro::ToGameLocale(ToLower(Concat(language, '-', region)));
    if (Lexaro::IsInUse(exact)) return exact;
    if (language == "en" && !region.Empty() && region != "CA") return GameLocale::English_GB;
    auto locales = Lexaro::LocalesInUse();
    auto sameLanguage = std::ranges::find_if(
        locales, [&](GameLocale l) { return Lexaro::ToIsoString(l).View().starts_with(language); });
    return sameLanguage == locales.end() ? GameLocale::English_US : *sameLanguage;
}

LocalizationService::LocalizationService() {
    auto chosen = GameLocale(PlayerPrefsProxy::GetInt(ChosenLocaleKey));
    SetLocale(Lexaro::ToIsoString(chosen).Empty() ? DeviceLocale() : chosen);
}

void LocalizationService::Init() {
    Load([done = std::move(OnInitCallback)](const HarbixResponse<>&) { done(); });
}

void LocalizationService::ChangeLocale(GameLocale locale, Done done) {
    if (locale == _locale || Lexaro::ToIsoString(locale).Empty()) return done(HarbixDataState::ERROR);
    SetLocale(locale);
    MenuLanguageChangedEvent::Raise();
    Load(std::move(done));
}

void LocalizationService::SetLocale(GameLocale locale) {
    _locale = locale;
    Culture::SetCurrent(Culture::Of(Lexaro::ToIsoString(locale)));
    PlayerPrefsProxy::PutInt(ChosenLocaleKey, int(locale));
    // The server writes its texts in this language.
    Service<DeviceInfo>()->Locale = Lexaro::ToIsoString(locale);
}

void LocalizationService::Load(Done done) {
    _callbacks.push_back(std::move(done));
    auto table = Lexaro::AssetConfigs::LocalizationStringsBundle(Lexaro::ToIsoString(_locale));
    // If content/texts has no folder for this language, the texts are English.
    if (!Archive::Named(table.assetBundleName)) {
        table = Lexaro::AssetConfigs::LocalizationStringsBundle("en-us");
    }
    // After the load, the archive is closed, so that a newer version of it is opened next time.
    static const Text context = "Localization";
    _load = _assets->LoadAsset<TextAsset>(
        table,
        [this](const Ref<TextAsset>& table) {
            HarbixResponse<> response(ReadTable(table) ? HarbixDataState::SUCCESS : HarbixDataState::ERROR);
            _assets->UnloadAssetBundleCacheContext(context);
            LocalizationsUpdatedEvent::Raise();
            for (auto& callback : std::exchange(_callbacks, {})) callback(response);
        },
        context);
}

// Returns false if the table can't be read. The texts then stay as they are.
bool LocalizationService::ReadTable(const Ref<TextAsset>& table) {
    if (!table) return false;
    try {
        _texts = FromJson<OrderedMap<Text, Text>>(table->View());
        return true;
    } catch (const Exception& e) {
        Log().WithDimension("locale", _locale).Error(e);
        return false;
    }
}

std::optional<Text> LocalizationService::TryGetLocalizedValue(const Text& key) const {
    if (_texts.Empty()) {
        Log().WithDimension("key", key).Warn("Attempted to localize key before the service was initialized");
    }
    auto* text = _texts.Find(key);
    return text ? std::optional(*text) : std::nullopt;
}

Text LocalizationService::GetLocalizedValue(const Text& key, const Text& defaultValue) const {
    auto text = key.Empty() ? std::nullopt : TryGetLocalizedValue(key);
    return text ? *text : defaultValue.OrIfEmpty(EnglishText(key)).OrIfEmpty(key);
}

}

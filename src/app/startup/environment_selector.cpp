#include "app/startup/environment_selector.h"

#include "engine/preferences.h"
#include "framework/mvvm/game_console.h"

namespace Harbix {

using Engine::Preferences;

// In every environment the same.
static constexpr const char *OverrideKey = "EnvironmentOverride", *UrlKey = "EnvironmentUrlOverride";

std::optional<Environment> AdminEnvironmentSelector::GetSelected() {
    const Text name = Preferences::Shared().GetText(OverrideKey);
    if (name.Empty()) return std::nullopt;
    auto selected = ParseEnum<Environment>(name);
    if (!selected) Log::Warn("There is no such environment", {{"name", name}});
    return selected;
}

bool AdminEnvironmentSelector::IsUrlValid(const Text& url) {
    for (std::string_view scheme : {"http://", "https://"}) {
        if (url.View().starts_with(scheme)) return url.View().size() > scheme.size() && url.View().find_first_of(" \t\r\n") == std::string::npos;
    }
    return false;
}

Text AdminEnvironmentSelector::GetCustomUrl() {
    if (GetSelected() != Environment::CUSTOM_URL) return "";
    const Text url = Preferences::Shared().GetText(UrlKey);
    if (IsUrlValid(url)) return url;
    Log::Warn("The environment's address can't be used: write it like http://host:port", {{"url", url}});
    return "";
}

void AdminEnvironmentSelector::Change(Environment environment) {
    Preferences::Shared().Set(OverrideKey, EnumName(environment).View());
    Preferences::SaveShared();
    Log::Info("The environment changes with the next start", {{"environment", environment}});
}

void AdminEnvironmentSelector::ChangeToCustomEnvironment(const Text& url) {
    if (url.Empty()) return Change(Environment::PRODUCTION);
    if (!IsUrlValid(url)) return Log::Warn("Write the address like http://host:port", {{"url", url}});
    Preferences::Shared().Set(UrlKey, url.View());
    Change(Environment::CUSTOM_URL);
}

void AdminEnvironmentSelector::Apply() {
    if (auto selected = GetSelected()) EnvironmentConfig::SetEnvironment(*selected, GetCustomUrl());
}

Connection AdminEnvironmentSelector::AddCommands() {
    return GameConsole::AddCallback("set-environment", [](Text nameOrUrl) {
        if (auto environment = ParseEnum<Environment>(nameOrUrl)) Change(*environment);
        else ChangeToCustomEnvironment(nameOrUrl);
    }, "[set-environment NAME or URL] from the next start on");
}

}

/*
 * Keeps a developer's choice of server in preferences and applies it at the next start. The
 * console command goes through Change or ChangeToCustomEnvironment, which only save the choice;
 * Apply then reads it and hands it to EnvironmentConfig. The preferences are the shared ones,
 * since the prefix of an environment isn't known before the choice has been read.
 */
#include "app/startup/environment_selector.h"

#include "base/files.h"
#include "base/strings.h"
#include "base/unicode.h"
#include "engine/device.h"
#include "engine/preferences.h"
#include "framework/mvvm/game_console.h"
#include "platform/foundation/log.h"

namespace Harbix {

using Engine::Preferences;

// These preferences are shared by all environments.
static constexpr const char *OverrideKey = "EnvironmentOverride", *UrlKey = "EnvironmentUrlOverride";

std::optional<Environment> AdminEnvironmentSelector::GetSelected() {
    const Text name = Preferences::Shared().GetText(OverrideKey);
    // No choice and an unknown name give the same result, but only the unknown name is logged.
    if (name.Empty()) return std::nullopt;
    auto selected = ParseEnum<Environment>(name);
    if (!selected) Log::Warn("There is no such environment", {{"name", name}});
    return selected;
}

bool AdminEnvironmentSelector::IsUrlValid(const Text& url) {
    for (std::string_view scheme : {"http://", "https://"}) {
        if (url.View().starts_with(scheme)) {
            return url.View().size() > scheme.size() &&
                url.View().find_first_of(" \t\r\n") == std::string::npos;
        }
    }
    return false;
}

Text AdminEnvironmentSelector::GetCustomUrl() {
    // A saved address stays in the preferences when another environment is selected, but is
    // ignored here.
    if (GetSelected() != Environment::CUSTOM_URL) return "";
    Text url = Preferences::Shared().GetText(UrlKey);
    if (url.Empty()) {
        // The program may have been packed with a file that contains the address.
        const auto file = ReadFile(Engine::Device::ContentFolder() / "custom-endpoint-url.txt");
        // Trimmed because a text file often ends with a line break, which IsUrlValid would refuse.
        if (file) url = Trim(AsChars(*file));
    }
    if (IsUrlValid(url)) return url;
    Log::Warn("The environment's address can't be used: write it like http://host:port", {{"url", url}});
    return "";
}

void AdminEnvironmentSelector::Change(Environment environment) {
    // Saved by name, so GetSelected no longer finds a choice whose enumerator has been renamed.
    Preferences::Shared().Set(OverrideKey, EnumName(environment).View());
    Preferences::SaveShared();
    Log::Info("The environment changes with the next start", {{"environment", environment}});
}

void AdminEnvironmentSelector::ChangeToCustomEnvironment(const Text& url) {
    if (url.Empty()) return Change(Environment::PRODUCTION);
    if (!IsUrlValid(url)) return Log::Warn("Write the address like http://host:port", {{"url", url}});
    // Set before Change, whose SaveShared then writes the address and the name together.
    Preferences::Shared().Set(UrlKey, url.View());
    Change(Environment::CUSTOM_URL);
}

void AdminEnvironmentSelector::Apply() {
    // Without a valid choice, the current environment stays as it is.
    if (auto selected = GetSelected()) EnvironmentConfig::SetEnvironment(*selected, GetCustomUrl());
}

Connections AdminEnvironmentSelector::AddCommands() {
    Connections commands;
    auto change = [](Text nameOrUrl) {
        // The case is ignored because the entries of the list below are in lower case: "qa"
        // selects QA.
        const auto environment = ParseEnum<Environment>(nameOrUrl, /*ignoreCase=*/true);
        // CUSTOM_URL needs an address. Its bare name goes to the other branch, where it is refused
        // for having no scheme.
        if (environment && environment != Environment::CUSTOM_URL) {
            Change(*environment);
        } else {
            ChangeToCustomEnvironment(nameOrUrl);
        }
    };
    commands += GameConsole::AddCallback(
        "set-environment", change, "[set-environment NAME or URL] from the next start on");
    // These commands only fill the console's list. A tap on one writes "set-environment NAME", and that
    // line runs the command above.
    for (auto environment : EnumValues<Environment>()) {
        commands += GameConsole::AddCallback(
            Concat("set-environment ", ToLower(EnumName(environment))), [] {}, "from the next start on");
    }
    return commands;
}

}

/*
 * Runs the sign-in as a small state machine and builds the data and addresses for help pages. A
 * login stores the player, then either signs in directly or waits for the token source to call
 * back. A stored player with _isIn unset is a login that is still waiting.
 */
#include "spare/outside_help_desk.h"

#include "sdk/core/logger.h"

namespace Corvane {

void HelpSignIn::Begin(Player player) {
    // This signs out a player who is in. A waiting login is untouched by it, but is replaced by
    // the next line, or dropped if the new ID is empty.
    Logout();
    _player = std::make_shared<Player>(std::move(player));
    if (_player->Id.Empty()) {
        _player = nullptr;
        return QDLogger::LogError(
            "User ID cannot be null or empty for Login", "HELPSHIFT-ZINTERA-SDK HelpshiftAuthHandler");
    }
    if (_needsToken) {
        AskForToken();
    } else {
        SignIn();
    }
}

void HelpSignIn::AddUserInfo(const Text& name, const Text& email) {
    // The ID is copied into the argument before Begin logs out and clears _player. Without a
    // player the ID is empty, and Begin logs an error.
    Begin({_player ? _player->Id : Text(), email, name, {}});
}

void HelpSignIn::Logout() {
    if (!std::exchange(_isIn, false)) return;
    _player = nullptr;
    if (_signOut) _signOut();
}

void HelpSignIn::SetTokenSource(TokenSource source) {
    _source = std::move(source);
    if (_player && !_isIn) AskForToken();
}

void HelpSignIn::AskForToken() {
    if (!_source) return;
    // Logins are told apart by object and not by ID, so a second login with the same ID also makes
    // the first one's token outdated. The callback uses `this`, so the desk must outlive it.
    _source(*_player, [this, asked = std::weak_ptr(_player)](const Text& token) {
        // This comes before the check for outdated logins, so an empty token throws for those too.
        // A waiting login goes on waiting.
        if (token.Empty()) throw InvalidArgument("Received null Auth token.");
        const auto player = asked.lock();
        if (!player || player != _player || _isIn) return;
        _player->Token = token;
        SignIn();
    });
}

void HelpSignIn::SignIn() {
    _isIn = true;
    if (_signIn) _signIn(*_player);
}

Value::Map HelpPageData::ToConfig() const {
    Value::Map config;
    if (!Metadata.Empty()) config.Set("customMetadata", Metadata);
    Value::Map fields;
    for (auto& [name, field] : Fields) {
        fields.Set(name, Value::Map{{"type", field.Type}, {"value", field.Value}});
    }
    if (!fields.Empty()) config.Set("cifs", fields);
    if (Tags.Count()) config.Set("tags", Value::List(Tags.begin(), Tags.end()));
    if (FullPrivacy) config.Set("fullPrivacy", "true");
    return config;
}

std::string HelpAddress(
    std::string_view host, const Text& language, const Text& product, std::string_view page) {
    return Concat(host, "/hc/", language, "/", product, "/", page);
}

bool HelpSpeaks(std::string_view language) {
    static constexpr std::string_view codes[] = {
        "en",
        "de",
        "es",
        "fr",
        "it",
        "ru",
        "zh-Hans",
        "zh-Hant",
        "zh-HK",
        "zh-Hant-HK",
        "zh-SG",
        "zh-Hant-SG",
        "pt",
        "ko",
        "ja",
        "tr",
        "nl",
        "cs",
        "hu",
        "id",
        "th",
        "sl",
        "vi",
        "ar",
        "pl",
        "no",
        "sv",
        "fi",
        "ro",
        "el",
        "da",
        "ms",
        "iw",
        "sk",
        "uk",
        "ca",
        "hr",
        "bn",
        "bg",
        "gu",
        "hi",
        "kn",
        "lv",
        "ml",
        "mr",
        "pa",
        "fa",
        "ta",
        "te",
    };
    // The codes must match exactly: "zh-Hans" is found, but "zh" alone isn't.
    return std::ranges::count(codes, language) > 0;
}

}

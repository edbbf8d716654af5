// Provides the texts of the interface in the player's language. The language in which the player plays
// words is a separate choice, kept in the profile.
#pragma once
#include "framework/mvvm/base_service.h"
#include "framework/mvvm/harbix_response.h"
#include "framework/mvvm/singleton_event.h"
#include "rules/board/api/enums/game_locale.h"

namespace Harbix {

// Raised when the player has chosen another language for the interface. The texts in that language are
// still being loaded: LocalizationsUpdatedEvent tells when they are ready.
struct MenuLanguageChangedEvent : SingletonEvent<MenuLanguageChangedEvent> {};

class ILocalizationService : public virtual IBaseService {
public:
    // Returns the first of these that exists: the key's text, `defaultValue`, the English text, the key.
    virtual Text GetLocalizedValue(const Text& key, const Text& defaultValue) const = 0;
    virtual std::optional<Text> TryGetLocalizedValue(const Text& key) const = 0;

    virtual Lexaro::GameLocale Locale() const = 0;
    // Calls `done` when the texts have been loaded. If the language is unknown or already in use, `done` gets
    // an error at once.
    virtual void ChangeLocale(Lexaro::GameLocale locale, Answer<HarbixResponse<>> done) = 0;
};

}

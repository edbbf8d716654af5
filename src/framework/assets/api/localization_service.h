// The texts of the interface's language. Which words count in a game is another matter: the profile's.
#pragma once
#include "framework/mvvm/base_service.h"
#include "framework/mvvm/harbix_response.h"
#include "framework/mvvm/singleton_event.h"
#include "rules/board/api/enums/game_locale.h"

namespace Harbix {

// The player chose another. Its texts follow: LocalizationsUpdatedEvent.
struct MenuLanguageChangedEvent : SingletonEvent<MenuLanguageChangedEvent> {};

class ILocalizationService : public virtual IBaseService {
public:
    // For a key that nobody wrote a text for: `defaultValue`, or else the key.
    virtual Text GetLocalizedValue(const Text& key, const Text& defaultValue) const = 0;
    virtual std::optional<Text> TryGetLocalizedValue(const Text& key) const = 0;

    virtual Lexaro::GameLocale Locale() const = 0;
    // Answers once the texts are there; with an error for the language that it is already.
    virtual void ChangeLocale(Lexaro::GameLocale locale, Answer<HarbixResponse<>> done) = 0;
};

}

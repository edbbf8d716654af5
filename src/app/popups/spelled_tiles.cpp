/*
 * Deals out the characters of the localized word to the child tiles in order, once at the start
 * and again after each update of the localizations.
 */
#include "app/popups/spelled_tiles.h"

#include "base/culture.h"
#include "base/unicode.h"
#include "engine/label.h"
#include "engine/parts.h"
#include "framework/assets/api/localization_service.h"
#include "platform/foundation/common_service_factory.h"
#include "rules/board/character_mappings.h"

namespace Lexaro {

void SpelledTiles::Describe(PartFields& f) {
    PART_FIELDS(f, SpelledTiles, _letters);
}

void SpelledTiles::OnStarted() {
    Update();
    _updated =
        DomainEvents::RegisterDomainEventHandler<LocalizationsUpdatedEvent>([this](auto&) { Update(); });
}

void SpelledTiles::Update() {
    const GameLocale locale = Service<ILocalizationService>()->Locale();
    const Culture& culture = Culture::Of(ToIsoString(locale));
    const Text letters = _letters.Localize();
    std::string_view rest = letters;
    for (Node* tile : node->Children()) {
        Node* letter = tile->Find("Letter");
        Node* points = tile->Find("Points");
        // Other nodes between the tiles are passed over and use up no letter.
        if (!letter || !points) continue;
        tile->SetActive(!rest.empty());
        if (rest.empty()) continue;
        // TakeCodePoint also removes the character from `rest`. It takes whole code points, so a
        // letter of several bytes still fills one tile.
        const std::string character = FromCodePoints(std::u32string(1, TakeCodePoint(rest)));
        // The culture matters in Turkish, where a small i becomes a dotted capital.
        letter->Get<Label>()->text = culture.ToUpper(character);
        points->Get<Label>()->text = Concat(CharacterMappings::GetScoreForLetter(locale, character));
    }
}

}

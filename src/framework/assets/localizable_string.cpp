/*
 * Looks up texts by key: Localize asks the localization service if there is one, and otherwise
 * prefers the default value to the built-in English text.
 */
#include "framework/assets/api/localizable_string.h"

#include "base/culture.h"
#include "engine/parts.h"
#include "framework/assets/api/localization_service.h"
#include "platform/foundation/common_service_factory.h"

namespace Harbix {

// The English texts, sorted by their keys. The build generates them with tools/english_texts.
extern const std::span<const std::pair<std::string_view, std::string_view>> englishTexts;

void LocalizableString::Describe(PartFields& f) {
    PART_FIELDS(f, LocalizableString, Key, DefaultValue);
    f.Check(&LocalizableString::CheckKey);
}

void LocalizableString::CheckKey() const {
    CheckTextKey(Key);
}

void CheckTextKey(const Text& key) {
    // While isTextKey isn't set, every key passes. An empty key passes too, because a string may
    // have only a default value.
    if (isTextKey && !key.Empty() && !isTextKey(key)) {
        throw FormatError(Concat("content/texts/en_us has no text called ", key));
    }
}

Text LocalizableString::Localize() const {
    auto texts = CommonServiceFactory::GetServiceIfExists<ILocalizationService>();
    return texts ? texts->GetLocalizedValue(Key, DefaultValue)
                 : DefaultValue.OrIfEmpty(EnglishText(Key).OrIfEmpty(""));
}

Text EnglishText(const Text& key) {
    // The search relies on the sorted keys. It finds the first key that isn't less than the wanted
    // one, which may be a different key or the end.
    const auto text = std::ranges::lower_bound(
        englishTexts, key.View(), {}, &std::pair<std::string_view, std::string_view>::first);
    return text != englishTexts.end() && text->first == key.View() ? Text(text->second) : Text();
}

Text FormatPercentage(int number) {
    return Format("GENERIC_PERCENT"_text.Localize(), number);
}

}

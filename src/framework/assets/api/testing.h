// For tests: shows the texts that are compiled into the program, without loading any file.
#pragma once
#include "framework/assets/api/localizable_string.h"
#include "framework/assets/api/localization_service.h"

namespace Harbix {

struct PlainTexts : ILocalizationService {
    Text GetLocalizedValue(const Text& key, const Text& defaultValue) const override {
        return defaultValue.OrIfEmpty(EnglishText(key));
    }
    std::optional<Text> TryGetLocalizedValue(const Text& /*key*/) const override { return std::nullopt; }
    Lexaro::GameLocale Locale() const override { return Lexaro::GameLocale::English_US; }
    void ChangeLocale(Lexaro::GameLocale /*locale*/, Answer<HarbixResponse<>> /*done*/) override {}
};

}

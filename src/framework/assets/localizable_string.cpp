#include "framework/assets/api/localizable_string.h"

#include "base/culture.h"
#include "engine/parts.h"
#include "framework/assets/api/localization_service.h"
#include "platform/foundation/common_service_factory.h"

namespace Harbix {

void LocalizableString::Describe(PartFields& f) {
    PART_FIELDS(f, LocalizableString, Key, DefaultValue);
    f.Check(&LocalizableString::CheckKey);
}

void LocalizableString::CheckKey() const { CheckTextKey(Key); }

void CheckTextKey(const Text& key) {
    if (isTextKey && !key.Empty() && !isTextKey(key)) throw FormatError(Concat("content/texts/en_us has no text called ", key));
}

Text LocalizableString::Localize() const {
    auto texts = CommonServiceFactory::GetServiceIfExists<ILocalizationService>();
    return texts ? texts->GetLocalizedValue(Key, DefaultValue) : DefaultValue;
}

Text FormatPercentage(int number) { return Format(LocalizableString{"GENERIC_PERCENT", "{0}%"}.Localize(), number); }

}

// Each language has a table of texts: content/texts, packed as "localization/strings/en_us.ab".
#pragma once
#include "framework/assets/api/asset_service.h"
#include "framework/assets/api/localization_service.h"
#include "platform/foundation/common_service_factory.h"

namespace Harbix {

class LocalizationService : public BaseService, public ILocalizationService {
public:
    LocalizationService();  // in the language chosen last, at first the device's

    Text GetLocalizedValue(const Text& key, const Text& defaultValue) const override;
    std::optional<Text> TryGetLocalizedValue(const Text& key) const override;
    Lexaro::GameLocale Locale() const override { return _locale; }
    void ChangeLocale(Lexaro::GameLocale locale, Answer<HarbixResponse<>> done) override;

protected:
    void Init() override;

private:
    using Done = Answer<HarbixResponse<>>;
    void SetLocale(Lexaro::GameLocale locale);
    void Load(Done done);
    bool Read(const Ref<TextAsset>& table);

    Lexaro::GameLocale _locale{};
    OrderedMap<Text, Text> _texts;
    Connection _load;            // of the language chosen last; an earlier one comes too late
    std::vector<Done> _waiting;  // all that asked since the last table came
    Service<IAssetService> _assets;
};

}

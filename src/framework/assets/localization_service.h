// Loads the texts of the player's language. Each language has a table, which content/texts defines and the
// build packs into an archive such as "localization/strings/en_us.ab".
#pragma once
#include "framework/assets/api/asset_service.h"
#include "framework/assets/api/localization_service.h"
#include "platform/foundation/common_service_factory.h"

namespace Harbix {

class LocalizationService : public BaseService, public ILocalizationService {
public:
    LocalizationService();  // begins with the language that was chosen last, or else the device's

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
    bool ReadTable(const Ref<TextAsset>& table);

    Lexaro::GameLocale _locale{};
    OrderedMap<Text, Text> _texts;
    Connection _load;            // of the chosen language's table; the next load cancels it
    std::vector<Done> _callbacks;  // called when a table has been loaded
    Service<IAssetService> _assets;
};

}

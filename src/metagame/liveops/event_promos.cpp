#include "metagame/liveops/event_promos.h"

#include "base/strings.h"
#include "framework/assets/api/localizable_string.h"
#include "platform/foundation/clock.h"
#include "platform/foundation/domain_events.h"

namespace Lexaro {

namespace {

struct DynamicEventPromoConfigDTO : DynamicConfigModel {
    Text EventStartDate, EventEndDate;
    Text AssetRepositoryPath;  // its archive, with "dynamic" in place of "dlc"
    Text HeaderCopy, BodyCopy;
    Text CTADeeplinkPath, CTADeeplinkParams;
    bool DisableTimeModule = false;
    bool GemHeaderSaleEnabled = false, GemHeaderSaleTimerEnabled = false;
    Text GemHeaderSaleCopy;
    int FooterIndexValue = 0;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};
using Dto = DynamicEventPromoConfigDTO;

const RecordType Dto::record = RecordType::Of<Dto>("DynamicEventPromoConfigDTO", nullptr, {
    {1, "EventStartDate", &Dto::EventStartDate},
    {2, "EventEndDate", &Dto::EventEndDate},
    {3, "AssetRepositoryPath", &Dto::AssetRepositoryPath},
    {4, "HeaderCopy", &Dto::HeaderCopy},
    {5, "BodyCopy", &Dto::BodyCopy},
    {6, "CTADeeplinkPath", &Dto::CTADeeplinkPath},
    {7, "CTADeeplinkParams", &Dto::CTADeeplinkParams},
    {8, "DisableTimeModule", &Dto::DisableTimeModule},
    {9, "GemHeaderSaleEnabled", &Dto::GemHeaderSaleEnabled},
    {10, "GemHeaderSaleTimerEnabled", &Dto::GemHeaderSaleTimerEnabled},
    {11, "GemHeaderSaleCopy", &Dto::GemHeaderSaleCopy},
    {12, "FooterIndexValue", &Dto::FooterIndexValue},
});

Text Say(const Text& text) { return text.Empty() ? text : LocalizableString{text, text}.Localize(); }  // it may be a key

class Promo final : public DynamicEventPromoModel {
public:
    explicit Promo(const Dto& dto) : _triggers(Join(dto.GameTrigger, " ,")), _archive(Replace(dto.AssetRepositoryPath, "dynamic", "dlc")) {
        FeatureId = dto.FeatureId;
        HeaderCopy = Say(dto.HeaderCopy);
        BodyCopy = Say(dto.BodyCopy);
        DeepLinkPath = dto.CTADeeplinkPath;
        DeepLinkParams = dto.CTADeeplinkParams;
        GemHeaderSaleEnabled = dto.GemHeaderSaleEnabled;
        GemHeaderSaleTimerEnabled = dto.GemHeaderSaleTimerEnabled;
        GemHeaderSaleCopy = Say(dto.GemHeaderSaleCopy);
        FooterIndexValue = dto.FooterIndexValue;
        if (!_archive.Empty()) {
            BannerBackground = Make<AssetConfig>("BannerBackground", _archive);
            Logo = Make<AssetConfig>("Logo", _archive);
        }
        if (dto.DisableTimeModule) return;
        const DateTime start = dto.GetDateTime(dto.EventStartDate, DateTime::Min());
        CountdownDateTime = start > Clock::Instance()->ServerTime() ? start : dto.GetDateTime(dto.EventEndDate, DateTime::Max());
    }

    void OnImpression() override { DomainEvents::Raise(EventOf<DynamicImpressionEvent>()); }
    void CTAButtonClick() override {
        auto conversion = EventOf<DynamicConversionMetadataEvent>();
        auto link = EventOf<DynamicLinkEvent>();
        conversion.TemplateId = "EventPromoConfig";
        conversion.DeepLink = link.Path = DeepLinkPath;
        conversion.DeeplinkParams = link.DeeplinkParams = DeepLinkParams;
        link.ComponentId = 0;
        DomainEvents::Raise(conversion);
        DomainEvents::Raise(link);
    }

private:
    template <class Event>
    Event EventOf() const {
        Event event;
        event.FeatureId = event.ComponentId = FeatureId;
        event.GameTrigger = _triggers;
        event.ComponentName = _archive;
        return event;
    }

    const Text _triggers, _archive;
};

}

DynamicEventPromoService::DynamicEventPromoService() {
    _connections += _configs->OnUpdate.Connect([this] { OnUpdate.Raise(); });
}

DynamicEventPromoService::Promos DynamicEventPromoService::Active(Callee<bool(const DynamicContentRule&)> fits) const {
    auto configs = _configs->GetAll<Dto>(DynamicComponentType::EVENT_PROMO_CONFIG, false);
    std::ranges::stable_sort(configs, std::greater(), [](auto& config) { return config->Rule->Priority(); });
    Promos promos;
    for (auto& config : configs) {
        if (fits(*config->Rule) && config->IsActive()) promos.push_back(Make<Promo>(*config));
    }
    return promos;
}

DynamicEventPromoService::Promos DynamicEventPromoService::GetAll() const {
    return Active([](auto&) { return true; });
}

DynamicEventPromoService::Promos DynamicEventPromoService::GetEventPromos(std::string_view gameTrigger) const {
    return Active([&](auto& rule) { return rule.AppliesAt(gameTrigger); });
}

// Also one that is no longer active: its impression, which may be its last, is what makes others look it up.
Ref<DynamicEventPromoModel> DynamicEventPromoService::GetPromoModelById(int featureId) const {
    for (auto& config : _configs->GetAll<Dto>(DynamicComponentType::EVENT_PROMO_CONFIG, false)) {
        if (config->FeatureId == featureId) return Make<Promo>(*config);
    }
    return nullptr;
}

}

#include "app/lobby/tooltips/tooltip_views.h"

#include "framework/binders/testing.h"

using namespace Lexaro;

namespace {

struct Tooltips : BaseService, ITooltipService {
    TooltipConfig lastConfig;
    void OpenTooltip(TooltipConfig config) override { lastConfig = std::move(config); }
    void CloseTooltip(TooltipTypes) override {}
    void DestroyAllTooltips() override {}
};

struct TooltipKinds : BinderTest {};

}

TEST_F(TooltipKinds, TakeTheirTextsAndImagesFromTheScreen) {
    auto tooltips = Make<Tooltips>();
    CommonServiceFactory::Register<ITooltipService>(tooltips);
    struct {
        const char *kind, *fields, *header, *description;
    } cases[] = {
        {"HeaderImageText",
            R"("headerText": ["GENERIC_CTA_CANCEL"], "descriptionText": ["ERROR_TITLE"], "_image": "@_config")",
            "Cancel", "Something went wrong"},
        {"NonLocalizedText", R"("_descriptionText": "@_text")", "", "GENERIC_CTA_CANCEL"},
        {"NonLocalizedHeaderText", R"("_headerText": "@_text", "_descriptionText": "@_text")",
            "GENERIC_CTA_CANCEL", "GENERIC_CTA_CANCEL"},
        {"LeagueChest", R"("_chestRewardGems": "@_number", "_chestRewardTickets": "@_number")", "",
            "Gems: 5\nTickets: 5"},
    };
    for (auto& [kind, fields, header, description] : cases) {
        SCOPED_TRACE(kind);
        Show(Concat("\"Tooltip", kind, "VM\": {", fields, "}"));
        // This value is also a localization key. The first case turns the same key into "Cancel",
        // but the two NonLocalized kinds must pass it on unchanged.
        vm->_text.Set("GENERIC_CTA_CANCEL");
        vm->_number.Set(5);
        vm->_config.Set(Make<AssetConfig>("gift", "ui/common.ab"));
        App::Step(0);
        Observer(screen->Get<TooltipVM>(), "_onClick").GetValue<Action<Vec2>>()(Vec2{});

        EXPECT_EQ(EnumName(tooltips->lastConfig.Type), kind);
        EXPECT_EQ(tooltips->lastConfig.HeaderText, header);
        EXPECT_EQ(tooltips->lastConfig.DescriptionText, description);
        // Only the first case binds an image, so the other three must leave HeaderImage empty.
        EXPECT_EQ(bool(tooltips->lastConfig.HeaderImage), std::string_view(kind) == "HeaderImageText");
        screen->DestroyNow();
    }
}

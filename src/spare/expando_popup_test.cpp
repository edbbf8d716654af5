/*
 * Builds a screen from JSON with a popup that names two templates, runs ProcessConfig on it and
 * checks both views it creates. Each must hold the popup's model and be expanded and standalone.
 */
#include "spare/expando_popup.h"

#include <gtest/gtest.h>

#include "engine/app.h"
#include "engine/display.h"
#include "engine/hand.h"
#include "framework/mvvm/observer.h"
#include "framework/shell/api/popup.h"
#include "framework/shell/api/testing.h"
#include "platform/foundation/testing.h"
#include "all_features.h"

using namespace Lexaro;

TEST(ExpandoPopup, ShowsItsModelThroughBothViewsOfTheCard) {
    RegisterAllFeatures();
    Display::OpenHidden(183, 325);
    using CardPopup = BaseExpandoPopupContent<Object>;
    // Must come before Parse, because the screen text uses CardPopup as a part name.
    Parts::Register<CardPopup>("CardPopup");
    auto& popup = *Template::Parse(R"({
        "name": "Screen", "Canvas": {},
        "templates": {"Small": {"name": "Small", "ExpandoContent": {}}, "Large": {"name": "Large", "ExpandoContent": {}}},
        "children": [{"name": "Popup", "CardPopup": {"_collapsedContent": "Small", "_expandedContent": "Large"}}]})")
                       ->Instantiate()
                       .Find("Popup")
                       ->Get<CardPopup>();
    auto model = Make<ModelBase>();
    // ProcessConfig reads the model from this config, so it is set first.
    popup.popupConfig = Make<CardPopup::ExpandoPopupConfig>(model, "Card", "test.ab");
    popup.PopupSkeleton = &popup.node->Add<Popup>();
    popup.ProcessConfig();
    for (auto* view : {"Small", "Large"}) {
        // The views are found by the names of their templates' root nodes.
        auto& content = *Hand::Find(view).Get<ViewModel<>>();
        EXPECT_EQ(content.ModelObject().Get(), model.Get());
        EXPECT_TRUE(Observer(&content, "_isExpanded").GetValue<bool>());
        EXPECT_TRUE(Observer(&content, "_isStandalone").GetValue<bool>());
    }
    App::ShutDown();
    Testing::Reset();
    Display::Close();
}

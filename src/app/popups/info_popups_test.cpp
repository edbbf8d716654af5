/*
 * Loads a screen with three slides, connects it to a popup part and presses next until the popup
 * closes. Before each press, the dots, the flag for the last slide and the state of the popup must
 * agree.
 */
#include "app/popups/info_popups.h"

#include "framework/binders/testing.h"
#include "framework/shell/api/popup.h"
#include "framework/shell/api/testing.h"

using namespace Lexaro;

namespace {

struct InfoPopups : BinderTest {
    // The dots below the slides: * for the current one.
    std::string Dots() {
        // The app is stepped before the dots are read, so that the preceding action can reach the
        // view.
        for (int i = 0; i < 3; ++i) App::Step(0);
        std::string dots;
        for (Node* dot : screen->Find("Slides/Dots")->Children()) {
            // Inactive dots are left out, so the string has a character for each dot in use.
            if (!dot->ActiveSelf()) continue;
            dots += Observer(dot->Get<ObservableBehaviour>(), "_isSelected").GetValue<bool>() ? '*' : '.';
        }
        return dots;
    }
};

}

TEST_F(InfoPopups, HaveADotForEachSlideAndCloseAfterTheLast) {
    CommonServiceFactory::Register<IPopupsService, QuietPopups>();
    Show(R"("Popup": {}, "children": [{"template": "popups/infohowtoplaylexaro/prefabs/Slides",
        "set": {"Pages": {"children": [{}, {}, {}]}}}])");
    auto& popup = Part<Popup>();
    auto& slides = Part<InfoPopupContent>("Slides");
    popup.Content = &slides;
    slides.PopupSkeleton = &popup;
    // The config must be in place before ProcessConfig reads it.
    slides.popupConfig = Make<InfoPopupContent::Config>("Slides", "test.ab");
    slides.ProcessConfig();

    for (const char* dots : {"*..", ".*.", "..*"}) {
        EXPECT_FALSE(popup.IsClosing());
        EXPECT_EQ(Dots(), dots);
        EXPECT_EQ(Observer(&slides, "_isLastSlide").GetValue<bool>(), dots[2] == '*');
        Observer(&slides, "_next").InvokeAction();
    }
    // The third press was made at index 2, where the next index would equal the slide count.
    EXPECT_TRUE(popup.IsClosing());
}

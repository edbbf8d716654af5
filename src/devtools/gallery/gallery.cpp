/*
 * Shows one page of examples at a time and gives those examples live values. Turning a page
 * replaces the children of the stage with an instance of the template named after the page's file.
 * Independently of that, a sample model runs an endless routine that moves its bound values
 * through four fixed sets.
 */
#include "devtools/gallery/gallery.h"

#include "engine/parts.h"
#include "engine/template.h"
#include "engine/theme.h"
#include "framework/assets/api/localization_service.h"
#include "platform/foundation/clock.h"
#include "platform/foundation/common_service_factory.h"

namespace Lexaro {

// ---- Pages ----

void GalleryVM::Describe(PartFields& f) {
    PART_FIELDS(f, GalleryVM, _stage);
}

void GalleryVM::Fields(ObservableBinder& binder) {
    SCREEN_FIELDS(binder, _title, _place, _back, _next);
}

void GalleryVM::OnStarted() {
    _back.Set([this] { TurnPages(-1); });
    _next.Set([this] { TurnPages(1); });
    // Turns by nothing, to show the initial page.
    TurnPages(0);
}

void GalleryVM::TurnPages(int pages) {
    auto archive = Archive::Named("gallery/pages.ab");
    auto files = archive->Files();
    int count = int(files.size());
    // Wraps at both ends; adding count keeps the sum from being negative. With 5 pages, going back
    // from page 0 gives (0 - 1 + 5) % 5 = 4. The archive must hold at least one file.
    _page = (_page + pages % count + count) % count;
    auto name = files[size_t(_page)].substr(0, files[size_t(_page)].find('.'));
    for (auto* old : _stage->Children()) old->Destroy();
    archive->Load<Template>(name)->Instantiate(_stage.Get());
    _title.Set(name);
    _place.Set({Concat(_page + 1), Concat(count)});
}

void GalleryLanguage::Describe(PartFields& f) {
    PART_FIELDS(f, GalleryLanguage, _locale);
}
void GalleryLanguage::OnPointerClick(PointerEvent&) {
    Service<ILocalizationService>()->ChangeLocale(_locale, nullptr);
}

// ---- Samples ----

void SampleVM::Fields(ObservableBinder& binder) {
    SCREEN_FIELDS(binder, _on, _choice, _part, _whole, _score, _name, _color, _end, _beat);
}

// Updates the clock, as the main component does in the game. The gallery has none.
void SampleVM::OnTick() {
    Clock::Instance()->Update();
}

Routine SampleVM::KeepChanging() {
    struct Sample {
        float part;
        int score;
        const char *name, *color;
    };
    constexpr Sample samples[] = {{0.3f, 120, "Ada", "sky"}, {0.75f, 1480, "Grace Hopper", "leaf"},
        {0.5f, 2045, "Emmy", "sun"}, {1, 9310, "Sofja Kowalewskaja", "plum"}};
    // Set once, outside the loop, so a countdown bound to it runs on while the other values
    // change.
    _end.Set(Clock::Instance()->ServerTime().AddSeconds(100));
    for (int beat = 0;; ++beat) {
        const int choice = beat % int(std::size(samples));
        const Sample& sample = samples[choice];
        // Off on even beats. As there are four samples, on always coincides with choices 1 and 3.
        _on.Set(beat % 2 == 1);
        _choice.Set(choice);
        _part.Set(sample.part);
        _score.Set(sample.score);
        _name.Set(sample.name);
        // The result is dereferenced unchecked, so each color in the table must be one that
        // ParseColor knows.
        _color.Set(*ParseColor(sample.color));
        // Raised last, so that listeners find the values of the new sample already set.
        _beat.Raise();
        co_await Seconds(1.5);
    }
}

void RegisterGallery() {
    REGISTER_PARTS(GalleryVM, GalleryLanguage, SampleVM);
    RegisterSampleLists();
    RegisterSampleModels();
}

}

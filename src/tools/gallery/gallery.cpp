/*
 * Shows the pages of an archive one at a time and feeds sample values to whatever is bound to
 * them. The buttons and the start all go through Turn, which replaces what is on the stage and
 * sets the title and the place. Apart from that, SampleVM runs an endless routine that changes its
 * values every 1.5 seconds. RegisterGallery makes the parts known by name.
 */
#include "tools/gallery/gallery.h"

#include "engine/parts.h"
#include "engine/template.h"
#include "engine/theme.h"
#include "framework/assets/api/localization_service.h"
#include "platform/foundation/clock.h"
#include "platform/foundation/common_service_factory.h"

namespace Lexaro {

// ---- Pages ----

void GalleryVM::Describe(PartFields& f) { f.Field("_stage", &GalleryVM::_stage); }

void GalleryVM::Fields(ObservableBinder& binder) {
    binder.Field("_title", _title);
    binder.Field("_place", _place);
    binder.Field("_back", _back);
    binder.Field("_next", _next);
}

void GalleryVM::OnStarted() {
    _back.Set([this] { Turn(-1); });
    _next.Set([this] { Turn(1); });
    // Turning by no pages shows the current one, so that the stage is filled before a button is
    // used.
    Turn(0);
}

void GalleryVM::Turn(int pages) {
    auto archive = Archive::Named("gallery/pages.ab");
    auto files = archive->Files();
    int count = int(files.size());
    // In C++ -1 % 5 is -1, hence the added count: from page 0 of 5, going back gives (-1 + 5) % 5
    // = 4. The archive must hold at least one file, since count is the divisor.
    _page = (_page + pages % count + count) % count;
    auto name = files[size_t(_page)].substr(0, files[size_t(_page)].find('.'));
    // The old page goes before the new one is put in, or this loop would take the new one too.
    for (auto* old : _stage->Children()) old->Destroy();
    archive->Load<Template>(name)->Instantiate(_stage.Get());
    _title.Set(name);
    _place.Set({Concat(_page + 1), Concat(count)});
}

void GalleryLanguage::Describe(PartFields& f) { f.Field("_locale", &GalleryLanguage::_locale); }
void GalleryLanguage::OnPointerClick(PointerEvent&) { CommonServiceFactory::GetService<ILocalizationService>()->ChangeLocale(_locale, nullptr); }

// ---- Samples ----

void SampleVM::Fields(ObservableBinder& binder) {
    binder.Field("_on", _on);
    binder.Field("_choice", _choice);
    binder.Field("_part", _part);
    binder.Field("_whole", _whole);
    binder.Field("_score", _score);
    binder.Field("_name", _name);
    binder.Field("_color", _color);
    binder.Field("_end", _end);
    binder.Field("_beat", _beat);
}

// Here there is no main component that would do it.
void SampleVM::OnTick() { Clock::Instance()->Update(); }

Routine SampleVM::Live() {
    struct Sample {
        float part;
        int score;
        const char *name, *color;
    };
    constexpr Sample samples[] = {{0.3f, 120, "Ada", "sky"}, {0.75f, 1480, "Grace Hopper", "leaf"}, {0.5f, 2045, "Emmy", "sun"}, {1, 9310, "Sofja Kowalewskaja", "plum"}};
    // Set once, outside the loop, so that the end stays fixed while the other values change.
    _end.Set(Clock::Instance()->ServerTime().AddSeconds(100));
    for (int beat = 0;; ++beat) {
        // Beat 5, for example, takes the second sample, switches _on to true and makes _choice 1.
        auto& now = samples[beat % 4];
        _on.Set(beat % 2 == 1);
        _choice.Set(beat % 4);
        _part.Set(now.part);
        _score.Set(now.score);
        _name.Set(now.name);
        _color.Set(*ParseColor(now.color));
        _beat.Raise();
        co_await Seconds(1.5);
    }
}

void RegisterGallery() {
    Parts::Register<GalleryVM>("GalleryVM");
    Parts::Register<GalleryLanguage>("GalleryLanguage");
    Parts::Register<SampleVM>("SampleVM");
    RegisterSampleLists();
}

}

// Examples for the gallery: models for the views that many screens share. They change all the time.
#include "engine/material.h"
#include "engine/parts.h"
#include "engine/sprite.h"
#include "engine/theme.h"
#include "framework/binders/more/mesh.h"
#include "framework/shell/event_branding.h"
#include "framework/shell/logo_model.h"
#include "framework/shell/meter_model.h"
#include "framework/shell/progress_model.h"
#include "framework/shell/transition_vm.h"
#include "devtools/gallery/gallery.h"

namespace Lexaro {

// OnCreated builds one set of models and publishes it, and KeepChanging then alters those same
// objects in place instead of setting new ones. Later changes therefore have to be announced by
// the models, not by the observables here.
class SampleModelsVM final : public ObservableBehaviour {
public:
    static void Describe(PartFields& f) { PART_FIELDS(f, SampleModelsVM, _notice); }

private:
    void Fields(ObservableBinder& binder) override {
        SCREEN_FIELDS(binder, _meter, _progress, _milestones, _banner, _logo);
    }
    void OnCreated() override {
        auto milestones = Make<MilestonesListModel>();
        // The last target equals the goal and the meter's upper end, so the bar is full just when
        // the last milestone is reached.
        for (int target : {10, 30, 60}) {
            auto milestone = Make<MilestoneModel>();
            milestone->Target = target;
            milestones->Add(milestone);
        }
        auto progress = Make<MilestonesProgressModel>();
        progress->ProgressGoal = 60;
        progress->MilestonesList = milestones;
        auto meter = Make<MeterModel>(0.f, 60.f);
        meter->IsMeterActive = true;
        auto banner = Make<BannerModel>();
        banner->Text = {"", "Two days"};
        banner->BannerColor = *ParseColor("plum");
        banner->TextColor = *ParseColor("white");
        auto logo = Make<LogoModel>();
        logo->LogoSprite = {"trophy", "ui/common.ab"};
        _milestones.Set(milestones);
        _progress.Set(progress);
        _meter.Set(meter);
        _banner.Set(banner);
        _logo.Set(logo);
    }
    void OnStarted() override { Start(KeepChanging()); }
    Routine KeepChanging() {
        // Runs through 5, 20, 35, 50 and 65 and then returns to 5, as 80 % 75 = 5. The bars get 60
        // in place of 65, while the milestones compare with the uncapped number. At 35 the targets
        // 10 and 30 are completed; back at 5 none is.
        for (int progress = 5;; progress = (progress + 15) % 75) {
            _meter.Value()->SetProgress(float(std::min(progress, 60)));
            _progress.Value()->ForceUpdateProgress(std::min(progress, 60));
            for (auto& milestone : _milestones.Value()->Milestones) {
                milestone->IsCompleted = progress >= milestone->Target;
                milestone->RaiseChange();
            }
            // The node is activated before the intro, in whatever state the last outro has left
            // it.
            _notice->node->SetActive(true);
            _notice->PlayIntro();
            co_await Seconds(2);
            _notice->PlayOutro();
            // Leaves the outro 0.8 seconds before the next round starts the intro again.
            co_await Seconds(0.8);
        }
    }

    Weak<TransitionVM> _notice;
    Observable<Ref<MeterModel>> _meter;
    Observable<Ref<ProgressModel>> _progress;
    Observable<Ref<MilestonesListModel>> _milestones;
    Observable<Ref<BannerModel>> _banner;
    Observable<Ref<LogoModel>> _logo;
};

// Examples of pictures, shapes and materials.
class SamplePicturesVM final : public ObservableBehaviour {
public:
    static void Describe(PartFields&) {}

private:
    void Fields(ObservableBinder& binder) override { SCREEN_FIELDS(binder, _picture, _shape, _material); }
    void OnCreated() override { ShowPicture(/*isFirst=*/true); }
    void OnStarted() override { Start(KeepChanging()); }
    Routine KeepChanging() {
        // Starts at 1 because OnCreated has already shown the first set: beat 1 shows the second
        // one, beat 2 the first again.
        for (int beat = 1;; ++beat) {
            co_await Seconds(1.5);
            ShowPicture(beat % 2 == 0);
        }
    }
    void ShowPicture(bool isFirst) {
        _picture.Set(Assets::Load<Sprite>(isFirst ? "ui/common/coin" : "ui/common/star_full"));
        _shape.Set(Assets::Load<Mesh>(isFirst ? "gallery/Arrow" : "gallery/Star"));
        // A new material per change gives the observable a different reference, and leaves the
        // earlier one as it was for whoever still holds it.
        auto material = Make<Material>();
        material->Set("_Hue", isFirst ? 240.f : 120.f);
        _material.Set(material);
    }

    Observable<Ref<Sprite>> _picture;
    Observable<Ref<Mesh>> _shape;
    Observable<Ref<Material>> _material;
};

void RegisterSampleModels() {
    REGISTER_PARTS(SampleModelsVM, SamplePicturesVM);
}

}

// Registers the tutorials, and two components that let a node of any screen stand out during some of their
// steps.
#include "education/tutorial/register.h"

#include "education/tutorial/ftue_service.h"
#include "framework/mvvm/observer.h"
#include "metagame/api/level_up_service.h"
#include "platform/foundation/common_service_factory.h"

namespace Lexaro {

namespace {

// Lets its node stand out while a certain tutorial is at one of certain steps.
class DuringSteps : public Component {
public:
    static void Describe(PartFields& f) {
        PART_FIELDS(f, DuringSteps, _applicableSequenceType, _applicableSteps);
    }

protected:
    // A further condition, besides the tutorial's step.
    virtual bool MayHighlight() { return true; }
    // Lets the node stand out until the connection ends.
    virtual Connection Highlight(FtueVM& tutorial) = 0;

    void OnLateTick() override {
        auto service = CommonServiceFactory::GetServiceIfExists<FtueService>();
        auto* tutorial = service ? service->View() : nullptr;
        if (!tutorial || !tutorial->IsAtStep(_applicableSequenceType, _applicableSteps) || !MayHighlight()) {
            _highlight = {};
        } else if (!_highlight) {
            _highlight = Highlight(*tutorial);
        }
    }
    void OnDisabled() override { _highlight = {}; }

private:
    FtueSequences _applicableSequenceType = FtueSequences::NONE;
    std::vector<int> _applicableSteps;
    Connection _highlight;
};

// Draws its node above the tutorial's overlay.
class FtueHighlightVM final : public DuringSteps {
public:
    static void Describe(PartFields& f) {
        DuringSteps::Describe(f);
        PART_FIELDS(f, FtueHighlightVM, _dataSource, _activeState, _requiredFeatures, _allowInteraction,
            _sortingOrder);
    }

private:
    bool MayHighlight() override {
        if (_dataSource.HasObservable() && _dataSource.GetValue<bool>() != (_activeState == 1)) return false;
        return !Service<ILevelUpService>()->CheckFeatureLocked(_requiredFeatures);
    }
    Connection Highlight(FtueVM&) override {
        return LiftOverTutorial(*node, _sortingOrder, _allowInteraction);
    }

    ObserverOf<bool> _dataSource;
    int _activeState = 0;  // 1: applies while _dataSource is true; 0: while it is false
    int _sortingOrder = 0;
    std::vector<FeatureLocks> _requiredFeatures;
    bool _allowInteraction = false;
};

// Shows its node through a window in the tutorial's overlay.
class FtueInvertedMask final : public DuringSteps {
    Connection Highlight(FtueVM& tutorial) override {
        tutorial.InvertedMasks.emplace_back(node);
        return Connection([tutorial = Weak(&tutorial), mask = node] {
            if (tutorial) {
                std::erase_if(tutorial->InvertedMasks, [mask](auto& other) { return other.Get() == mask; });
            }
        });
    }
};

}

static void RegisterTutorial() {
    Assets::RegisterData<FtueConfiguration>("FtueConfiguration");
    Assets::RegisterData<FtueSequence>("FtueSequence");
    REGISTER_PARTS(FtueHighlightVM, FtueInvertedMask, FtueOverlay, FtueAnywhere, FtueOverlayHighlightVM,
        FtuePointerVM, FtueSortOrderVM, FtueSpeechVM, FtueTemplateVM, FtueVM);
}

static void RegisterTutorialService() {
    const auto service = Make<FtueService>();
    CommonServiceFactory::Register<FtueService>(service);
    CommonServiceFactory::Register<IFtueService>(service);
}

const Feature TutorialFeature{.parts = RegisterTutorial, .services = RegisterTutorialService};

}

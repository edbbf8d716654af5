// Sections of which at most one is open at a time. An AccordionManager coordinates the sections below it. A
// section without a manager gets its own. The binders that animate a section follow its _expandState,
// _expandTime and _delayTime.
#include "engine/parts.h"
#include "framework/binders/register.h"
#include "framework/mvvm/observer.h"
#include "platform/foundation/log.h"

namespace Harbix {

namespace {

class AccordionManager final : public Component {
public:
    static void Describe(PartFields&) {}

    // Raised with the ID of the open section, or 0 if none is open, and whether to animate the change.
    Signal<int, bool> OnOpenBellow;
    int OpenBellow() const { return _openBellow; }
    void Open(int bellowId) {
        const int previous = std::exchange(_openBellow, bellowId);
        if (previous != bellowId) OnOpenBellow.Raise(bellowId, Bellows.size() > 1);
    }
    void Close() { Open(0); }
    void Add(int bellowId, bool openIfFirst) {
        Bellows.push_back(bellowId);
        if (openIfFirst && Bellows.size() == 1) Open(bellowId);
    }
    void Remove(int bellowId) {
        std::erase(Bellows, bellowId);
        if (_openBellow == bellowId) Close();
    }

private:
    int _openBellow = 0;
    std::vector<int> Bellows;
};

class AccordionBinder final : public ObservableBehaviour {
public:
    enum class ExpandStates : int32_t { COLLPASE = 0, EXPAND = 1 };

    static void Describe(PartFields& f) {
        PART_FIELDS(f, AccordionBinder, _enableExpanding, _expandSource, _tweenTime, _collapseDelay,
            _enableCollapse, _enableAutoOpen, _manager);
    }

private:
    void Fields(ObservableBinder& binder) override {
        SCREEN_FIELDS(binder, _expandAction, _expandState, _expandTime, _delayTime);
    }
    void OnCreated() override {
        if (!_manager) _manager = node->GetInParents<AccordionManager>();
        if (!_manager) _manager = &node->Add<AccordionManager>();
        bool isInitiallyOpen = _expandSource.GetValue<bool>();
        if (_enableExpanding.IsValue<bool>()) {
            _enableExpanding.Bind<bool>([this](bool enable) { BindEnabled(enable); });
        } else {
            BindEnabled(true);
        }
        if (isInitiallyOpen) _manager->Open(InstanceId());
        _stateConnection = _expandState.AddListener(
            [this](ExpandStates state) { _expandSource.Set(state == ExpandStates::EXPAND); });
        _expandSource.Bind<bool>([this](bool open) {
            if (open) {
                _manager->Open(InstanceId());
            } else if (_manager->OpenBellow() == InstanceId()) {
                _manager->Close();
            }
        });
    }
    void OnDestroyed() override { BindEnabled(false); }

    void BindEnabled(bool enable) {
        _managerConnection = {};
        if (!_manager) return;
        _manager->Remove(InstanceId());
        if (!enable) return;
        _managerConnection =
            _manager->OnOpenBellow.Connect([this](int open, bool animate) { OnOpen(open, animate); });
        _manager->Add(InstanceId(), _enableAutoOpen);
    }
    void OnOpen(int open, bool animate) {
        const bool isOwn = open == InstanceId();
        const bool isReplaced = !isOwn && open != 0;
        _expandTime.Set(animate ? _tweenTime : 0);
        _delayTime.Set(isReplaced ? _collapseDelay : 0);
        _expandState.Set(isOwn ? ExpandStates::EXPAND : ExpandStates::COLLPASE);
    }
    void OnExpandAction() {
        if (!_enableExpanding.GetValueOr(true)) {
            Log::Info("AccordianBinder : CanNotExpand");
        } else if (_expandState == ExpandStates::COLLPASE) {
            _manager->Open(InstanceId());
        } else if (_enableCollapse) {
            _manager->Close();
        }
    }

    ObserverOf<bool> _enableExpanding;  // if not set, the section can always be opened
    ObserverOf<bool> _expandSource;     // opens and closes the section, and receives its state
    Observable<Action<>> _expandAction{{this, &AccordionBinder::OnExpandAction}};  // for taps on the header
    Observable<ExpandStates> _expandState;
    Observable<float> _expandTime, _delayTime;
    float _tweenTime = 0.2f, _collapseDelay = 0.15f;  // seconds
    bool _enableCollapse = false;  // whether _expandAction also closes an open section
    bool _enableAutoOpen = true;  // whether the section starts open if it is the first of its manager
    Weak<AccordionManager> _manager;
    Connection _stateConnection, _managerConnection;
};

}

void RegisterAccordions() {
    REGISTER_PARTS(AccordionManager, AccordionBinder);
}

}

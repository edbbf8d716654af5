// Popups that the server's rules can open. When such a popup has gone, it raises a DynamicCloseEvent.
#pragma once
#include "framework/shell/api/popup_content.h"
#include "metagame/api/records/dynamic_content.h"

namespace Harbix {

class DynamicGamePopupConfig : public PopupConfig {
public:
    using PopupConfig::PopupConfig;

    Ref<ModelBase> DynamicGamePopupModel;  // the feature's data for the popup's content

    void SetContentType(DynamicComponentType type) { _contentType = type; }
    void SetDynamicData(Text trigger, int featureId) {
        _trigger = std::move(trigger);
        _featureId = featureId;
    }

    template <std::derived_from<DynamicContentEvent> T>
    T GetDynamicEvent() const {
        T event;
        FillDynamicEvent(event);
        return event;
    }

protected:
    virtual void FillDynamicEvent(DynamicContentEvent& event) const;

private:
    Text _trigger;
    int _featureId = 0;
    DynamicComponentType _contentType{};
};

class DynamicGamePopupContent : public PopupContent {
public:
    void OnDestroyed() override;  // raises DynamicCloseEvent
};

}

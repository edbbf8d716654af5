// Popups that explain something, slide by slide, or that show a card of a list at full size.
//
// A slide show needs a file alone: popups/infohowtoplaylexaro/prefabs/Slides.json is its frame.
#pragma once
#include "framework/shell/api/dynamic_game_popup.h"
#include "framework/shell/expando.h"

namespace Lexaro {

class InfoPopupContent : public DynamicGamePopupContent {
public:
    struct Config : DynamicGamePopupConfig {
        using DynamicGamePopupConfig::DynamicGamePopupConfig;
        Action<> Callback;  // when it closes
    };
    static void Describe(PartFields& f);

    void ProcessConfig() override;
    void OnClose() override;
    void Settle() override;

private:
    void Fields(ObservableBinder& binder) override;
    void Turn(int by);

    int _slideCount = 1;
    bool _hidesCurrencyHeader = false;  // as those of minigames do
    bool _hasHiddenHeader = false;
    Observable<int> SlideIndex;
    Observable<bool> _isLastSlide;
    Observable<Action<>> _next{[this] { Turn(1); }}, _back{[this] { Turn(-1); }};  // beyond the last one, it closes
};

// Shows one model through the views that a list's card has for it, expanded and collapsed. Either may be missing.
template <class M>
class BaseExpandoPopupContent : public PopupContent {
public:
    struct ExpandoPopupConfig : PopupConfig {
        ExpandoPopupConfig(Ref<M> model, Text assetName, Text assetBundleName)
            : PopupConfig(std::move(assetName), std::move(assetBundleName)), Model(std::move(model)) {}

        Ref<M> Model;
    };
    static void Describe(PartFields& f) {
        PopupContent::Describe(f);
        PART_FIELDS(f, BaseExpandoPopupContent, _expandedContent, _collapsedContent);
    }

    void ProcessConfig() override {
        PopupContent::ProcessConfig();
        if (_views.empty()) {
            for (auto& content : {_collapsedContent, _expandedContent}) {
                if (content) _views.push_back(content->Instantiate(node).template Get<ExpandoContent<M>>());
            }
        }
        for (auto& view : _views) view->InitializeStandalone(ConfigAs<ExpandoPopupConfig>().Model);
    }
    void Cancel() override {
        for (auto& view : _views) view->CollapsingStandalone();
        PopupContent::Cancel();
    }

private:
    Ref<Template> _expandedContent, _collapsedContent;
    std::vector<Weak<ExpandoContent<M>>> _views;
};

}

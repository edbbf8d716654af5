// The base of popups that show the model of an Expando, a card in a list (expando.h), at full size.
#pragma once
#include "framework/shell/api/popup_content.h"
#include "framework/shell/expando.h"

namespace Lexaro {

// Shows the model with both contents of the card, the expanded and the collapsed one. Either of them may be
// missing in the screen file.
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

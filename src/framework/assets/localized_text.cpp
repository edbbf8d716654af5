/*
 * Shows a localized text in the Label on the same node. The label is filled at the start and again
 * after each LocalizationsUpdatedEvent, so a change of language shows at once.
 */
#include "framework/assets/localized_text.h"

#include "engine/parts.h"
#include "framework/assets/api/tokenization_service.h"
#include "platform/foundation/common_service_factory.h"

namespace Harbix {

void LocalizedText::Describe(PartFields& f) {
    PART_FIELDS(f, LocalizedText, _content, _tokenized);
    f.Check(&LocalizedText::CheckLabel);
}

void LocalizedText::CheckLabel() const {
    if (!node->Get<Label>()) throw FormatError("it needs a Label on its node");
}

void LocalizedText::OnStarted() {
    UpdateLabel();
    _updated =
        DomainEvents::RegisterDomainEventHandler<LocalizationsUpdatedEvent>([this](auto&) { UpdateLabel(); });
}

void LocalizedText::UpdateLabel() {
    // Without a key there is nothing to translate, and the default value is used as it is.
    Text text = _content.Key.Empty() ? _content.DefaultValue : _content.Localize();
    if (_tokenized && CommonServiceFactory::ServiceRegistered<ITokenizationService>()) {
        text = Service<ITokenizationService>()->Tokenize(text);
    }
    if (auto* label = node->Get<Label>()) label->text = text;
}

}

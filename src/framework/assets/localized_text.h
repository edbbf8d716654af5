// Gives a label a text in the player's language. It is for texts that no view model provides.
#pragma once
#include "engine/label.h"
#include "framework/assets/api/localizable_string.h"

namespace Harbix {

class LocalizedText final : public Component {
public:
    static void Describe(PartFields& f);

private:
    void OnStarted() override;
    void UpdateLabel();
    void CheckLabel() const;

    LocalizableString _content;
    bool _tokenized = false;  // whether tokens such as "[USER_NAME]" are replaced
    Connection _updated;
};

}

// A label's text in the player's language, for screens without a view model.
#pragma once
#include "engine/label.h"
#include "framework/assets/api/localizable_string.h"

namespace Harbix {

class LocalizedText final : public Component {
public:
    static void Describe(PartFields& f);

private:
    void OnStarted() override;
    void Update();
    void CheckLabel() const;

    LocalizableString _content;
    bool _tokenized = false;  // "[USER_NAME]" and the like are filled in
    Connection _updated;
};

}

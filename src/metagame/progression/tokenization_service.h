// Replaces tokens in texts, such as "[USER_NAME]".
#pragma once
#include "framework/assets/api/tokenization_service.h"

namespace Harbix {

// The text that replaces a token isn't searched for further tokens. Unknown tokens stay as they are.
class TokenizationService : public BaseService, public ITokenizationService {
public:
    Text Tokenize(const Text& text) override { return TokenizeAbout(text, {}); }
    Text TokenizeAbout(const Text& text, const TextSubjects& subjects) override;
};

}

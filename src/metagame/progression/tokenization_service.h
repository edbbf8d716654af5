#pragma once
#include "framework/assets/api/tokenization_service.h"

namespace Harbix {

// Each token is replaced once: what it stands for is not looked through again. Unknown ones stay.
class TokenizationService : public BaseService, public ITokenizationService {
public:
    Text Tokenize(const Text& text) override { return TokenizeAbout(text, {}); }
    Text TokenizeAbout(const Text& text, const TextSubjects& subjects) override;
};

}

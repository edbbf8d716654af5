// What words mean. The server is asked only for those that it has not explained yet.
#pragma once
#include "base/answer.h"
#include "base/object.h"
#include "platform/foundation/api/layers.h"
#include "rules/board/api/enums/game_locale.h"

namespace Lexaro {

struct WordDefinition;
struct WordDefinitionResponse;

class WordDefinitionModule : public Tracked {
public:
    void DefineWords(
        GameLocale locale, const std::vector<Text>& words, Answer<Ref<WordDefinitionResponse>> callback);

private:
    Ref<WordDefinitionResponse> Known(GameLocale locale, const std::vector<Text>& words) const;

    std::map<std::pair<GameLocale, Text>, Ref<WordDefinition>> _cache;
};

}

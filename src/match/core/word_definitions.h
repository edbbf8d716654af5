// Looks up what words mean. Definitions are cached, so the server is asked only for words that have none yet.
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
    // One definition for each word, in the same order. It is empty if the cache has none.
    Ref<WordDefinitionResponse> CachedDefinitions(GameLocale locale, const std::vector<Text>& words) const;

    std::map<std::pair<GameLocale, Text>, Ref<WordDefinition>> _cache;
};

}

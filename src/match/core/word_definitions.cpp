/*
 * Lists the dictionary sources of each locale, and answers requests for definitions from a cache
 * that the server fills. DefineWords calls back before it returns if the cache has everything or
 * the network is down. Otherwise it calls back when the server has answered, with a response built
 * anew from the cache.
 */
#include "match/core/word_definitions.h"

#include "base/strings.h"
#include "match/core/api/dictionary_sources.h"
#include "platform/games/api/records/game_routes.h"
#include "platform/network/api/network_health_service.h"
#include "platform/network/harbix_network_request_factory.h"
#include "platform/network/network_service.h"
#include "rules/board/character_mappings.h"
#include "rules/play/api/records/game_requests.h"

namespace Lexaro {

std::vector<Ref<DictionaryInfoModel>> GetDictionarySources() {
    using enum DictionarySource;
    // A locale may have several rows: German yields two sources, in this order. One without a row
    // yields an empty list.
    static constexpr std::pair<GameLocale, DictionarySource> table[] = {
        {GameLocale::English_US, English_US},
        {GameLocale::English_NORVEX, English_Norvex},
        {GameLocale::English_GB, English_GB},
        {GameLocale::Portuguese, Portuguese},
        {GameLocale::French, French},
        {GameLocale::German, German},
        {GameLocale::German, GermanWordList},
        {GameLocale::Spanish, Spanish},
        {GameLocale::Spanish, SpanishWordList},
        {GameLocale::Italian, Italian},
        {GameLocale::Turkish, Turkish},
    };
    std::vector<Ref<DictionaryInfoModel>> sources;
    for (auto [locale, source] : table) sources.push_back(Make<DictionaryInfoModel>(locale, source));
    return sources;
}

std::vector<Ref<DictionaryInfoModel>> GetDictionarySourcesByLocale(GameLocale locale) {
    auto sources = GetDictionarySources();
    std::erase_if(sources, [&](auto& source) { return source->GameLocale != locale; });
    return sources;
}

void WordDefinitionModule::DefineWords(
    GameLocale locale, const std::vector<Text>& words, Answer<Ref<WordDefinitionResponse>> callback) {
    auto definitions = CachedDefinitions(locale, words);
    std::vector<Text> missingWords;
    // A cached definition that is blank counts as missing too, so the server is asked for it
    // again.
    for (auto& word : definitions->Definitions) {
        if (Trim(word->Definition).empty()) missingWords.push_back(word->Word);
    }
    if (missingWords.empty() || !NetworkHealthHelper::IsInternetReachable()) return callback(definitions);

    // The answer may come after the caller's list is gone, so the words are copied. If the module
    // is gone by then, the callback is never called.
    auto storeAnswer = [self = Weak(this), locale, words, callback = std::move(callback)](
                           const auto& answer) mutable {
        if (!self) return;
        // An answer without data adds nothing, but the callback still gets what the cache has.
        for (auto& word : answer->Data ? answer->Data->Definitions : std::vector<Ref<WordDefinition>>()) {
            if (word) self->_cache[{locale, word->Word}] = word;
        }
        callback(self->CachedDefinitions(locale, words));
    };
    Service<INetworkRequestService>()->SendNetworkRequest(
        Api::DefineWords(ToIsoString(locale), Join(missingWords, ",")), std::move(storeAnswer));
}

Ref<WordDefinitionResponse> WordDefinitionModule::CachedDefinitions(
    GameLocale locale, const std::vector<Text>& words) const {
    auto response = Make<WordDefinitionResponse>();
    for (auto& word : words) {
        // The cache is searched by this spelling, and DefineWords sends the same one to the
        // server.
        Text spelled = CharacterMappings::ConvertAllToMultiCharacters(locale, word);
        auto found = _cache.find({locale, spelled});
        if (found != _cache.end()) {
            response->Definitions.push_back(found->second);
        } else {
            // This empty entry keeps the response in step with the words. It isn't cached, so the
            // word stays missing.
            response->Definitions.emplace_back(Make<WordDefinition>())->Word = spelled;
        }
    }
    return response;
}

}

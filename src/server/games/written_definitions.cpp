/*
 * Finds the explanation of a word by game locale and tile spelling. FindWrittenDefinition picks
 * the locale's entry from a fixed table, and that entry searches the map it gets from Read().
 * ReadTree builds the map from JSON, and refuses a file in which two words share their tiles. A
 * locale without a file and a word without an entry both give null.
 */
#include "server/games/written_definitions.h"

#include "rules/board/spelling.h"
#include "server/core/content.h"

namespace Lexaro::Server {

namespace {

class DefinitionFile final : public ContentFile {
public:
    DefinitionFile(GameLocale locale, std::string_view name) : ContentFile(name), Locale(locale) {}

    const GameLocale Locale;

    const Explanation* Find(const std::string& spelled) const {
        // This cast is right only while ReadTree stores exactly a Definitions, so change both
        // together.
        const auto& definitions = *static_cast<const Definitions*>(Read());
        const auto found = definitions.find(spelled);
        return found == definitions.end() ? nullptr : &found->second;
    }

private:
    using Definitions = std::unordered_map<std::string, Explanation>;  // by the word as tiles spell it

    Holder ReadTree(const Value& tree) const override {
        auto definitions = Make<Definitions>();
        for (auto& [word, meaning] : FromJson<OrderedMap<Text, Text>>(tree, true)) {
            // try_emplace leaves an existing entry alone, so `known` is the earlier word and the
            // error can name both. "sartén" and "sarten" would collide if both become SARTEN.
            const auto [known, isNew] =
                definitions->try_emplace(SpellWithTiles(Locale, word), Explanation{word, meaning});
            if (!isNew) {
                throw FormatError(Concat('"', known->second.word, "\" and \"", word,
                    "\" have the same tiles, so one definition must explain both"));
            }
        }
        return std::move(definitions).Held();
    }
};

const DefinitionFile definitionFiles[] = {
    {GameLocale::English_US, "definitions/english.json"},
    {GameLocale::French, "definitions/french.json"},
    {GameLocale::German, "definitions/german.json"},
    {GameLocale::Italian, "definitions/italian.json"},
    {GameLocale::Portuguese, "definitions/portuguese.json"},
    {GameLocale::Spanish, "definitions/spanish.json"},
    {GameLocale::Turkish, "definitions/turkish.json"},
};

}

const Explanation* FindWrittenDefinition(GameLocale locale, const std::string& spelled) {
    const auto file = std::ranges::find(definitionFiles, locale, &DefinitionFile::Locale);
    return file == std::end(definitionFiles) ? nullptr : file->Find(spelled);
}

}

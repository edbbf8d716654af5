// The dictionaries behind the words of each language, as the game names them to the player.
#pragma once
#include "framework/mvvm/model_base.h"
#include "rules/board/api/enums/game_locale.h"

namespace Lexaro {

// Names the dictionaries and pairs each with a locale in small models that can't change once they
// are built. Both lookups return lists, so one locale can have several sources.
enum class DictionarySource : int32_t {
    English_US = 0,
    English_GB = 1,
    English_Norvex = 2,
    Spanish = 3,
    SpanishWordList = 4,
    Portuguese = 5,
    Italian = 6,
    German = 7,
    GermanWordList = 8,
    French = 9,
    Turkish = 10,
};
ENUM_NAMES(DictionarySource, English_US, English_GB, English_Norvex, Spanish, SpanishWordList, Portuguese,
    Italian, German, GermanWordList, French, Turkish)

struct DictionaryInfoModel : ModelBase {
    // The type needs its full name, because the field GameLocale hides it inside this struct.
    DictionaryInfoModel(::Lexaro::GameLocale locale, DictionarySource source)
        : GameLocale(locale), Source(source) {}

    const ::Lexaro::GameLocale GameLocale;
    const DictionarySource Source;
};

std::vector<Ref<DictionaryInfoModel>> GetDictionarySources();
std::vector<Ref<DictionaryInfoModel>> GetDictionarySourcesByLocale(GameLocale locale);

}

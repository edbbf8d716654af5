// The service from which the rules get word lists.
#pragma once
#include "rules/words/dawg.h"

namespace Lexaro {

class IWordDictionaryFactory {
public:
    virtual ~IWordDictionaryFactory() = default;
    virtual Ref<Dawg> GetDictionaryForLocale(const DawgFile& file) = 0;
    virtual Bytes GenerateRawDictionary(const DawgFile& file) = 0;
};

// Reads the files that the build has made.
class WordDictionaryFactory : public IWordDictionaryFactory {
public:
    Ref<Dawg> GetDictionaryForLocale(const DawgFile& file) override {
        return Dawg::GetOrCreateCache(file, [this](auto& missing) { return GenerateRawDictionary(missing); });
    }
    Bytes GenerateRawDictionary(const DawgFile& file) override { return ReadDawgFile(file); }
};

}

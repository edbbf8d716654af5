// What a word means, from a source of one's own: a list on the device, or a dictionary in the web. This game asks its server.
#pragma once
#include "base/function.h"
#include "base/object.h"
#include "base/text.h"
#include "platform/foundation/api/layers.h"

namespace Lexaro {

struct Definition {
    Text word;
    std::vector<Text> definitions;
    Text classification, phonetic;
    Text soundUri;  // how it is spoken
};

class IDefinitionService : public Object {
public:
    virtual Definition GetDefinition(const Text& word) = 0;  // waits for it
    // On a thread of the pool, which also calls back. A failure is logged and brings an empty definition.
    virtual void GetDefinitionAsync(const Text& word, Function<void(Definition)> callback) = 0;
};

class BaseDefinitionService : public IDefinitionService, public Referable {
public:
    void GetDefinitionAsync(const Text& word, Function<void(Definition)> callback) override;
};

class NetworkDefinition : public BaseDefinitionService {
public:
    Definition GetDefinition(const Text& word) override;

protected:
    virtual Text GetApiUrl(const Text& word) const = 0;
    virtual Definition ParseResponse(const Text& raw) const = 0;  // each line after a line break
};

}

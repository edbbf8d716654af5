// Services that find definitions of words, in a list on this device or in a dictionary on the web. This game
// asks its server instead.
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
    Text soundUri;  // the pronunciation
};

class IDefinitionService : public Object {
public:
    virtual Definition GetDefinition(const Text& word) = 0;  // blocks until the definition is there
    // Gets the definition on a thread of the pool and calls `callback` there. If this fails, the error is
    // logged and the definition is empty.
    virtual void GetDefinitionAsync(const Text& word, Function<void(Definition)> callback) = 0;
};

class BaseDefinitionService : public IDefinitionService, public Referable {
public:
    void GetDefinitionAsync(const Text& word, Function<void(Definition)> callback) override;
};

// Gets definitions from a web server.
class NetworkDefinition : public BaseDefinitionService {
public:
    Definition GetDefinition(const Text& word) override;

protected:
    virtual Text GetApiUrl(const Text& word) const = 0;
    virtual Definition ParseResponse(const Text& raw) const = 0;  // each line of `raw` begins with "\n"
};

}

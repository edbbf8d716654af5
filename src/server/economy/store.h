// What is for sale: content/server/store.json.
#pragma once
#include "rules/play/storefronts.h"

namespace Lexaro::Server {

class Listings : public Storefronts {
public:
    Ref<StoreDto> Store() override;
};

}

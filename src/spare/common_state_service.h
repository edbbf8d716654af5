// Returns parts of the player's state, for rules that client and server share. Each part needs a registered
// provider.
//
//   auto owned = Service<CommonStateService>()->GetCommonState(BasicInventory);
#pragma once
#include "platform/services/inventory_service.h"
#include "spare/common_state.h"

namespace Kindrel {

class CommonStateService {
public:
    CommonStateService() {
        RegisterProvider(BasicInventory, [] { return Service<InventoryService>()->GetOwnedCommodities(); });
    }

    // T is deduced from the key alone, since type_identity_t keeps load out of it. That lets
    // callers pass a plain lambda. Registering an identifier again replaces its provider.
    template <class T>
    void RegisterProvider(const CommonState<T>& state, std::type_identity_t<std::function<T()>> load) {
        auto provide = [state, load = std::move(load)](Value::Map& all) { state.WriteTo(all, load()); };
        _providers[state.Identifier] = std::move(provide);
    }
    template <class T>
    T GetCommonState(const CommonState<T>& state) const {
        auto provider = _providers.find(std::string_view(state.Identifier));
        if (provider == _providers.end()) {
            throw InvalidOperation(Concat("No common state provider is registered for ", state.Identifier));
        }
        // The value travels through a map because that gives providers of different types one
        // signature. The provider runs anew on each call, so nothing is cached here.
        Value::Map all;
        provider->second(all);
        return state.ReadFrom(all);
    }

private:
    // The transparent std::less<> allows the look-up by string_view without building a string.
    std::map<std::string, std::function<void(Value::Map&)>, std::less<>> _providers;
};

}

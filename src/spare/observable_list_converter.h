// Keeps a list in step with another one, `source`: it contains the converted elements of `source`, or only
// those that pass a filter. Converting an element twice must give equal results (see sameness.h).
#pragma once
#include "framework/mvvm/observable_list.h"

namespace Harbix::ObservableListConverter {

// With `autoAdd`, `listener` also gets the elements that `source` already has.
template <class Target, class Source>
void Bind(ObservableList<Target>& listener, ObservableList<Source>& source,
    std::type_identity_t<Function<Target(const Source&)>> converter,
    std::type_identity_t<Function<bool(const Source&)>> filter = nullptr, bool autoAdd = true) {
    listener.UnBindAdapter();
    auto follow = [&listener, converter = std::move(converter), filter = std::move(filter)](
                      const ObservableListArgs<Source>& change) {
        using enum ObservableActionType;
        switch (change.action) {
            case INSERT:
            case UPDATE:
            case MOVE:
                if (!filter || filter(change.item)) return listener.Add(converter(change.item));
                // The element may have passed the filter before.
                [[fallthrough]];
            case REMOVE: listener.Remove(converter(change.item), false); return;
            case CLEAR: return listener.Clear(false);
            default: return;
        }
    };
    listener.BindAdapter(source.AddListener(std::move(follow), autoAdd));
}

}

// A list that follows another one and holds each of its elements in a form of its own, or only those that a filter lets
// through. Two conversions of one element must be equal (sameness.h).
#pragma once
#include "framework/mvvm/observable_list.h"

namespace Harbix::ObservableListConverter {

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
                [[fallthrough]];
            case REMOVE: listener.Remove(converter(change.item), false); return;
            case CLEAR: return listener.Clear(false);
            default: return;
        }
    };
    listener.BindAdapter(source.AddListener(std::move(follow), autoAdd));
}

}

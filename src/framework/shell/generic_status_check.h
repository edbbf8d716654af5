// Collects a status from several checks. Some checks run when the results are read. The others run whenever
// an event of their type is raised, and keep their result until the next one.
//
//   GenericStatusCheck<PlayerStatus> _status;
//   _status.AddCheck([this] { return _games->IsPlaying() ? PlayerStatus::PLAYING : PlayerStatus::FREE; });
//   _status.AddCheck<ApplicationPauseEvent>([](const ApplicationPauseEvent& e) {
//       return e.IsPaused ? PlayerStatus::AWAY : PlayerStatus::FREE;
//   });
//   auto status = std::ranges::max(_status.GetResults());
#pragma once
#include "base/function.h"
#include "platform/foundation/api/layers.h"
#include "platform/foundation/domain_events.h"

namespace Harbix {

template <class T>
class GenericStatusCheck {
public:
    GenericStatusCheck() = default;
    GenericStatusCheck(const GenericStatusCheck&) = delete;

    void AddCheck(Function<T()> check) { _regularChecks.push_back(std::move(check)); }

    // After each event, all checks of its type run first. Then
    // `onResultUpdated` is called with this check's result.
    template <class M>
    void AddCheck(
        std::type_identity_t<Function<T(const M&)>> check, Function<void(T)> onResultUpdated = nullptr) {
        GetOrAddChecks<M>().push_back(
            {[check = std::move(check)](const void* event) { return check(*static_cast<const M*>(event)); },
                std::move(onResultUpdated), {}});
    }

    // The results of event checks come first. An event check has no result before its first event.
    std::vector<T> GetResults() const {
        std::vector<T> results;
        for (auto& event : _events) {
            for (auto& check : event->checks) {
                if (check.status) results.push_back(*check.status);
            }
        }
        for (auto& check : _regularChecks) results.push_back(check());
        return results;
    }

private:
    struct EventCheck {
        Function<T(const void*)> check;
        Function<void(T)> onResultUpdated;
        std::optional<T> status;
    };
    struct EventChecks {
        std::type_index event;
        std::vector<EventCheck> checks{};
        Connection connection{};

        void Run(const void* event) {
            for (auto& check : checks) check.status = check.check(event);
            for (auto& check : checks) {
                if (check.onResultUpdated) check.onResultUpdated(*check.status);
            }
        }
    };

    template <class M>
    std::vector<EventCheck>& GetOrAddChecks() {
        auto found = std::ranges::find(
            _events, std::type_index(typeid(M)), [](auto& checks) { return checks->event; });
        if (found != _events.end()) return (*found)->checks;
        auto& added = *_events.emplace_back(new EventChecks{typeid(M)});
        added.connection =
            DomainEvents::RegisterDomainEventHandler<M>([&added](const M& event) { added.Run(&event); });
        return added.checks;
    }

    std::vector<Function<T()>> _regularChecks;
    std::vector<std::unique_ptr<EventChecks>> _events;
};

}

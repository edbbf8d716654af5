/*
 * Loads each word list once in the background and hands it to those who ask. UseManager() answers
 * at once if the list is there, and otherwise queues the callback and starts Load() unless that is
 * already running. Load() then answers the whole queue. GetManager() is for callers that can't
 * wait.
 */
#include "match/core/dictionary_service.h"

#include "framework/mvvm/measured_step.h"
#include "rules/play/dictionary_manager.h"

namespace Lexaro {

// The first request for a file adds an entry without a manager, which later requests share.
Ref<DictionaryService::Dictionary> DictionaryService::FindOrAdd(GameLocale locale, bool useCommon) {
    DawgFile file{locale, useCommon ? DawgType::Common : DawgType::Full};
    for (auto& dictionary : _dictionaries) {
        if (dictionary->file == file) return dictionary;
    }
    auto dictionary = _dictionaries.emplace_back(Make<Dictionary>());
    dictionary->file = file;
    return dictionary;
}

void DictionaryService::UseManager(
    GameLocale locale, bool useCommon, Answer<Ref<DictionaryManager>> callback) {
    if (locale == GameLocale::Unknown) {
        Log().Warn("Attempted to preload unknown locale dictionary");
        callback(nullptr);
        return;
    }
    auto dictionary = FindOrAdd(locale, useCommon);
    if (dictionary->manager) {
        callback(dictionary->manager);
        return;
    }
    // Queued before the load starts, so that Load() is sure to find it.
    dictionary->callbacks.push_back(std::move(callback));
    if (!dictionary->isLoading) _routines.Start(Load(dictionary));
}

// If loading fails, the next call of UseManager tries again.
Routine DictionaryService::Load(Ref<Dictionary> dictionary) {
    dictionary->isLoading = true;
    try {
        const MeasuredStep step("DictionaryService.CreateDictionary");
        // The file is copied into the worker's function, which therefore doesn't touch the shared
        // entry.
        dictionary->manager = co_await Worker(
            [file = dictionary->file] { return DictionaryManager::ForLocale(file.Locale, file.DawgType); });
    } catch (const std::exception& failure) {
        Log().WithDimension("locale", dictionary->file.Locale).Error(failure);
    }
    // Reset before the callbacks run, so that one of them can start another load after a failure.
    dictionary->isLoading = false;
    // The queue is emptied first, because a callback may call UseManager() and add to it during
    // the loop. After a failure they get null.
    for (auto& callback : std::exchange(dictionary->callbacks, {})) callback(dictionary->manager);
}

Ref<DictionaryManager> DictionaryService::GetManager(GameLocale locale, bool useCommon) {
    if (locale == GameLocale::Unknown) return nullptr;
    auto dictionary = FindOrAdd(locale, useCommon);
    if (!dictionary->manager) {
        Log().Warn("Attempted to access dictionary manager before it has been created");
        // Starts the load for later calls. This one still returns null unless the manager is there
        // by the next line.
        UseManager(locale, useCommon, nullptr);
    }
    return dictionary->manager;
}

}

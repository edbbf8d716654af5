// Small values that are kept between runs of the program, each under a key, in one JSON file. If a value has
// another type than the one asked for, it counts as missing.
#pragma once
#include "base/text.h"

namespace Engine {
using namespace Base;

class Preferences {
public:
    explicit Preferences(std::filesystem::path file);
    static Preferences& Shared();  // the player's preferences, from the data folder of the profile

    int GetInt(std::string_view key, int otherwise = 0) const;
    float GetFloat(std::string_view key, float otherwise = 0) const;
    Text GetText(std::string_view key, Text otherwise = "") const;
    void Set(std::string_view key, int value) { SetValue(key, value); }
    void Set(std::string_view key, float value) { SetValue(key, value); }
    void Set(std::string_view key, std::string_view value) { SetValue(key, std::string(value)); }
    bool Has(std::string_view key) const { return _values.contains(key); }
    // If there is a value of the new name already, that one stays.
    void Rename(std::string_view key, std::string name);
    void Delete(std::string_view key);
    void DeleteAll();

    // Replaces the file as a whole, so it can't be left half written. Returns false if the disk refuses.
    // The values then wait for the next call.
    bool Save();
    bool HasUnsavedChanges() const { return _hasUnsavedChanges; }

    // Saves the values of Shared(), if it has been used. Another thread writes the file, because a disk
    // can be slow. With `waits`, which is for the end of the program, this thread writes it before the
    // call returns. A failure is reported.
    static void SaveShared(bool waits = false);

private:
    struct Writer;
    using Value = std::variant<int, float, std::string>;
    void SetValue(std::string_view key, Value value);
    template <class T>
    const T* Find(std::string_view key) const;
    void Load();
    void PassToWriter();  // gives the values to _writer

    std::filesystem::path _file;
    std::shared_ptr<Writer> _writer;  // shared with the thread that writes
    std::map<std::string, Value, std::less<>> _values;
    bool _hasUnsavedChanges = false;
};

}

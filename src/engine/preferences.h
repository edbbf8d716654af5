// Small values kept between runs, by key. One file; a value of another type than asked reads as missing.
#pragma once
#include "base/text.h"

namespace Engine {
using namespace Base;

class Preferences {
public:
    explicit Preferences(std::filesystem::path file);
    static Preferences& Shared();  // the player's, in the data folder of the profile

    int GetInt(std::string_view key, int otherwise = 0) const;
    float GetFloat(std::string_view key, float otherwise = 0) const;
    Text GetText(std::string_view key, Text otherwise = "") const;
    void Set(std::string_view key, int value) { Put(key, value); }
    void Set(std::string_view key, float value) { Put(key, value); }
    void Set(std::string_view key, std::string_view value) { Put(key, std::string(value)); }
    bool Has(std::string_view key) const { return _values.contains(key); }
    void Rename(std::string_view key, std::string name);
    void Delete(std::string_view key);
    void DeleteAll();

    // Written aside, then put in the old file's place. False when the disk refuses: the values stay, to be saved later.
    bool Save();
    bool Unsaved() const { return _changed; }

    // The player's. Another thread writes them, for a disk may take its time; `waits`, when the program ends, until that is done.
    // A failure is reported.
    static void SaveShared(bool waits = false);

private:
    struct Writer;
    using Value = std::variant<int, float, std::string>;
    void Put(std::string_view key, Value value);
    template <class T>
    const T* Find(std::string_view key) const;
    void Load();
    void HandOver();

    std::filesystem::path _file;
    std::shared_ptr<Writer> _writer;  // shared with the thread that writes
    std::map<std::string, Value, std::less<>> _values;
    bool _changed = false;
};

}

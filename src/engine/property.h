// A value that tells its owner when it changes. It is read and set like the value itself:
//   group->alpha = 0.5f;   if (rect->pivot->x > 0) …
#pragma once

namespace Engine {

class PropertyOwner {
public:
    // `property` is the address of the Property that changed.
    virtual void OnPropertyChanged(const void* property) = 0;

protected:
    ~PropertyOwner() = default;
};

template <class T>
class Property {
public:
    using Value = T;

    explicit Property(PropertyOwner* owner, T value = {}) : _owner(owner), _value(std::move(value)) {}
    Property(const Property&) = delete;

    Property& operator=(T value) {
        if constexpr (std::equality_comparable<T>) {
            if (_value == value) return *this;
        }
        _value = std::move(value);
        _owner->OnPropertyChanged(this);
        return *this;
    }
    Property& operator=(const Property& other) { return *this = other._value; }
    Property& operator+=(const T& more) { return *this = _value + more; }
    Property& operator-=(const T& less) { return *this = _value - less; }

    operator const T&() const { return _value; }
    const T& operator*() const { return _value; }
    const T* operator->() const { return &_value; }

    void SetSilently(T value) { _value = std::move(value); }  // doesn't tell the owner

private:
    PropertyOwner* _owner;
    T _value;
};

}

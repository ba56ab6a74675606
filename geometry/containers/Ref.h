#pragma once

#include <cstddef>
#include <utility>

/// One reference to a RefCounter object, given back when the holder goes.
///
/// Throughout the library a Ref as result is a new object for the caller, a Ref as argument hands
/// the caller's reference over, and an operation that keeps a plain pointer to a counted object
/// adds a reference of its own. An object on the stack can be shared too: its maker never lets go.
template <class T>
class Ref
{
public:
    Ref() = default;
    Ref(std::nullptr_t) {}
    Ref(const Ref &other) : Ref(share(other.get())) {}
    Ref(Ref &&other) noexcept : m_object(other.release()) {}
    template <class Derived>
    Ref(Ref<Derived> other) : m_object(other.release())
    {
    }
    Ref &operator=(Ref other)
    {
        std::swap(m_object, other.m_object);
        return *this;
    }
    ~Ref()
    {
        if (m_object)
            m_object->unref();
    }

    static Ref adopt(T *object) ///< takes over a reference that the caller holds
    {
        Ref ref;
        ref.m_object = object;
        return ref;
    }
    static Ref share(T *object) ///< adds a reference
    {
        if (object)
            object->ref();
        return adopt(object);
    }

    T *get() const { return m_object; }
    T *operator->() const { return m_object; }
    T &operator*() const { return *m_object; }
    explicit operator bool() const { return m_object != nullptr; }

    /// The reference is the caller's from now on.
    [[nodiscard]] T *release() { return std::exchange(m_object, nullptr); }

private:
    T *m_object = nullptr;
};

template <class T, class... Arguments>
Ref<T> makeRef(Arguments &&...arguments)
{
    return Ref<T>::adopt(new T(std::forward<Arguments>(arguments)...));
}

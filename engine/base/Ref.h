#pragma once

#include <cstddef>
#include <new>
#include <type_traits>
#include <utility>

namespace engine {

/// A counted object. It starts with one reference and is deleted with its last; it belongs to one thread at a time.
class Ref {
public:
    Ref() = default;
    /// A copy is a new object with a count of its own.
    Ref(const Ref&) {}
    Ref& operator=(const Ref&) { return *this; }
    virtual ~Ref();

    void retain() { ++_count; }
    void release() {
        if (--_count == 0)
            destroy();
    }
    /// Gives one reference up at the end of the current frame. Main thread only.
    void autorelease();
    unsigned getReferenceCount() const { return _count; }

private:
    template <class T>
    friend class WeakPtr;

    /// Outlives the object for as long as weak pointers look at it.
    struct Witness {
        unsigned holders = 1;
        bool alive = true;

        void letGo();
    };

    void destroy();
    Witness* holdWitness() const;

    unsigned _count = 1;
    mutable Witness* _witness = nullptr;
};

/// Releases what was autoreleased. The director does so at the end of every frame.
void drainAutoreleasePool();

/// Constructs an autoreleased object.
template <class T, class... Args>
T* autoreleased(Args&&... args) {
    T* object = new T(std::forward<Args>(args)...);
    object->autorelease();
    return object;
}

/// Constructs an object, calls its `init(args...)` and autoreleases it. Null when memory is short or `init` fails.
template <class T, class... Args>
T* create(Args&&... args) {
    T* object = new (std::nothrow) T();
    if (!object)
        return nullptr;
    if (!object->init(std::forward<Args>(args)...)) {
        object->release();
        return nullptr;
    }
    object->autorelease();
    return object;
}

template <class T>
class WeakPtr;

/// Holds a counted object. Converts to and from `T*`; a member needs only a forward declaration of `T`.
template <class T>
class RefPtr {
public:
    RefPtr() = default;
    RefPtr(std::nullptr_t) {}
    RefPtr(T* object) : _object(object), _counted(const_cast<std::remove_const_t<T>*>(object)) { hold(); }
    RefPtr(const RefPtr& other) : _object(other._object), _counted(other._counted) { hold(); }
    RefPtr(RefPtr&& other) noexcept { swap(other); }
    template <class U>
    requires std::is_convertible_v<U*, T*> RefPtr(const RefPtr<U>& other) : RefPtr(other.get()) {}
    template <class U>
    requires std::is_convertible_v<U*, T*> RefPtr(const WeakPtr<U>& other) : RefPtr(other.get()) {}
    ~RefPtr() {
        if (_counted)
            _counted->release();
    }

    RefPtr& operator=(RefPtr other) noexcept {
        swap(other);
        return *this;
    }

    T* get() const { return _object; }
    T* operator->() const { return _object; }
    T& operator*() const { return *_object; }
    operator T*() const { return _object; }
    void reset() { *this = nullptr; }

private:
    void hold() {
        if (_counted)
            _counted->retain();
    }
    void swap(RefPtr& other) noexcept {
        std::swap(_object, other._object);
        std::swap(_counted, other._counted);
    }

    T* _object = nullptr;
    Ref* _counted = nullptr;
};

/// Constructs an object that only the returned pointer holds. Needs no pool, so it serves on any thread.
template <class T, class... Args>
RefPtr<T> makeRef(Args&&... args) {
    RefPtr<T> object = new T(std::forward<Args>(args)...);
    object->release();
    return object;
}

/// Points to an object without holding it and reads null from the moment the object begins to die.
/// `T` may also be an interface (a delegate); behind one that is no counted object, this is a plain pointer.
template <class T>
class WeakPtr {
public:
    WeakPtr() = default;
    WeakPtr(std::nullptr_t) {}
    WeakPtr(T* object) : _object(object) {
        if (const Ref* counted = dynamic_cast<const Ref*>(object))
            _witness = counted->holdWitness();
    }
    WeakPtr(const WeakPtr& other) : _object(other._object), _witness(other._witness) {
        if (_witness)
            ++_witness->holders;
    }
    WeakPtr(WeakPtr&& other) noexcept { swap(other); }
    template <class U>
    requires std::is_convertible_v<U*, T*> WeakPtr(const RefPtr<U>& other) : WeakPtr(other.get()) {}
    template <class U>
    requires std::is_convertible_v<U*, T*> WeakPtr(const WeakPtr<U>& other) : WeakPtr(other.get()) {}
    ~WeakPtr() {
        if (_witness)
            _witness->letGo();
    }

    WeakPtr& operator=(WeakPtr other) noexcept {
        swap(other);
        return *this;
    }

    T* get() const { return !_witness || _witness->alive ? _object : nullptr; }
    T* operator->() const { return get(); }
    T& operator*() const { return *get(); }
    operator T*() const { return get(); }
    void reset() { *this = nullptr; }

private:
    void swap(WeakPtr& other) noexcept {
        std::swap(_object, other._object);
        std::swap(_witness, other._witness);
    }

    T* _object = nullptr;
    Ref::Witness* _witness = nullptr;
};

/// Wraps a callback that may outlive its owner: it runs with the owner held, or not at all once the owner is dead.
template <class Callback>
auto whileAlive(Ref* owner, Callback callback) {
    return [weak = WeakPtr<Ref>(owner), callback = std::move(callback)](auto&&... args) {
        if (const RefPtr<Ref> held = weak)
            callback(std::forward<decltype(args)>(args)...);
    };
}

} // namespace engine

/// Lets the range algorithms look for a plain pointer among held ones.
template <class T, class U>
struct std::common_type<engine::RefPtr<T>, U*> : std::common_type<T*, U*> {};
template <class T, class U>
struct std::common_type<U*, engine::RefPtr<T>> : std::common_type<T*, U*> {};

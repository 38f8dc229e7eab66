#pragma once

#include <atomic>
#include <utility>

namespace engine {

// Base of everything that is shared by counting its holders: nodes, actions, textures, managers.
// A new object has one reference, which belongs to whoever made it.
class Ref {
public:
    Ref(const Ref&) = delete;
    Ref& operator=(const Ref&) = delete;
    virtual ~Ref() = default;

    void retain() { m_refs.fetch_add(1, std::memory_order_relaxed); }
    void release() {
        if (m_refs.fetch_sub(1, std::memory_order_acq_rel) == 1) delete this;
    }
    int refCount() const { return m_refs.load(std::memory_order_relaxed); }

protected:
    Ref() = default;

private:
    std::atomic<int> m_refs{1};
};

// Owns one reference. Made from a bare pointer it adds a holder.
template <class T>
class Ptr {
public:
    Ptr() = default;
    Ptr(std::nullptr_t) {}
    Ptr(T* object)
        : m_object(object) {
        if (m_object) m_object->retain();
    }
    Ptr(const Ptr& other)
        : Ptr(other.m_object) {}
    Ptr(Ptr&& other) noexcept
        : m_object(std::exchange(other.m_object, nullptr)) {}
    template <class U>
    Ptr(const Ptr<U>& other)
        : Ptr(other.get()) {}
    ~Ptr() {
        if (m_object) m_object->release();
    }
    Ptr& operator=(Ptr other) noexcept {
        std::swap(m_object, other.m_object);
        return *this;
    }

    // Takes over the reference that the caller holds.
    static Ptr adopt(T* object) {
        Ptr held;
        held.m_object = object;
        return held;
    }

    T* get() const { return m_object; }
    T* operator->() const { return m_object; }
    T& operator*() const { return *m_object; }
    explicit operator bool() const { return m_object != nullptr; }
    friend bool operator==(const Ptr& a, const Ptr& b) { return a.m_object == b.m_object; }
    friend bool operator==(const Ptr& a, const T* b) { return a.m_object == b; }

private:
    T* m_object = nullptr;
};

// Gives the caller's reference to the pool, which lets go of it when the frame ends (see frame.h).
// Game thread only.
void releaseAtFrameEnd(Ref* object);

// A new T, set up by its init(args...); null when init refuses. It lives until the frame ends
// unless somebody holds it by then.
template <class T, class... Args>
T* make(Args&&... args) {
    T* object = new T();
    if (!object->init(std::forward<Args>(args)...)) {
        object->release();
        return nullptr;
    }
    releaseAtFrameEnd(object);
    return object;
}

} // namespace engine

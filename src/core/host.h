#pragma once

namespace client {

// What a layer asks of those above it, answered by the object that was made last. T's own answers are those
// of a client that has nobody to ask. Main thread only.
template <typename T>
class Host {
public:
    static T& Instance() {
        if (!s_Current)
            static T s_Silent;
        return static_cast<T&>(*s_Current);
    }
    Host(const Host&) = delete;
    Host& operator=(const Host&) = delete;

protected:
    Host() : m_Former(s_Current) { s_Current = this; }
    ~Host() { s_Current = m_Former; }

private:
    static inline Host* s_Current = nullptr;
    Host* m_Former;
};

} // namespace client

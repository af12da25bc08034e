#pragma once

#include "java/Call.h"

namespace gorvan {

/// The static methods of one Java class. A call's signature follows from its argument and result types.
class JavaClass {
public:
    constexpr explicit JavaClass(const char* name) : _name(name) {}

    const char* name() const { return _name; }

    /// Calls a void method; false when it is missing or throws.
    template <class... Args>
    bool run(const char* method, const Args&... args) const {
        return java::invoke(_name, method, signature<void, Args...>().c_str(), {java::JavaValue(args)...}).has_value();
    }

    /// The method's result; zero or empty when it is missing.
    template <class R, class... Args>
    R ask(const char* method, const Args&... args) const {
        return askOr(R{}, method, args...);
    }

    template <class R, class... Args>
    R askOr(R missing, const char* method, const Args&... args) const {
        return java::callStatic(_name, method, signature<R, Args...>().c_str(), std::move(missing), args...);
    }

private:
    static const char* code(const void*) { return "V"; }
    static const char* code(const bool*) { return "Z"; }
    static const char* code(const int*) { return "I"; }
    static const char* code(const std::int64_t*) { return "J"; }
    static const char* code(const float*) { return "F"; }
    static const char* code(const double*) { return "D"; }
    static const char* code(const engine::Bytes*) { return "[B"; }
    static const char* code(const std::string*) { return "Ljava/lang/String;"; }
    static const char* code(const std::vector<std::string>*) { return "[Ljava/lang/String;"; }

    template <class R, class... Args>
    static std::string signature() {
        return (std::string("(") + ... + code(static_cast<const Args*>(nullptr))) + ")" +
               code(static_cast<const R*>(nullptr));
    }

    const char* _name;
};

} // namespace gorvan

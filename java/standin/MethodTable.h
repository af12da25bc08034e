#pragma once

#include "java/Signature.h"

#include <deque>
#include <functional>
#include <mutex>

namespace java {

/// What a Java method does. An exception that leaves it becomes a Java exception.
using Answer = std::function<JavaValue(const Arguments&)>;

/// The answer that is always this value.
Answer always(JavaValue value);

/// The static methods of the Java side where there is no Java: class, name and signature to a C++ function.
/// Thread-safe.
///
/// A *pattern* is a method's name ("IsNetwork"), class and name ("common/platform.showDialog"), or a class.
class MethodTable {
public:
    struct Method {
        std::string className;
        std::string name;
        std::string signatureText;
        Signature signature;
    };
    struct Row {
        const char* name;
        const char* signature;
        Answer answer = {}; ///< None: does nothing and answers 0, false or null.
    };
    using CallListener = std::function<void(const Method&, const Arguments&)>;

    static MethodTable* getInstance();

    /// Adds the methods, or replaces those that are there.
    void define(const std::string& className, const std::vector<Row>& rows);
    /// Both tell whether the pattern matched a method.
    bool replace(const std::string& pattern, const Answer& answer);
    bool remove(const std::string& pattern);
    void clear();
    /// Hears every call before it is answered, on the calling thread.
    void setCallListener(CallListener listener);

    bool hasClass(const std::string& className) const;
    /// Methods stay at their address for good.
    const Method* find(const std::string& className, const std::string& name, const std::string& signature) const;
    const Method* findFirst(const std::string& pattern) const;
    JavaValue call(const Method& method, const Arguments& arguments) const;

private:
    struct Entry : Method {
        Answer answer;
        bool present = true;
    };

    bool changeMatches(const std::string& pattern, const std::function<void(Entry&)>& change);
    const Entry* findPresent(const std::function<bool(const Entry&)>& isWanted) const;

    mutable std::mutex _mutex;
    std::deque<Entry> _entries;
    CallListener _listener;
};

} // namespace java

#include "tests/support/java/JavaSide.h"

#include "engine/files/FileUtils.h"

#include <gtest/gtest.h>

void java::PrintTo(const JavaValue& value, std::ostream* out) {
    *out << value.describe();
}

namespace support {

JavaSide::JavaSide() : JavaSide(engine::FileUtils::getInstance()->makeTemporaryFolder()) {}

JavaSide::JavaSide(std::string dataFolder) : _dataFolder(std::move(dataFolder)) {
    restart();
    // The listener holds a bare pointer to this object, which is why the destructor takes it out
    // again.
    java::MethodTable::getInstance()->setCallListener([this](const auto& method, const auto& arguments) {
        const std::lock_guard lock(_mutex);
        _calls.push_back({method.name, arguments});
    });
}

JavaSide::~JavaSide() {
    java::MethodTable::getInstance()->setCallListener({});
}

void JavaSide::answerBy(const std::string& method, const java::Answer& answer) {
    // A pattern that matches nothing fails the test, so a misspelt name does not pass unnoticed.
    EXPECT_TRUE(java::MethodTable::getInstance()->replace(method, answer)) << "Java has no method " << method;
}

void JavaSide::remove(const std::string& pattern) {
    EXPECT_TRUE(java::MethodTable::getInstance()->remove(pattern)) << "Java has no method or class " << pattern;
}

// The log of calls is kept; forgetCalls empties it.
void JavaSide::restart() {
    java::installStandIn({.dataFolder = _dataFolder});
}

std::vector<java::Arguments> JavaSide::calls(const std::string& name) const {
    const std::lock_guard lock(_mutex);
    std::vector<java::Arguments> found;
    for (const auto& call : _calls) {
        // Compares the whole name, not a pattern; a method that was not called gives an empty
        // list.
        if (call.name == name)
            found.push_back(call.arguments);
    }
    return found;
}

std::vector<std::string> JavaSide::calledMethods() const {
    const std::lock_guard lock(_mutex);
    std::vector<std::string> names;
    for (const auto& call : _calls)
        names.push_back(call.name);
    return names;
}

void JavaSide::forgetCalls() {
    const std::lock_guard lock(_mutex);
    _calls.clear();
}

} // namespace support

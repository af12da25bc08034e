#include "java/standin/MethodTable.h"

namespace java {
namespace {

bool matches(const MethodTable::Method& method, const std::string& pattern) {
    // A pattern is a method name in any class, a whole class, or both joined by a dot, as in
    // "common/platform.saveSnapshot". Signatures play no part, so all overloads match.
    return pattern == method.name || pattern == method.className || pattern == method.className + '.' + method.name;
}

bool is(const MethodTable::Method& method, const std::string& className, const std::string& name,
        const std::string& signature) {
    return method.name == name && method.className == className && method.signatureText == signature;
}

} // namespace

Answer always(JavaValue value) {
    return [value = std::move(value)](const Arguments&) { return value; };
}

MethodTable* MethodTable::getInstance() {
    static auto* instance = new MethodTable;
    return instance;
}

void MethodTable::define(const std::string& className, const std::vector<Row>& rows) {
    const std::lock_guard lock(_mutex);
    for (const auto& row : rows) {
        // A known method is changed in place, so defining it twice leaves one entry, and one that
        // was removed comes back. For a new one, value() throws when the signature does not parse.
        auto entry = std::ranges::find_if(
            _entries, [&](const Entry& known) { return is(known, className, row.name, row.signature); });
        if (entry == _entries.end())
            entry =
                _entries.insert(entry, {{className, row.name, row.signature, Signature::parse(row.signature).value()}});
        entry->answer = row.answer;
        entry->present = true;
    }
}

// This also brings back removed methods, but it adds none: false means that no entry fits the
// pattern.
bool MethodTable::replace(const std::string& pattern, const Answer& answer) {
    return changeMatches(pattern, [&](Entry& entry) {
        entry.answer = answer;
        entry.present = true;
    });
}

bool MethodTable::remove(const std::string& pattern) {
    return changeMatches(pattern, [](Entry& entry) { entry.present = false; });
}

// The call listener is kept.
void MethodTable::clear() {
    const std::lock_guard lock(_mutex);
    for (auto& entry : _entries) {
        entry.answer = nullptr;
        entry.present = false;
    }
}

void MethodTable::setCallListener(CallListener listener) {
    const std::lock_guard lock(_mutex);
    _listener = std::move(listener);
}

bool MethodTable::hasClass(const std::string& className) const {
    return findPresent([&](const Entry& entry) { return entry.className == className; });
}

const MethodTable::Method* MethodTable::find(const std::string& className, const std::string& name,
                                             const std::string& signature) const {
    return findPresent([&](const Entry& entry) { return is(entry, className, name, signature); });
}

const MethodTable::Method* MethodTable::findFirst(const std::string& pattern) const {
    return findPresent([&](const Entry& entry) { return matches(entry, pattern); });
}

JavaValue MethodTable::call(const Method& method, const Arguments& arguments) const {
    std::unique_lock lock(_mutex);
    // The method must come from a lookup in this table, since the cast relies on it being part of
    // an Entry. Answer and listener are copied so that both can run without the lock: they may use
    // the table themselves, and a slow one holds up no other thread.
    const auto answer = static_cast<const Entry&>(method).answer;
    const auto listener = _listener;
    lock.unlock();
    // The listener hears of the call before the answer runs, and also when there is no answer.
    if (listener)
        listener(method, arguments);
    return answer ? answer(arguments) : JavaValue();
}

// The change runs under the lock and must not call back into the table.
bool MethodTable::changeMatches(const std::string& pattern, const std::function<void(Entry&)>& change) {
    const std::lock_guard lock(_mutex);
    bool matched = false;
    for (auto& entry : _entries) {
        if (matches(entry, pattern)) {
            change(entry);
            matched = true;
        }
    }
    return matched;
}

const MethodTable::Entry* MethodTable::findPresent(const std::function<bool(const Entry&)>& isWanted) const {
    const std::lock_guard lock(_mutex);
    // Entries are searched in the order in which they were first defined, which decides what
    // findFirst gives for a pattern with several matches. The condition runs under the lock.
    const auto found =
        std::ranges::find_if(_entries, [&](const Entry& entry) { return entry.present && isWanted(entry); });
    return found == _entries.end() ? nullptr : &*found;
}

} // namespace java

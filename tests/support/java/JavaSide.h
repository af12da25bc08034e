#pragma once

#include "java/standin/MethodTable.h"
#include "java/standin/Natives.h"
#include "java/standin/StandIn.h"

#include <iosfwd>

namespace java {
void PrintTo(const JavaValue& value, std::ostream* out);
}

namespace support {

/// The desktop's Java side on a fresh data folder, with a log of its calls. Create it before anything is stored.
///
///     support::JavaSide java;
///     java.answer("IsNetwork", false);
///     EXPECT_THAT(java.calls("onEvent"), ElementsAre(java::Arguments{"start"}));
///
/// Methods are named by the patterns of java::MethodTable. Answers that come "later" need one frame.
class JavaSide {
public:
    JavaSide();
    explicit JavaSide(std::string dataFolder);
    ~JavaSide();

    void answer(const std::string& method, const java::JavaValue& value) { answerBy(method, java::always(value)); }
    void answerBy(const std::string& method, const java::Answer& answer);
    /// Takes a method or a whole class away.
    void remove(const std::string& pattern);
    /// As at the next start of the app: what was stored stays, replaced answers go.
    void restart();

    /// The arguments of each call of that method, oldest first.
    std::vector<java::Arguments> calls(const std::string& name) const;
    /// The names of all methods called, in order.
    std::vector<std::string> calledMethods() const;
    void forgetCalls();

    const std::string& dataFolder() const { return _dataFolder; }

private:
    struct Call {
        std::string name;
        java::Arguments arguments;
    };

    std::string _dataFolder;
    mutable std::mutex _mutex;
    std::vector<Call> _calls;
};

} // namespace support

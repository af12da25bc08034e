/*
 * Puts the Java side in place: folders and settings first, then the table of methods, then the
 * virtual machine that leads to it. It also holds the helpers that turn an action, a log line or a
 * delayed native call into an answer for the table.
 */
#include "java/standin/StandIn.h"

#include "Package.h"
#include "engine/base/Device.h"
#include "engine/base/Log.h"
#include "engine/files/FileUtils.h"
#include "engine/files/Settings.h"
#include "java/Jni.h"
#include "java/standin/JavaClasses.h"
#include "java/standin/Natives.h"
#include "java/standin/Store.h"
#include "java/standin/TableMachine.h"

using namespace engine;

namespace java {

void installStandIn(const Host& host) {
    // A package name that the host has set already is kept.
    if (Device::current().packageName.empty())
        Device::current().packageName = app::kPackageName;

    auto* files = FileUtils::getInstance();
    files->setNativeWritablePath(host.dataFolder + "/files");
    files->createFolder(host.dataFolder + "/cache");
    files->createFolder(host.dataFolder + "/system");
    Settings::getInstance()->open(host.dataFolder + "/preferences");

    // The "system" folder has to exist by now, since the store keeps its file there.
    const auto own = std::make_shared<standin::Store>(host.dataFolder + "/system/device.xml");
    // Drops the rows of an earlier install, along with changes made to them by replace or remove.
    MethodTable::getInstance()->clear();
    standin::defineNativeUtils(host, *own);
    standin::definePlatform(host, *own);
    standin::defineCloudSave(host, own);
    standin::defineAdClasses(own);
    standin::defineRemoteConfig();
    standin::defineBinaryFileUtils();
    MethodTable::getInstance()->define("org/vexel/lib/Vibrator",
                                       {{"vibrate", "(II)V"}, {"vibratePredfined", "(Ljava/lang/String;)V"}});
    // Comes last, so that no lookup through this machine meets a half-filled table.
    setVirtualMachine(tableMachine());
}

namespace standin {

// Wraps an action without a result; the empty JavaValue stands for the missing one.
Answer does(std::function<void(const Arguments&)> action) {
    return [action = std::move(action)](const Arguments& arguments) {
        action(arguments);
        return JavaValue();
    };
}

Answer logs(const std::string& wish) {
    return does([wish](const Arguments& arguments) {
        auto line = wish;
        for (const auto& argument : arguments)
            line += ' ' + argument.describe();
        // The text goes through "%s" because an argument may contain percent signs.
        log::info("%s", line.c_str());
    });
}

// Copies the name and arguments, as the answer is used long after this returns. The Java call
// itself ends before the native runs.
Answer answersWith(const std::string& native, const Arguments& arguments) {
    return does([=](const Arguments&) { callNativeLater(native, arguments); });
}

} // namespace standin
} // namespace java

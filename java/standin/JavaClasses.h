#pragma once

#include "java/standin/MethodTable.h"
#include "java/standin/StandIn.h"

#include <memory>

/// The Java classes that installStandIn enters into the method table.
namespace java::standin {

class Store;

inline constexpr const char* kPlatformClass = "common/platform";

void defineNativeUtils(const Host& host, Store& own);
/// `own` holds what the Java side remembers for itself, apart from the store that it offers the library.
void definePlatform(const Host& host, Store& own);
void defineCloudSave(const Host& host, const std::shared_ptr<Store>& own);
void defineAdClasses(const std::shared_ptr<Store>& own);
void defineRemoteConfig();
void defineBinaryFileUtils();

/// The answer of a void method.
Answer does(std::function<void(const Arguments&)> action);
/// Writes the wish and its arguments to the log.
Answer logs(const std::string& wish);
/// Later calls the native with these arguments.
Answer answersWith(const std::string& native, const Arguments& arguments = {});

} // namespace java::standin

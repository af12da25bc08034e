#pragma once

#include "gorvan_sdk/GorVanClass/Platform/JavaClass.h"

namespace adsource {

/// The install sources of the Java side. They answer later, if at all, through the natives in AdSourceNatives.cpp.
class AdSourcePlatformUtils {
public:
    static void callFacebookApi() { kJava.run("callFacebookApi_vexel"); }
    static void callGoogleReferrerApi() { kJava.run("callGoogleReferrerApi"); }
    static void requestGoogleReferrerBroadcast() { kJava.run("requestGoogleReferrerBroadcast"); }
    static void callFacebookContentProvider() { kJava.run("callFacebookContentProvider"); }
    /// Tells it that another source counts now.
    static void sendUserRetain() { kJava.run("sendUserRetain"); }
    /// It stores the server's date, and then asks for the upload of the sources again.
    static void requestServerDate() { kJava.run("requestServerDate"); }

private:
    static constexpr gorvan::JavaClass kJava{"com/facebook/appevents/b/AdSourceUtils"};
};

} // namespace adsource

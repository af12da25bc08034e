/*
 * Acts as a small Java virtual machine whose JNI functions lead to the method table instead of to
 * Java code. Each attached thread has its own environment, with frames of local references and at
 * most one pending exception. Finding a class and a method yields an id; calling with it converts
 * the arguments, asks the table and converts the answer back, and a C++ exception on the way
 * becomes the pending Java one. JNI functions that are not filled in log an error and end the
 * process.
 */
#include "java/standin/TableMachine.h"

#include "engine/base/Log.h"
#include "java/standin/MethodTable.h"

#include <bit>
#include <cstdlib>
#include <list>
#include <utility>

namespace java {
namespace {

struct Object;
using ObjectPtr = std::shared_ptr<Object>;

// A Java object. References and object arrays share ownership of it, so it lives until the last of
// them lets go.
struct Object {
    std::string className;
    /// The elements of a string or an array, or the name of a class.
    std::variant<std::vector<jchar>, std::vector<jbyte>, std::vector<jint>, std::vector<ObjectPtr>, std::string>
        content;
};

/// What a jobject points to. It is freed with its frame, so the sanitizer sees any use after that.
struct Reference {
    ObjectPtr object;
};

/// One attached thread.
struct Environment : JNIEnv {
    // The first frame takes references made outside any PushLocalFrame; they stay until deleted or
    // until the thread detaches. The frames are lists because a handle is the address of a
    // Reference, which must not move when others come or go.
    std::list<std::list<Reference>> frames{1};
    std::optional<std::string> exception;
};

// Null while the thread is not attached; made by attach and deleted by detach.
thread_local Environment* attached = nullptr;

// The downcast holds because attach hands out nothing but Environment objects as env.
Environment& state(JNIEnv* env) {
    return static_cast<Environment&>(*env);
}

ObjectPtr objectOf(jobject handle) {
    return handle ? reinterpret_cast<Reference*>(handle)->object : nullptr;
}

// Adds a reference to the newest frame and returns its address as the handle. A null object gets
// no reference and gives a null handle.
template <class Handle = jobject>
Handle refer(JNIEnv* env, ObjectPtr object) {
    return object ? reinterpret_cast<Handle>(&state(env).frames.back().emplace_back(std::move(object))) : nullptr;
}

template <class Handle, class Content>
Handle create(JNIEnv* env, std::string className, Content content) {
    return refer<Handle>(env, std::make_shared<Object>(std::move(className), std::move(content)));
}

// For class handles, whose content is a name; with the content of an array or a string std::get
// would throw.
const std::string& nameOf(jclass javaClass) {
    return std::get<std::string>(objectOf(javaClass)->content);
}

// Gives a view of part of an array, or an empty view and a pending exception when the range does
// not fit. Element has to be the type that the array was made with.
template <class Element>
std::span<Element> region(JNIEnv* env, jobject array, jsize start, jsize length) {
    auto& elements = std::get<std::vector<Element>>(objectOf(array)->content);
    // Subtracting avoids the overflow that start + length could have. With 10 elements and start
    // 8, length 2 passes (8 <= 8) and length 3 does not (8 > 7).
    if (start >= 0 && length >= 0 && start <= std::ssize(elements) - length)
        return std::span(elements).subspan(start, length);
    state(env).exception = "index out of bounds";
    return {};
}

template <class Handle, class Element>
void getRegion(JNIEnv* env, Handle array, jsize start, jsize length, Element* out) {
    std::ranges::copy(region<Element>(env, array, start, length), out);
}

template <class Handle, class Element>
void setRegion(JNIEnv* env, Handle array, jsize start, jsize length, const Element* in) {
    const auto target = region<Element>(env, array, start, length);
    // After a failed range check target is empty, so nothing is copied.
    std::copy_n(in, target.size(), target.begin());
}

// Serves strings as well, whose length is the number of UTF-16 units rather than of characters.
template <class Handle>
jsize lengthOf(JNIEnv*, Handle array) {
    return std::visit([](const auto& elements) { return static_cast<jsize>(elements.size()); },
                      objectOf(array)->content);
}

// Array classes and String are accepted without asking the table. Each call makes a new class
// object, which does no harm because classes are compared by name.
jclass findClass(JNIEnv* env, const char* text) {
    const std::string name = text;
    if (name.starts_with('[') || name == "java/lang/String" || MethodTable::getInstance()->hasClass(name))
        return create<jclass>(env, "java/lang/Class", name);
    state(env).exception = "no class " + name;
    return nullptr;
}

// The id is the address of the table's Method. That address stays valid for good, so a caller may
// keep the id. Without a match the id is null and an exception is pending.
jmethodID findMethod(JNIEnv* env, jclass javaClass, const char* name, const char* signature) {
    const auto* method = MethodTable::getInstance()->find(nameOf(javaClass), name, signature);
    if (!method)
        state(env).exception = std::string("no method ") + name;
    return std::bit_cast<jmethodID>(method);
}

jvalue call(JNIEnv* env, jmethodID id, const jvalue* values) {
    const auto& method = *std::bit_cast<const MethodTable::Method*>(id);
    Arguments arguments;
    // values carries no length of its own; the signature says how many to read and as what.
    for (const Type type : method.signature.parameters)
        arguments.push_back(fromJni(env, type, *values++));
    // A std::exception from the answer, or from converting its result, stops here. The caller then
    // gets 0 and has to ask ExceptionCheck to tell it from a real 0.
    try {
        return toJni(env, method.signature.result, MethodTable::getInstance()->call(method, arguments));
    } catch (const std::exception& failure) {
        state(env).exception = failure.what();
        return {.j = 0};
    }
}

// Makes the JNI function for one result type: member picks the part of the jvalue to return, so
// callFor<&jvalue::i> returns a jint.
template <auto member>
auto callFor(JNIEnv* env, jclass, jmethodID id, const jvalue* values) {
    return call(env, id, values).*member;
}

// Of the static calls, just the variants that take a jvalue array are filled in; the variadic and
// va_list ones end in unsupported().
void addCalls(JNINativeInterface_& table) {
    table.FindClass = findClass;
    table.GetStaticMethodID = findMethod;
    table.CallStaticVoidMethodA = [](JNIEnv* env, jclass, jmethodID id, const jvalue* values) {
        call(env, id, values);
    };
    table.CallStaticBooleanMethodA = callFor<&jvalue::z>;
    table.CallStaticIntMethodA = callFor<&jvalue::i>;
    table.CallStaticLongMethodA = callFor<&jvalue::j>;
    table.CallStaticFloatMethodA = callFor<&jvalue::f>;
    table.CallStaticDoubleMethodA = callFor<&jvalue::d>;
    table.CallStaticObjectMethodA = callFor<&jvalue::l>;

    table.ExceptionCheck = [](JNIEnv* env) -> jboolean { return state(env).exception.has_value(); };
    table.ExceptionClear = [](JNIEnv* env) { state(env).exception.reset(); };
    // Logging the exception also clears it, as ExceptionDescribe does in JNI. With none pending it
    // does nothing.
    table.ExceptionDescribe = [](JNIEnv* env) {
        if (const auto text = std::exchange(state(env).exception, std::nullopt))
            engine::log::warn("Java exception: %s", text->c_str());
    };
}

void addReferences(JNINativeInterface_& table) {
    // The requested capacity is not needed, since a frame grows with its references.
    table.PushLocalFrame = [](JNIEnv* env, jint) -> jint {
        state(env).frames.emplace_back();
        return JNI_OK;
    };
    table.PopLocalFrame = [](JNIEnv* env, jobject result) {
        // Popping frees the Reference behind result, so the object is held here first and then
        // gets a new reference in the frame below. The old handle is no longer valid.
        auto survivor = objectOf(result);
        state(env).frames.pop_back();
        return refer(env, std::move(survivor));
    };
    // Searches each frame, as the reference may be older than the newest one. Addresses are
    // compared, so other references to the same object stay.
    table.DeleteLocalRef = [](JNIEnv* env, jobject handle) {
        for (auto& frame : state(env).frames)
            frame.remove_if([&](Reference& reference) { return &reference == reinterpret_cast<Reference*>(handle); });
    };
    // Compares exact names and knows no superclasses: a string is not an instance of
    // "java/lang/Object" here. Null counts as an instance of any class, as in JNI.
    table.IsInstanceOf = [](JNIEnv*, jobject handle, jclass javaClass) -> jboolean {
        return !handle || objectOf(handle)->className == nameOf(javaClass);
    };
}

void addStringsAndArrays(JNINativeInterface_& table) {
    table.NewString = [](JNIEnv* env, const jchar* units, jsize length) {
        return create<jstring>(env, "java/lang/String", std::vector<jchar>(units, units + length));
    };
    table.NewByteArray = [](JNIEnv* env, jsize length) {
        return create<jbyteArray>(env, "[B", std::vector<jbyte>(length));
    };
    table.NewIntArray = [](JNIEnv* env, jsize length) {
        return create<jintArray>(env, "[I", std::vector<jint>(length));
    };
    // Elements of "java/lang/String" give the class name "[Ljava/lang/String;", the form that
    // IsInstanceOf compares. The elements all start as the same object, or as null.
    table.NewObjectArray = [](JNIEnv* env, jsize length, jclass elementClass, jobject initial) {
        return create<jobjectArray>(env, "[L" + nameOf(elementClass) + ';', std::vector(length, objectOf(initial)));
    };
    // These are function templates; the type of each slot chooses the handle and element types.
    table.GetStringLength = lengthOf;
    table.GetArrayLength = lengthOf;
    table.GetStringRegion = getRegion;
    table.GetByteArrayRegion = getRegion;
    table.SetByteArrayRegion = setRegion;
    table.GetIntArrayRegion = getRegion;
    table.SetIntArrayRegion = setRegion;
    // With a bad index element stays null, so the caller gets null and a pending exception.
    table.GetObjectArrayElement = [](JNIEnv* env, jobjectArray array, jsize index) {
        ObjectPtr element;
        getRegion(env, array, index, 1, &element);
        return refer(env, std::move(element));
    };
    table.SetObjectArrayElement = [](JNIEnv* env, jobjectArray array, jsize index, jobject handle) {
        const auto element = objectOf(handle);
        setRegion(env, array, index, 1, &element);
    };
}

void unsupported() {
    engine::log::error("The Java stand-in lacks a JNI function that was called: add it to TableMachine.cpp");
    std::abort();
}

JNINativeInterface_ makeFunctions() {
    // Treats the table as an array of pointers, so that each slot has a function before the real
    // ones go in. bit_cast compiles just when both sizes are equal.
    std::array<void (*)(), sizeof(JNINativeInterface_) / sizeof(&unsupported)> slots;
    slots.fill(unsupported);
    auto table = std::bit_cast<JNINativeInterface_>(slots);
    table.GetJavaVM = [](JNIEnv*, JavaVM** machine) -> jint {
        *machine = tableMachine();
        return JNI_OK;
    };
    addCalls(table);
    addReferences(table);
    addStringsAndArrays(table);
    return table;
}

// Gives the thread its environment, making it on the first attach. Further attaches return the
// same one and are not counted, so a single detach ends it.
jint attach(JavaVM*, void** env, void*) {
    // Built once and shared by the environments of all threads.
    static const auto functions = makeFunctions();
    if (!attached) {
        attached = new Environment;
        attached->functions = &functions;
    }
    *env = static_cast<JNIEnv*>(attached);
    return JNI_OK;
}

// Frees the references that the thread still holds, so its handles end here. On a thread that is
// not attached this deletes null, which does nothing.
jint detach(JavaVM*) {
    delete std::exchange(attached, nullptr);
    return JNI_OK;
}

// Does not attach: on a thread without an environment it gives null and JNI_EDETACHED. The
// requested version is ignored.
jint getEnv(JavaVM*, void** env, jint) {
    *env = static_cast<JNIEnv*>(attached);
    return attached ? JNI_OK : JNI_EDETACHED;
}

} // namespace

JavaVM* tableMachine() {
    static const JNIInvokeInterface_ functions{
        .AttachCurrentThread = attach, .DetachCurrentThread = detach, .GetEnv = getEnv};
    static JavaVM machine{&functions};
    return &machine;
}

// Counts this thread's live references over all its frames; 0 when it is not attached. A count
// that keeps growing points to handles that no frame has freed.
std::size_t localReferenceCount() {
    std::size_t count = 0;
    if (attached) {
        for (const auto& frame : attached->frames)
            count += frame.size();
    }
    return count;
}

} // namespace java

#pragma once

#include <any>
#include <functional>
#include <string>
#include <vector>

#include "engine/core/Type.h"

namespace Halvex {

// An occasion that aspects may hear of. Each occasion has an interface of its own, derived virtually from this one,
// since an aspect may hear of several.
struct IAopJoinPoint {
    virtual ~IAopJoinPoint() = default;
};

using AdviceArguments = std::vector<std::any>;

// Ties an occasion's name, the short name of its interface, to the call that tells an aspect of it.
struct JoinPointDefinition {
    using Handler = std::function<void(IAopJoinPoint& aspect, const AdviceArguments& arguments)>;
    std::string JoinPointId;
    Handler JoinPointHandler;

    template <class T> static const std::string& GetJoinPointId() { return Engine::TypeOf<T>().Name(); }
    // Aspects that don't implement the occasion's interface T are passed over.
    template <class T>
    static JoinPointDefinition Create(std::function<void(T& aspect, const AdviceArguments& arguments)> invokeListener) {
        return {GetJoinPointId<T>(), [invokeListener](IAopJoinPoint& aspect, const AdviceArguments& arguments) {
                    if (T* listener = dynamic_cast<T*>(&aspect)) invokeListener(*listener, arguments);
                }};
    }
    template <class T> static JoinPointDefinition Create(void (T::*method)()) {
        return Create<T>([method](T& aspect, const AdviceArguments&) { (aspect.*method)(); });
    }
};

// The foundation's own occasions. A seance is a time of use without a long break.
struct IOnAppLaunchJP : virtual IAopJoinPoint {
    virtual void OnAppLaunch() = 0;
};
struct IOnAppPauseJP : virtual IAopJoinPoint {
    virtual void OnAppPause() = 0;
};
struct IOnAppResumeJP : virtual IAopJoinPoint {
    virtual void OnAppResume() = 0;
};
struct IOnAppQuitJP : virtual IAopJoinPoint {
    virtual void OnAppQuit() = 0;
};
struct IOnSeanceStartJP : virtual IAopJoinPoint {
    virtual void OnSeanceStart() = 0;
};
struct IOnSeancePauseJP : virtual IAopJoinPoint {
    virtual void OnSeancePause() = 0;
};
struct IOnSeanceResumeJP : virtual IAopJoinPoint {
    virtual void OnSeanceResume() = 0;
};
struct IOnSeanceCompleteJP : virtual IAopJoinPoint {
    virtual void OnSeanceComplete() = 0;
};
// The advice carries a text and two truth values.
struct IOnDeviceGeoRefreshJP : virtual IAopJoinPoint {
    virtual void OnDeviceGeoRefresh(const std::string& geo, bool changed, bool actual) = 0;
};

std::vector<JoinPointDefinition> FoundationJoinPoints();

}

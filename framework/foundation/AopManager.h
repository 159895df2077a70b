#pragma once

#include <any>
#include <deque>
#include <functional>
#include <map>
#include <memory>
#include <string>
#include <vector>

#include "engine/core/Type.h"

namespace Halvex {

// An occasion that aspects may hear of. Each occasion has an interface of its own, derived virtually from this one,
// since an aspect may hear of several.
struct IAopJoinPoint : Engine::Interface {};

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

// Hears of occasions by implementing their interfaces.
class IAopAspect : public Engine::Interface {
public:
    virtual std::string Id() const = 0;
    virtual void OnRegister() = 0;
};

// For aspects that want to know of every advice.
class IAopJoinPointListener : public Engine::Interface {
public:
    virtual void OnBeforeProcessAdvice(
        const std::string& joinPointId, const AdviceArguments& arguments, bool deferred) = 0;
    virtual void OnAfterProcessAdvice(
        const std::string& joinPointId, const AdviceArguments& arguments, bool deferred) = 0;
};

// Brings advices, the words that something has happened, to all aspects in the order of their registration. What is
// said before the manager is initialized waits for that.
class AopManager {
public:
    using Aspect = std::shared_ptr<IAopAspect>;
    static AopManager& Instance();

    // May be called once. Of several definitions with one name the first counts; the locked ones come last.
    void Initialize(const std::vector<JoinPointDefinition>& joinPoints,
        const std::vector<JoinPointDefinition>& lockedJoinPoints, const std::vector<Aspect>& aspects = {});
    void Advice(const std::string& joinPointId, AdviceArguments arguments = {});
    template <class T> void Advice(AdviceArguments arguments = {}) {
        Advice(JoinPointDefinition::GetJoinPointId<T>(), std::move(arguments));
    }
    // With `force` the aspect takes the place of another one with its name; else it is refused.
    void RegisterAspect(const Aspect& aspect, bool force = false);

    // An aspect in deferred mode gets its advices when that mode ends.
    bool IsDeferredMode(const Aspect& aspect) const { return aspect && deferred.contains(aspect->Id()); }
    void SetDeferredModeState(const Aspect& aspect, bool state);
    // The aspect leaves deferred mode, and the advices that waited for it are forgotten.
    void RemoveUnprocessedAdvices(const Aspect& aspect);

private:
    struct UnprocessedAdvice {
        std::string joinPointId;
        AdviceArguments arguments;
    };
    void Dispatch(const UnprocessedAdvice& advice);
    void Process(IAopAspect& aspect, const UnprocessedAdvice& advice, bool isDeferred);

    bool initialized = false;
    std::deque<UnprocessedAdvice> bootstrapAdvices;
    std::map<std::string, JoinPointDefinition> joinPoints;
    std::vector<Aspect> aspects;
    std::map<std::string, std::deque<UnprocessedAdvice>> deferred;
};

// The short way to the program's one manager of aspects, and to say what has happened:
// AOP::AdviceFoundation.OnAppPause().
namespace AOP {

using Aspect = AopManager::Aspect;

template <class T> void ProcessAdvice(AdviceArguments arguments = {}) {
    AopManager::Instance().Advice<T>(std::move(arguments));
}
inline void RegisterAspect(const Aspect& aspect, bool force = false) {
    AopManager::Instance().RegisterAspect(aspect, force);
}
inline void RegisterAspects(const std::vector<Aspect>& aspects, bool force = false) {
    for (const Aspect& aspect : aspects) RegisterAspect(aspect, force);
}
inline bool IsDeferredMode(const Aspect& aspect) { return AopManager::Instance().IsDeferredMode(aspect); }
inline void SetDeferredModeState(const Aspect& aspect, bool state) {
    AopManager::Instance().SetDeferredModeState(aspect, state);
}
inline void RemoveUnprocessedAdvices(const Aspect& aspect) { AopManager::Instance().RemoveUnprocessedAdvices(aspect); }

struct JoinPointsFoundationAdvicesScope {
    void OnAppLaunch() const { ProcessAdvice<IOnAppLaunchJP>(); }
    void OnAppPause() const { ProcessAdvice<IOnAppPauseJP>(); }
    void OnAppResume() const { ProcessAdvice<IOnAppResumeJP>(); }
    void OnAppQuit() const { ProcessAdvice<IOnAppQuitJP>(); }
    void OnSeanceStart() const { ProcessAdvice<IOnSeanceStartJP>(); }
    void OnSeancePause() const { ProcessAdvice<IOnSeancePauseJP>(); }
    void OnSeanceResume() const { ProcessAdvice<IOnSeanceResumeJP>(); }
    void OnSeanceComplete() const { ProcessAdvice<IOnSeanceCompleteJP>(); }
    void OnDeviceGeoRefresh(const std::string& geo, bool changed, bool actual) const {
        ProcessAdvice<IOnDeviceGeoRefreshJP>({geo, changed, actual});
    }
};
inline constexpr JoinPointsFoundationAdvicesScope AdviceFoundation;

}

}

#pragma once

#include "framework/foundation/AopManager.h"

// The short way to the program's one manager of aspects, and to say what has happened:
// AOP::AdviceFoundation.OnAppPause().
namespace Halvex::AOP {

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

#pragma once

#include <deque>
#include <map>
#include <memory>
#include <string>
#include <vector>

#include "framework/foundation/JoinPoints.h"

namespace Halvex {

// Hears of occasions by implementing their interfaces.
class IAopAspect {
public:
    virtual ~IAopAspect() = default;
    virtual std::string Id() const = 0;
    virtual void OnRegister() = 0;
};

// For aspects that want to know of every advice.
class IAopJoinPointListener {
public:
    virtual ~IAopJoinPointListener() = default;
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

}

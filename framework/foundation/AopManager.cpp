#include "framework/foundation/AopManager.h"

#include <algorithm>

#include "engine/core/Log.h"
#include "framework/foundation/Validation.h"

namespace Halvex {

static void LogAopError(const std::string& text) {
    Engine::Log::Error("<b><color=#A21818>AOP Error!</color></b> " + text);
}

template <class T> static const T& Argument(const AdviceArguments& arguments, std::size_t index) {
    const T* argument = index < arguments.size() ? std::any_cast<T>(&arguments[index]) : nullptr;
    if (!argument)
        throw Engine::InvalidCastError(
            "Argument " + std::to_string(index) + " of the advice is missing or of another type.");
    return *argument;
}

std::vector<JoinPointDefinition> FoundationJoinPoints() {
    return {
        JoinPointDefinition::Create(&IOnAppLaunchJP::OnAppLaunch),
        JoinPointDefinition::Create(&IOnAppPauseJP::OnAppPause),
        JoinPointDefinition::Create(&IOnAppResumeJP::OnAppResume),
        JoinPointDefinition::Create(&IOnAppQuitJP::OnAppQuit),
        JoinPointDefinition::Create(&IOnSeanceStartJP::OnSeanceStart),
        JoinPointDefinition::Create(&IOnSeancePauseJP::OnSeancePause),
        JoinPointDefinition::Create(&IOnSeanceResumeJP::OnSeanceResume),
        JoinPointDefinition::Create(&IOnSeanceCompleteJP::OnSeanceComplete),
        JoinPointDefinition::Create<IOnDeviceGeoRefreshJP>(
            [](IOnDeviceGeoRefreshJP& aspect, const AdviceArguments& arguments) {
                aspect.OnDeviceGeoRefresh(
                    Argument<std::string>(arguments, 0), Argument<bool>(arguments, 1), Argument<bool>(arguments, 2));
            }),
    };
}

AopManager& AopManager::Instance() {
    static auto& manager = *new AopManager;
    return manager;
}

void AopManager::Initialize(const std::vector<JoinPointDefinition>& definitions,
    const std::vector<JoinPointDefinition>& lockedDefinitions, const std::vector<Aspect>& newAspects) {
    if (initialized) return LogAopError("dublicate manager initialization");
    for (const auto* list : {&definitions, &lockedDefinitions})
        for (const auto& definition : *list) joinPoints.emplace(definition.JoinPointId, definition);
    for (const Aspect& aspect : newAspects) RegisterAspect(aspect);
    // What aspects say while they are told of this waits until all have heard of it.
    while (!bootstrapAdvices.empty()) {
        UnprocessedAdvice advice = std::move(bootstrapAdvices.front());
        bootstrapAdvices.pop_front();
        Dispatch(advice);
    }
    initialized = true;
}

void AopManager::Advice(const std::string& joinPointId, AdviceArguments arguments) {
    UnprocessedAdvice advice{joinPointId, std::move(arguments)};
    if (initialized)
        Dispatch(advice);
    else
        bootstrapAdvices.push_back(std::move(advice));
}

void AopManager::RegisterAspect(const Aspect& aspect, bool force) {
    if (!aspect) return LogAopError("AOPManager.RegisterAspect() - invalid aspect");
    auto findPlace = [&] {
        return std::find_if(
            aspects.begin(), aspects.end(), [&](const Aspect& other) { return other->Id() == aspect->Id(); });
    };
    if (findPlace() != aspects.end() && !force)
        return LogAopError("dublicate aspect with id = <b>" + aspect->Id() + "</b>");
    aspect->OnRegister();
    if (auto place = findPlace(); place != aspects.end())
        *place = aspect;
    else
        aspects.push_back(aspect);
    if (auto* validatable = dynamic_cast<IValidatable*>(aspect.get())) {
        ValidationContext context;
        validatable->Validate(context);
        context.PrintToEngineLog();
    }
}

void AopManager::Dispatch(const UnprocessedAdvice& advice) {
    auto definition = joinPoints.find(advice.joinPointId);
    if (definition == joinPoints.end() || !definition->second.JoinPointHandler)
        return LogAopError("<b>" + advice.joinPointId + "</b> - unsupported join point type");
    for (const Aspect& aspect : std::vector(aspects)) {
        if (auto queue = deferred.find(aspect->Id()); queue != deferred.end())
            queue->second.push_back(advice);
        else
            Process(*aspect, advice, false);
    }
}

void AopManager::Process(IAopAspect& aspect, const UnprocessedAdvice& advice, bool isDeferred) {
    auto* joinPoint = dynamic_cast<IAopJoinPoint*>(&aspect);
    auto definition = joinPoints.find(advice.joinPointId);
    if (!joinPoint || definition == joinPoints.end() || !definition->second.JoinPointHandler) return;
    auto* listener = dynamic_cast<IAopJoinPointListener*>(&aspect);
    if (listener) listener->OnBeforeProcessAdvice(advice.joinPointId, advice.arguments, isDeferred);
    definition->second.JoinPointHandler(*joinPoint, advice.arguments);
    if (listener) listener->OnAfterProcessAdvice(advice.joinPointId, advice.arguments, isDeferred);
}

void AopManager::SetDeferredModeState(const Aspect& aspect, bool state) {
    if (!aspect || IsDeferredMode(aspect) == state) return;
    std::string id = aspect->Id();
    if (state) {
        deferred[id];
        return;
    }
    // Advice that is given meanwhile joins the queue.
    for (auto queue = deferred.find(id); queue != deferred.end() && !queue->second.empty(); queue = deferred.find(id)) {
        UnprocessedAdvice advice = std::move(queue->second.front());
        queue->second.pop_front();
        Process(*aspect, advice, true);
    }
    deferred.erase(id);
}

void AopManager::RemoveUnprocessedAdvices(const Aspect& aspect) {
    if (aspect) deferred.erase(aspect->Id());
}

}

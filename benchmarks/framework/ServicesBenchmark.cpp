#include <mutex>
#include <typeindex>
#include <unordered_map>

#include "benchmarks/Compare.h"
#include "framework/general/start/Services.h"

using namespace Modules::General;

namespace {

struct IStreet {
    virtual ~IStreet() = default;
};
struct Street : IStreet {
    DESCRIBE(Street, (IStreet))
};
DESCRIBED(Street)

constexpr int Times = 10000;
std::mutex lock;
std::unordered_map<std::type_index, std::shared_ptr<void>> services;

const Comparison resolving(
    "finding a registered singleton against a locked hash map", 3,
    [] {
        Services::CreateServiceSingleton<IStreet, Street>();
        services[typeid(IStreet)] = std::make_shared<Street>();
    },
    [] {
        for (int i = 0; i < Times; i++) Keep(Services::GetService<IStreet>());
    },
    [] {
        for (int i = 0; i < Times; i++) {
            std::lock_guard guard(lock);
            Keep(std::static_pointer_cast<IStreet>(services.find(typeid(IStreet))->second));
        }
    });

}

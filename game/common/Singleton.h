#pragma once

namespace GameFramework::Core {

// An object that exists once, made when it is first asked for. For the main thread.
template <class T> class Singleton {
public:
    static T& Instance() {
        static T instance;
        return instance;
    }
};

}

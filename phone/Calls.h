#pragma once

#include <string>
#include <vector>

#include "phone/Java.h"

// What the game has asked of the phone, in order, for tests and for the driver's log.
namespace Phone::Calls {

void Note(const std::string& className, const std::string& method, const JavaValues& arguments);
void Note(std::string line);
// "ZkActivityShowToast("Hello")"; the class is left out where the method's name tells it.
std::vector<std::string> All();
std::vector<std::string> Take();
int Count(const std::string& start);

}

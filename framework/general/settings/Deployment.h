#pragma once

#include <string>

// Hosts, ids and secrets that belong to whoever publishes the game and never to its code. They stand in a JSON file of
// texts outside the project, $FACETS_DEPLOYMENT or deployment.json in the user's configuration folder, or in
// environment variables: "geo.key" is also FACETS_GEO_KEY. They are never written to a log.
namespace Modules::General::Deployment {

// A setting by its name; empty when it isn't set.
std::string Get(const std::string& name);
// An address under which secrets may be sent, without a slash at its end: https only, or this machine for tests. Empty
// when there is none. The first time it is missing, the log says that `service` is off.
std::string GetSecureAddress(const std::string& name, const std::string& service);

}

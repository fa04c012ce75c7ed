#pragma once

#include <functional>
#include <string>

#include "host/Record.h"

// The requests of the sign-in. Once an account is signed in, every way to sign in goes on with its session.
namespace NetLogin {

using Answer = std::function<void(const Record& err, const Record& reply)>;

// Calls back as soon as the server answers, however long that takes, and starts the heartbeat.
void connectSever(int index, std::function<void()> callback);
// Whether the game is open: `isServerStart`, `serviceStartTime`.
void serverIsStart(Answer callback);

void login(Answer callback); // as a guest: the one of this device, or a new one
void loginUserPass(const std::string& user, const std::string& pass, Answer callback);
void xiaomiLogin(const std::string& uid, const std::string& session, Answer callback);
void ucLogin(const std::string& session, Answer callback);

} // namespace NetLogin

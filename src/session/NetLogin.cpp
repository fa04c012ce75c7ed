/*
 * Sends the sign-in requests and hands their answers to the caller. Each request waits in send()
 * until the session has a connection. The account sign-ins meet in signIn(), which resumes a
 * session if it can and otherwise sends the command and stores the new session id. Password logins
 * pass through sendUserPass() first, which adds the name and digest to a good reply.
 */
#include "session/NetLogin.h"

#include <utility>

#include "host/App.h"
#include "host/Device.h"
#include "host/Digest.h"
#include "host/print.h"
#include "session/BuildConfig.h"
#include "session/Cache.h"
#include "session/Session.h"

namespace {

// The command, arguments and callback are captured by value because the connection may come long
// after this returns. Once the session has stopped reconnecting and has no link, the callback
// isn't called at all.
void send(const std::string& cmd, Record args, NetLogin::Answer callback) {
    the<Session>().getConnection(
        [cmd, args = std::move(args), callback = std::move(callback)](Connection& connection) {
            connection.sendRequest(
                [cmd, callback](const Record& reply) {
                    // Prints the error alone, since a reply can carry a session id.
                    if (reply["err"]) print("{}: {}\n", cmd, reply["err"].text());
                    callback(reply["err"], reply);
                },
                cmd, args);
        });
}

Record onChannel(const std::string& channel, Record args = Record::table()) {
    args.set("platform", device::osName);
    args.set("channel", channel);
    return args;
}

void signIn(const std::string& cmd, Record args, NetLogin::Answer callback) {
    Session& session = the<Session>();
    // When there is a session to resume, cmd and args are not used.
    if (session.canResume()) return session.resume(std::move(callback));
    send(cmd, std::move(args),
         [&session, callback = std::move(callback)](const Record& err, const Record& reply) {
             if (err) return callback(err, reply);
             // The id names the account's folder on this device.
             if (Cache::accountFolder(reply["uid"]).empty()) return callback("no usable uid", reply);
             session.signedIn(reply["sid"].text());
             callback({}, reply);
         });
}

void sendUserPass(const std::string& user, const std::string& digest, NetLogin::Answer callback) {
    Record args = Record::table({{"userName", user}, {"password", digest}});
    signIn("user.loginUserPass", onChannel(the<BuildConfig>().CHANNAL, args),
           [user, digest, callback = std::move(callback)](const Record& err, Record reply) {
               // The reply is taken by value because it is extended below. The two names are the
               // ones that loginUserPass() looks up in the stored user.
               if (err) return callback(err, reply);
               reply.set("userName", user);
               reply.set("password", digest);
               callback({}, reply);
           });
}

} // namespace

void NetLogin::connectSever(int index, std::function<void()> callback) {
    Session& session = the<Session>();
    // Must come before getConnection(), whose attempts go to the selected server. It throws for an
    // index out of range, and then nothing is started.
    session.selectServer(index);
    session.getConnection([&session, callback = std::move(callback)](Connection&) {
        session.ping();
        callback();
    });
}

void NetLogin::serverIsStart(Answer callback) {
    send("service.serverStartRemainTime", Record::table(),
         [callback = std::move(callback)](const Record& err, const Record& reply) {
             callback(err, reply["data"]);
         });
}

void NetLogin::login(Answer callback) {
    // Stays set after this call, so later requests that read CHANNAL name this channel too.
    the<BuildConfig>().CHANNAL = "GUEST";
    // When its file is lost, the session id still lies in the protected store, and is enough.
    Record user = the<Cache>().getData("user");
    if (user.has("uid") || user.has("sid"))
        signIn("user.relogin", onChannel("GUEST", std::move(user)), std::move(callback));
    else
        signIn("user.guest", onChannel("GUEST"), std::move(callback));
}

void NetLogin::loginUserPass(const std::string& user, const std::string& pass, Answer callback) {
    // The user name is part of the digest, so the same password gives different digests for
    // different users.
    const std::string typed = sha1(user + pass);
    Record stored = the<Cache>().getData("user");
    const bool remembered = stored["userName"].text() == user;
    // The account's own password serves only who types none: a wrong one must not let anybody in.
    const std::string digest = remembered && pass.empty() ? stored["password"].text(typed) : typed;
    // Holds copies of its values, as it may run only after the answer to the registration.
    auto login = [user, digest, callback = std::move(callback)] { sendUserPass(user, digest, callback); };
    if (remembered || !the<BuildConfig>().debugcfg.isRegister || the<Session>().canResume()) return login();
    Record args = Record::table({{"userName", user}, {"password", typed}});
    // The login follows whatever the registration answered, and its answer is the one the callback
    // gets. A failed registration is still printed by send().
    send("user.register", onChannel(the<BuildConfig>().CHANNAL, args),
         [login](const Record&, const Record&) { login(); });
}

// The uid goes out as given; the one that signIn() checks is the uid in the reply.
void NetLogin::xiaomiLogin(const std::string& uid, const std::string& session, Answer callback) {
    signIn("user.loginXiaomi",
           onChannel(the<BuildConfig>().CHANNAL, Record::table({{"uid", uid}, {"session", session}})),
           std::move(callback));
}

void NetLogin::ucLogin(const std::string& session, Answer callback) {
    signIn("user.sendloginUc", onChannel(the<BuildConfig>().CHANNAL, Record::table({{"session", session}})),
           std::move(callback));
}

#include "sorvane/link/net/relay_account.h"

#include "sorvane/link/store/data_store.h"

namespace sorvane {
namespace {

constexpr int kReplyMs = 3000;

enum Field { kPassword = 1, kMail = 2, kSerial = 4 };

struct Request {
    SpKind kind;
    int fields;  ///< beside the login
    const char *question;
    const char *success;
};

constexpr Request kRequests[] = {
    {SpKind::CheckAccount, kPassword, "", "Login Ok."},
    {SpKind::CreateAccount, kPassword | kMail, "Create Account :\n%1", "Email sent."},
    {SpKind::RemoveAccount, kPassword, "Remove Account :\n%1", "Email sent."},
    {SpKind::AddSerial, kPassword | kSerial, "Add Serial :\n%1", "Serial number added."},
    {SpKind::RemoveSerial, kPassword | kSerial, "Remove Serial :\n%1", "Serial number removed."},
    {SpKind::PasswordLost, kMail, "Get Password for :\n%1", "Email sent."},
};

constexpr char kInvalidAccount[] = "Invalid login or password.";
/// By the code of the reply, from 1.
const QStringList kFailures = {kInvalidAccount, "Invalid user login.", "Invalid serial number.",
                               "Invalid serial number."};

Request RequestOf(SpKind kind) {
    for (const Request &request : kRequests) {
        if (request.kind == kind) {
            return request;
        }
    }
    return {kind, 0, "", ""};
}

}  // namespace

CRelayAccount::CRelayAccount(const CDataStore &store, CLinks &links) : store(store), links(links) {}

QString CRelayAccount::Complaint(SpKind request) const {
    const Account &account = store.account;
    if (request == SpKind::PasswordLost) {
        if (account.login.isEmpty() && account.mail.isEmpty()) {
            return tr("Invalid login or email.");
        }
    } else if (account.login.isEmpty() || account.password.isEmpty()) {
        return kInvalidAccount;
    } else if (request == SpKind::CreateAccount && !account.mail.contains('@')) {
        return tr("Invalid email.");
    }
    return store.relayAddress.isEmpty() ? tr("No relay server address.") : QString();
}

bool CRelayAccount::Check(SpKind request) {
    const QString complaint = Complaint(request);
    emit statusChanged(complaint);
    return complaint.isEmpty();
}

QString CRelayAccount::Question(SpKind kind) const {
    const Request request = RequestOf(kind);
    const QString question = request.question;
    return question.isEmpty() ? question
                              : question.arg(request.fields & kSerial ? store.PlayedSerial() : store.account.login);
}

void CRelayAccount::Send(SpKind kind, const QString &serial) {
    const int fields = RequestOf(kind).fields;
    QByteArrayList members{SpMember("login", store.account.login)};
    if (fields & kPassword) {
        members << SpMember("pwd", store.account.password);
    }
    if (fields & kMail) {
        members << SpMember("mail", store.account.mail);
    }
    if (fields & kSerial) {
        members << SpMember("serial", serial);
    }
    links.SendToRelay(SpText(kind, SpObject(members)));
    reply.Start(kReplyMs);
}

void CRelayAccount::Advance(int elapsedMs) {
    if (reply.Advance(elapsedMs)) {
        emit statusChanged(tr("Nobody answers at %1.").arg(store.relayAddress));
    }
}

void CRelayAccount::OnReply(const SpMessage &message) {
    const int code = message.content["reply"].toInt(-1);
    if (code >= 0) {
        reply.Stop();
        emit statusChanged(code == 0 ? RequestOf(message.kind).success : kFailures.value(code - 1));
    }
}

}  // namespace sorvane

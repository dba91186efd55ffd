/*
 * Keeps a centred label in step with the relay: each status of the account replaces its text, and
 * the start of a discovery empties it.
 */
#include "sorvane/pages/params/status_label.h"

#include "sorvane/pages/controls/look.h"

namespace sorvane {

CStatusLabel::CStatusLabel(CRemote &remote, QWidget *parent) : QLabel(parent) {
    setAlignment(Qt::AlignCenter);
    setFont(BoldFont(16));
    setWordWrap(true);
    // Ignored keeps a long reply from widening the page; it wraps instead.
    setSizePolicy(QSizePolicy::Ignored, QSizePolicy::Preferred);
    connect(&remote.account, &CRelayAccount::statusChanged, this, &QLabel::setText);
    connect(&remote.discovery, &CDiscovery::starting, this, &QLabel::clear);
}

}  // namespace sorvane

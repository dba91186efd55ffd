#pragma once

#include <QLabel>

#include "sorvane/link/remote.h"

namespace sorvane {

/// What the relay has replied, or why it wasn't asked. A discovery clears it.
class CStatusLabel : public QLabel {
    Q_OBJECT

public:
    CStatusLabel(CRemote &remote, QWidget *parent);
};

}  // namespace sorvane

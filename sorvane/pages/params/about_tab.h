#pragma once

#include <QWidget>

#include "sorvane/link/net/session.h"

namespace sorvane {

/// The program's name and version, and with whom it talks.
class CAboutTab : public QWidget {
    Q_OBJECT

public:
    CAboutTab(const CSession &session, QWidget *parent);
};

}  // namespace sorvane

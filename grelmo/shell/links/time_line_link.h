#pragma once

#include <QObject>

#include "common/midi/time_code_sender.h"

class CDockTimeLineWnd;
class Grelmo;

/// Joins the time line dock to the mapper around it: the time code that is sent, and imports. It belongs to that dock.
class CTimeLineLink : public QObject {
public:
    CTimeLineLink(Grelmo &mapper, CDockTimeLineWnd &dock);

private:
    CTimeCodeSender timeCode;
};

#pragma once

#include <QObject>

#include "common/midi/time_code_sender.h"

class CTimeLineWnd;
class Tarvik;

/// Joins the time line window to the desk around it: time code, remote controls, imports, and the boxes that its video
/// window has to make way for. It belongs to that window.
class CTimeLineLink : public QObject {
    Q_OBJECT

public:
    CTimeLineLink(Tarvik &desk, CTimeLineWnd &window);
    ~CTimeLineLink() override;

private:
    CTimeCodeSender timeCode;
};

#pragma once

#include <QDialog>
#include <optional>
#include <vector>

class CSaSession;
class QButtonGroup;
struct CDeviceRecord;

enum class SaWriteChoice { Config, Memory, InternalCard, Card, ArtNet };

/// Asks where a stand-alone show is to go. What the current interface can't do is disabled.
class CWriteMemoryDlg : public QDialog {
public:
    CWriteMemoryDlg(CSaSession &session, const std::vector<SaWriteChoice> &choices, QWidget *parent);

    SaWriteChoice GetChoice() const;

private:
    QButtonGroup *const radios;
};

/// Whether a program can write to the card that sits in such an interface.
bool TakesCardThroughLink(const CDeviceRecord &record);
/// Proposes the first card or stick that is mounted. Empty when the user cancels.
QString AskCardFolder(QWidget *parent);

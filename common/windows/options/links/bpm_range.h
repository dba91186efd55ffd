#pragma once

#include <QWidget>

class QLineEdit;

/// The lowest and the highest tempo that the user can set.
class CBpmRange : public QWidget {
public:
    /// All three lie in the program's settings.
    CBpmRange(int &minBpm, int &maxBpm, int &bpm);

    /// The smaller number becomes the lowest tempo; equal or missing numbers leave the range as it was. True when it
    /// changed; the tempo lies within it then.
    bool Apply();

private:
    void ShowRange();

    int &minBpm;
    int &maxBpm;
    int &bpm;
    QLineEdit *lowest;
    QLineEdit *highest;
};

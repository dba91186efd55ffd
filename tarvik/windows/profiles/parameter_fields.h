#pragma once

#include <QComboBox>
#include <functional>

class CProfile;
class CTimeEdit;

/// The values that a parameter can be given, in the unit in which profiles store it.
struct ParameterScale {
    enum Kind { None, Frequency, Angle, Percent, Time };  // tenths of Hz, degrees, percent, milliseconds

    Kind kind = None;
    int maximum = 0;
    int step = 1;

    /// "Freq", "Angle" ...
    QString Name() const;

    static ParameterScale OfChannel(int channelType);
    static ParameterScale OfPreset(int presetType);
    static ParameterScale OfGobo(int function);
};

/// One end of a parameter's range: a list of steps, or a time. It tells only of what the user changes, so a value that
/// it can't show stays as it is.
class CParameterField : public QWidget {
public:
    CParameterField(std::function<void(int value)> changed, QWidget *parent);

    void ShowValue(const ParameterScale &newScale, int value);

private:
    ParameterScale scale;
    QComboBox *list;
    CTimeEdit *time;
};

/// The channels of a profile that a parameter can act on; a group of them is one entry.
class CTargetList : public QComboBox {
public:
    /// `changed` gets the position of the channel that the user chooses, -1 for none.
    CTargetList(const CProfile &profile, const std::vector<int> &lackingTypes, std::function<void(int index)> changed,
                QWidget *parent);

    void ShowTarget(int index);
};

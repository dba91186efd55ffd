/*
 * Gives each function of the interface a list of contact codes, laid out by the table kFunctions.
 * The place of a function in that table is also its index in lists and in
 * CSaConfig::contactFunctions, so the three must stay in step. A choice goes through SetCode,
 * which takes the code from its other holders and then emits session.changed; ShowCodes, handed to
 * session.Follow, fills the lists from the configuration.
 */
#include "common/windows/standalone/tabs/sa_device_triggers_tab.h"

#include "common/windows/standalone/sa_form.h"
#include "common/windows/standalone/sa_session.h"

namespace {

struct Function {
    Text word;
    const char *suffix;
    int row, column;
};

// In the order of CSaConfig::contactFunctions.
constexpr Function kFunctions[] = {
    {Text::Dimmer, " -", 1, 0}, {Text::Dimmer, " +", 0, 0}, {Text::Speed, " -", 1, 2}, {Text::Speed, " +", 0, 2},
    {Text::Scene, " -", 1, 4},  {Text::Scene, " +", 0, 4},  {Text::Stop, "", 2, 0},    {Text::Pause, "", 2, 2},
    {Text::Zone, " +", 0, 6},   {Text::Zone, " -", 1, 6},   {Text::Zone, " G", 4, 4},  {Text::Zone, " A", 3, 0},
    {Text::Zone, " B", 4, 0},   {Text::Zone, " C", 3, 2},   {Text::Zone, " D", 4, 2},  {Text::Zone, " E", 3, 4},
    {Text::Blackout, "", 2, 4},
};

constexpr int kListLetters = 6;

// The count always means the first entries of the table: type 12 gets the ten up to "Zone -",
// later types get all, and earlier ones none. New functions therefore belong at the end.
size_t FunctionCount(const DeviceRef &record) {
    constexpr int kFirstType = 12;
    constexpr size_t kFunctionsOfFirstType = 10;
    if (!record || record->typeCode > kFirstType) {
        return std::size(kFunctions);
    }
    return record->typeCode == kFirstType ? kFunctionsOfFirstType : 0;
}

}  // namespace

CSaDeviceTriggersTab::CSaDeviceTriggersTab(CSaSession &edited) : session(edited), codes(new QStringListModel(this)) {
    auto *grid = new QGridLayout;
    grid->setSpacing(6);
    for (const Function &function : kFunctions) {
        auto *list = new QComboBox;
        list->setModel(codes);
        list->setSizeAdjustPolicy(QComboBox::AdjustToMinimumContentsLengthWithIcon);
        list->setMinimumContentsLength(kListLetters);
        // The index is read before push_back, so it is the place this list is about to take.
        Form::OnChosen(list, this, [this, index = lists.size()](int code) { SetCode(index, code); });
        lists.push_back(list);
        const auto caption = [function] { return QString(Translate(function.word) + function.suffix); };
        grid->addWidget(Form::Label(caption), function.row, function.column);
        grid->addWidget(list, function.row, function.column + 1);
    }
    SaForm::Centre(this, grid);
    session.Follow(this, [this] { ShowCodes(); });
}

void CSaDeviceTriggersTab::SetCode(size_t function, int code) {
    auto &functions = session.devices.Config().contactFunctions;
    // The old holder has to be cleared before the code is assigned, or the new one would be
    // cleared too. If function 2 has code 5 and function 7 gets it, function 2 falls to 0, which
    // means none.
    std::replace(functions.begin(), functions.end(), quint8(code), quint8(0));
    functions[function] = quint8(code);
    // Codes count from 1 here, but contacts of scenes from 0: code 5 is contact 4.
    session.scenes.FreeContact(code - 1);
    emit session.changed();
}

void CSaDeviceTriggersTab::ShowCodes() {
    CSaDevices &devices = session.devices;
    // The model has one row more than there are codes. New strings reset it for all lists and drop
    // their choices, so this comes before the loop that sets them.
    if (codes->rowCount() != devices.ContactCodes() + 1) {
        codes->setStringList(SaForm::ContactItems(devices.ContactCodes()));
    }
    const size_t count = devices.IsEditable() ? FunctionCount(devices.Current()) : 0;
    for (size_t i = 0; i < lists.size(); ++i) {
        SaForm::Show(lists[i], i < count, devices.Config().contactFunctions[i]);
    }
}

/*
 * Runs the dialog that makes a new matrix or replaces an existing one: tabs hold alternative patch
 * pages, and one head above them sets name, start, size and profile for the page in front. Changes
 * in the head go to that page, and the signals of the pages bring their own changes back to the
 * head. For each page a set of drafts made by the dialog itself is kept, which tells the user's
 * work from mere defaults when tabs are chosen or the window closes. Accepting takes the result of
 * the current page, checks it against the rest of the rig and leaves it in result.
 */
#include "grelmo/windows/patch/dmx_patch_dlg.h"

#include <QGridLayout>
#include <QKeyEvent>
#include <QLabel>
#include <QLineEdit>
#include <QTabWidget>

#include "common/base/texts.h"
#include "common/profiles/profile.h"
#include "common/widgets/bars/dialog_buttons.h"
#include "common/widgets/message_box.h"
#include "common/widgets/modal_boxes.h"
#include "common/widgets/program/end_signals.h"
#include "grelmo/patch/patch_result.h"
#include "grelmo/project/file/sections.h"
#include "grelmo/project/file/stored_text.h"
#include "grelmo/widgets/buttons/icon_buttons.h"
#include "grelmo/widgets/entries/number_entries.h"
#include "grelmo/windows/patch/custom/custom_patch_wnd.h"
#include "grelmo/windows/patch/easy/3d_patch_wnd.h"
#include "grelmo/windows/patch/parts/patch_controls.h"
#include "grelmo/windows/patch/parts/profile_chooser.h"
#include "grelmo/windows/patch/parts/universes_clr_ctrl.h"
#include "grelmo/windows/patch/strips/strip_patch_wnd.h"

namespace {

constexpr QSize kDialogSize(1320, 880);
constexpr CellCount kEasySize{10, 10}, kCustomSize{25, 26};
constexpr QSize kStripsSize(80, 56);

/// As files have it.
QByteArray Written(const CPatchPage &page) {
    // Empty pages all compare equal, whatever their size or start.
    if (page.IsEmpty()) {
        return {};
    }
    ProjectContent drawn;
    drawn.layout = page.Draft();
    return StoredText([&drawn](CProjectXml &file) { WriteMatrices(file, drawn); });
}

}  // namespace

// A null matrix means a new one: it starts at the first free channel, and OnStartChanged lets it
// go no lower. An existing matrix may move down to channel 0.
CDmxPatchDlg::CDmxPatchDlg(const CMatrixLayout &layout, const CMatrix *matrix, CUniverseStore &universes,
                           QWidget *parent)
    : QDialog(parent,
              Qt::CustomizeWindowHint | Qt::WindowTitleHint | Qt::WindowMaximizeButtonHint | Qt::WindowCloseButtonHint),
      isVolumeProject(layout.is3D),
      hasDepth(layout.is3D || layout.matrices.IsEmpty()),
      firstFreeChannel(matrix ? 0 : FirstFreeChannel(layout)),
      otherPixels(PixelsBeside(layout, matrix)),
      rig(layout),
      replaced(matrix),
      output(universes),
      profile(matrix ? matrix->profile : LoadPixelProfile(GenericProfilePath(0))),
      name(new QLineEdit(matrix ? matrix->name : "Matrix", this)),
      tabs(new QTabWidget(this)),
      universeColors(new CUniversesClrCtrl(this)) {
    setWindowTitle(Translate(Text::Patch));
    matrix ? AddPageOf(layout, *matrix) : AddNewPages(layout.matrices.IsEmpty());
    // Must be set before MakeHead, which reads the start of the page.
    page = static_cast<CPatchPage *>(tabs->currentWidget());
    output.firstUniverse = page->Start() / kUniverseChannels;

    auto *buttons = new CCustomButtonBox(kOkButton | kCancelButton, {}, this);
    auto *grid = new QGridLayout(this);
    grid->setContentsMargins(20, 20, 20, 10);
    grid->setHorizontalSpacing(20);
    grid->setVerticalSpacing(10);
    grid->addLayout(MakeHead(), 0, 0, 1, 2);
    grid->addWidget(tabs, 1, 0, 2, 1);
    grid->addWidget(universeColors, 2, 1);
    grid->addWidget(buttons, 3, 0, 1, 2);
    grid->setRowMinimumHeight(1, 13);  // level with the pages, below their tabs
    grid->setRowStretch(2, 1);
    tabs->setFocusProxy(nullptr);  // its place in the order can be behind a page, which would lead back to its tab
    tabs->setFocusPolicy(Qt::NoFocus);
    SetTabOrderOf({name, start, columns, rows, stages, applySize, profiles, tabs, universeColors, buttons});
    ShowSize();
    for (int tab = 0; tab < tabs->count(); ++tab) {
        const auto *made = static_cast<CPatchPage *>(tabs->widget(tab));
        // The first known draft of each page; as long as a page still writes the same, it holds no
        // work.
        untouched[made] << Written(*made);
    }
    headBefore = Head();
    resize(kDialogSize);
    name->setFocus();

    // Connected after the tabs are filled, since adding the first one already changes the current
    // index, and OnTabChanged needs the finished head.
    connect(tabs, &QTabWidget::currentChanged, this, &CDmxPatchDlg::OnTabChanged);
    connect(universeColors->area, &CUniversesClrArea::universePressed, this, [this](int universe) {
        output.ToggleUniverse(universe);
        page->ShowHighlights();
    });
    connect(buttons->okButton, &QPushButton::clicked, this, &QDialog::accept);
    connect(buttons->cancelButton, &QPushButton::clicked, this, &CDmxPatchDlg::Leave);
}

CDmxPatchDlg::~CDmxPatchDlg() {
    // The pages use the output, and a field reports when it loses the keyboard.
    start->disconnect(this);
    tabs->disconnect(this);
    // As a child widget it would otherwise live until the base class destructor, when the member
    // output is already gone.
    delete tabs;
}

void CDmxPatchDlg::AddPage(CPatchPage *added, const QString &title) {
    tabs->addTab(added, title);
    // The handlers use fields that MakeHead creates later. Connecting after the page is built
    // keeps signals from its constructor away from them.
    connect(added, &CPatchPage::sizeChanged, this, &CDmxPatchDlg::ShowSize);
    connect(added, &CPatchPage::profileChanged, this, [this, added] {
        profile = added->Profile();
        profiles->ShowProfile(*profile);
    });
    connect(added, &CPatchPage::startChanged, this, [this, added] { ShowStart(added->Start()); });
}

void CDmxPatchDlg::AddNewPages(bool isNewProject) {
    const int channels = ChannelsOf(*profile);
    Wiring wiring{kEasySize.columns, kEasySize.rows, 1, firstFreeChannel};
    wiring.channels = channels;
    // Keeps a pixel from being split between universes: with 3 channels in a universe of 512, 170
    // pixels fit and the last address, counted from 0, is 170 * 3 - 1 = 509. As the divisor,
    // channels must not be 0.
    wiring.lastAddress = kUniverseChannels / channels * channels - 1;
    wiring.jumpUniverse = true;
    AddPage(new C3DPatchWnd(profile, wiring, isNewProject, output), Translate(Text::EasyPatch));
    AddPage(new CCustomPatchWnd({kCustomSize, firstFreeChannel, profile}, {}, output), Translate(Text::CustomPatch));
    AddPage(new CStripPatchWnd({kStripsSize, firstFreeChannel, profile}, output), Translate(Text::StripsPatch));
}

void CDmxPatchDlg::AddPageOf(const CMatrixLayout &layout, const CMatrix &matrix) {
    // An existing matrix gets just the page of its kind, so there is a single tab; FollowHead
    // relies on that.
    if (matrix.patchKind == PatchKind::Custom) {
        const QString background = matrix.hasBackground ? matrix.backgroundFile : QString();
        AddPage(new CCustomPatchWnd(LoadCustomPatch(layout, matrix), background, output), Translate(Text::CustomPatch));
    } else if (matrix.patchKind == PatchKind::Strips && !layout.is3D) {
        AddPage(new CStripPatchWnd(LoadStrips(layout, matrix), output), Translate(Text::StripsPatch));
    } else {
        // Strips in a 3D layout end up here too.
        AddPage(new C3DPatchWnd(profile, LoadWiring(layout, matrix), false, output), Translate(Text::EasyPatch));
    }
}

QLayout *CDmxPatchDlg::MakeHead() {
    auto *keyboard = new CKeyBoardButton(false, this);
    name->setFixedHeight(32);
    name->setMinimumWidth(160);
    name->setAlignment(Qt::AlignCenter);
    start = new CChannelFields(page->Start(), firstFreeChannel / kUniverseChannels);
    start->setObjectName("start");
    applySize = new CIconButton(Icon32::Ok, this);
    applySize->setToolTip(Translate(Text::Apply));
    QSizePolicy keepsPlace = applySize->sizePolicy();
    // Hiding the button on the easy page would otherwise shift the rest of the head.
    keepsPlace.setRetainSizeWhenHidden(true);
    applySize->setSizePolicy(keepsPlace);
    profiles = new CProfileChooser(this);
    profiles->ShowProfile(*profile);

    auto *sizes = new QHBoxLayout;
    // The three members aren't set yet, so the list holds their addresses and the loop fills them
    // in.
    for (const auto &[spin, axis] : {std::pair{&columns, Axis::X}, {&rows, Axis::Y}, {&stages, Axis::Z}}) {
        if (axis != Axis::X) {
            sizes->addWidget(NewTimesLabel());
        }
        sizes->addWidget(*spin = NewAxisSpin(axis, kLongestPatchSide, false), 1);
        connect(*spin, &CSpinButtonCtrl::valueChanged, this, [this] {
            // The easy page follows each step of a spin at once; the others wait for the apply
            // button, which is visible for them.
            if (IsEasy()) {
                ApplySize();
            }
        });
    }
    auto *head = new QGridLayout;
    head->setSpacing(10);
    head->addWidget(keyboard, 0, 0);
    head->addWidget(name, 0, 1);
    head->addWidget(start, 0, 2);
    head->addWidget(NewIconLabel(Icon32::ViewXY), 1, 0);
    head->addLayout(sizes, 1, 1, 1, 2);
    head->addWidget(applySize, 1, 3);
    head->addWidget(profiles, 0, 5, 2, 1);
    head->setColumnStretch(1, 1);
    head->setColumnStretch(4, 1);

    connect(keyboard, &QPushButton::pressed, this, [this] {
        name->selectAll();
        name->setFocus();
    });
    connect(start, &CChannelFields::changed, this, &CDmxPatchDlg::OnStartChanged);
    connect(applySize, &QPushButton::clicked, this, [this] {
        ApplySize();
        // Reads the size back, so the spins show what the page has really taken.
        ShowSize();
    });
    connect(profiles, &CProfileChooser::chosen, this, &CDmxPatchDlg::OnProfileChosen);
    return head;
}

bool CDmxPatchDlg::IsEasy() const {
    return dynamic_cast<C3DPatchWnd *>(page);
}

QStringList CDmxPatchDlg::Head() const {
    return {name->text(), QString::number(start->Channel()), profile->fixtPath, QString::number(profile->currentMode)};
}

void CDmxPatchDlg::FollowHead(const std::function<void()> &change) {
    // Asked before the change, as the draft differs afterwards in any case. With a single tab an
    // existing matrix is being edited, and a change in the head then counts as work.
    const bool hadWork = tabs->count() == 1 || !untouched[page].contains(Written(*page));
    change();
    if (!hadWork) {
        // The new draft joins the old ones instead of replacing them, so a start that is changed
        // and set back is still recognised as untouched.
        untouched[page] << Written(*page);
    }
}

QVector<int> CDmxPatchDlg::TabsWithWork() const {
    QVector<int> found;
    for (int tab = 0; tab < tabs->count(); ++tab) {
        const auto *drawn = static_cast<CPatchPage *>(tabs->widget(tab));
        // A page that the user has emptied isn't work either, although its empty text may be
        // missing from the set.
        if (!drawn->IsEmpty() && !untouched[drawn].contains(Written(*drawn))) {
            found << tab;
        }
    }
    return found;
}

bool CDmxPatchDlg::IsChanged() const {
    // A new name, start or profile alone counts only if the current page has something to keep it
    // with.
    return !TabsWithWork().isEmpty() || (!page->IsEmpty() && Head() != headBefore);
}

// Brings the tab with work to the front and asks only if there are several. False means that the
// user picked none of them; without any work the current tab stays and the answer is true.
bool CDmxPatchDlg::ShowWork() {
    const QVector<int> found = TabsWithWork();
    if (found.size() > 1) {
        CMessageBox box(QMessageBox::Question, windowTitle(), Translate(Text::SeveralPatchesDrawn), QMessageBox::Cancel,
                        this);
        QHash<QAbstractButton *, int> answers;
        for (const int tab : found) {
            answers[box.addButton(tabs->tabText(tab), QMessageBox::ActionRole)] = tab;
        }
        box.setDefaultButton(QMessageBox::Cancel);
        // A rescue can't depend on an answer: the current tab is taken if it has work, else the
        // first that does.
        if (box.Run() == QMessageBox::NoButton && IsRescuing()) {
            tabs->setCurrentIndex(found.contains(tabs->currentIndex()) ? tabs->currentIndex() : found.first());
            return true;
        }
        // Cancel isn't in the table, so the current tab stays and the next line returns false.
        tabs->setCurrentIndex(answers.value(box.clickedButton(), tabs->currentIndex()));
        return answers.contains(box.clickedButton());
    }
    if (!found.isEmpty()) {
        tabs->setCurrentIndex(found.first());
    }
    return true;
}

// Reached from the cancel button and from accepting an empty page; rejects only if closing is
// allowed.
void CDmxPatchDlg::Leave() {
    if (copy.MayClose()) {
        reject();
    }
}

bool CDmxPatchDlg::Keep() {
    if (ShowWork()) {
        accept();
    }
    // A successful accept hides the dialog. If it is still visible, the choice was cancelled or
    // accept broke off.
    return !isVisible();
}

void CDmxPatchDlg::ShowSize() {
    const CellCount size = page->Size();
    columns->SetValue(size.columns);
    rows->SetValue(size.rows);
    stages->SetValue(size.stages);
    // Depth stays locked for strips, and in a flat project that already has matrices.
    stages->setEnabled(hasDepth && !dynamic_cast<CStripPatchWnd *>(page));
    applySize->setVisible(!IsEasy());
}

void CDmxPatchDlg::ApplySize() {
    page->SetSize({columns->GetValue(), rows->GetValue(), stages->GetValue()});
}

void CDmxPatchDlg::OnTabChanged() {
    // Here page is still the one being left: its test ends and its highlights go before the
    // pointer moves on.
    page->EndTests();
    output.ClearUniverses();
    universeColors->area->ClearMarks();
    page->ShowHighlights();

    page = static_cast<CPatchPage *>(tabs->currentWidget());
    ShowSize();
    // The new page may still have another profile and start. Both are passed on through
    // FollowHead, so merely visiting a tab doesn't count as work.
    OnProfileChosen(profile);
    FollowHead([this] { page->SetStart(start->Channel()); });
}

void CDmxPatchDlg::OnStartChanged(int channel) {
    // With the first free channel at 30, an entry of 10 becomes 30, and ShowStart writes that back
    // into the field.
    ShowStart(std::max(channel, firstFreeChannel));
    FollowHead([this] { page->SetStart(start->Channel()); });
}

// Also serves startChanged of the pages, so it must not call SetStart on a page itself; that is
// left to the callers.
void CDmxPatchDlg::ShowStart(int channel) {
    start->SetChannel(channel);
    output.firstUniverse = channel / kUniverseChannels;
}

void CDmxPatchDlg::OnProfileChosen(const PixelProfile &chosen) {
    // A page that refuses it keeps its own; the others don't follow that.
    bool isTaken = false;
    FollowHead([&] { isTaken = page->SetProfile(chosen); });
    if (isTaken) {
        profile = page->Profile();
    }
    // After a refusal this sets the chooser back to the profile of the page, while the member
    // profile keeps the earlier one to offer to the next tab.
    profiles->ShowProfile(*page->Profile());
}

void CDmxPatchDlg::keyPressEvent(QKeyEvent *event) {
    // In the other fields Return only ends the entry.
    if (event->key() == Qt::Key_Return && name->hasFocus()) {
        accept();
    } else {
        QDialog::keyPressEvent(event);
    }
}

void CDmxPatchDlg::accept() {
    name->setFocus();  // a number that is being typed counts
    page->EndTests();
    if (page->IsEmpty()) {
        return Leave();  // another tab may hold a patch
    }
    std::optional<CMatrixLayout> made = page->MakeResult(isVolumeProject);
    if (!made) {
        return;
    }
    // The pixels beside the replaced matrix count too. This limit is final, whereas shared
    // channels below are a question the user can agree to.
    if (!HasRoomFor(*made, otherPixels)) {
        WarnOfTooManyPixels(this);
        return;
    }
    if (const QStringList others = MatricesInTheWay(*made, rig, replaced);
        !others.isEmpty() &&
        !AskToGoOn(this, Translate(Text::Warning), NameThings(Translate(Text::TakesChannelsOf), others))) {
        return;
    }
    result = std::move(*made);
    // A result can hold several matrices, and they all get the same name.
    for (const auto &matrix : result.matrices) {
        matrix->name = name->text();
    }
    // Comes after the last check, so an accept that breaks off leaves the output running for
    // further work.
    output.End();
    QDialog::accept();
}

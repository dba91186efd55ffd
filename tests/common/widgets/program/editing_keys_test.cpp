/*
 * Checks which pane receives Delete and Ctrl+C when several offer actions for them. CWorkplace
 * puts the panes in one window, and each action adds its name to a list; Press() clears that list,
 * sends both keys and returns what ran. Clicks move the keys from pane to pane, so the
 * expectations build on the clicks before them.
 */
#include "common/widgets/program/editing_keys.h"

#include <gtest/gtest.h>

#include <QDialog>
#include <QLineEdit>
#include <QTableWidget>
#include <QTest>
#include <QVBoxLayout>

namespace {

/// A window with a plan, a list that has keys of its own in Qt, something without any use for them, and a field.
class CWorkplace : public QWidget {
public:
    CWorkplace() {
        auto *column = new QVBoxLayout(this);
        for (QWidget *pane : std::initializer_list<QWidget *>{&plan, &list, &elsewhere, &field}) {
            pane->setMinimumSize(100, 30);
            column->addWidget(pane);
        }
        Offer(plan, "plan");
        Offer(list, "list");
        show();
        activateWindow();
    }

    void Offer(QWidget &pane, const QString &name, EditingPane kind = EditingPane::Plain) {
        OfferEditingKeys(pane,
                         {{EditingKey::Remove, [this, name] { done += name + " removes"; }},
                          {EditingKey::Copy, [this, name] { done += name + " copies"; }}},
                         kind);
    }
    /// What happens at Delete and Ctrl+C.
    QString Press() {
        done.clear();
        // Real keys go to the widget with the focus, or to the active window when none has it.
        QWidget *focus = QApplication::focusWidget() ? QApplication::focusWidget() : QApplication::activeWindow();
        QTest::keyClick(focus, Qt::Key_Delete);
        QTest::keyClick(focus, Qt::Key_C, Qt::ControlModifier);
        return done.join(", ");
    }

    QWidget plan, elsewhere;
    QTableWidget list{2, 2};
    QLineEdit field{"text"};
    QStringList done;
};

void Click(QWidget &widget) {
    QTest::mouseClick(&widget, Qt::LeftButton);
}

}  // namespace

TEST(EditingKeys, BelongToThePaneThatWasClickedLast) {
    CWorkplace place;
    ASSERT_TRUE(QTest::qWaitForWindowActive(&place));
    EXPECT_EQ(place.Press(), "");
    Click(place.plan);
    EXPECT_EQ(place.Press(), "plan removes, plan copies");
    // Clicks on a table arrive at its viewport, a child of the pane that offers the keys.
    Click(*place.list.viewport());
    EXPECT_EQ(place.Press(), "list removes, list copies");

    Click(place.plan);
    Click(place.field);
    EXPECT_EQ(place.Press(), "") << "they belong to the text";
    Click(place.plan);
    Click(place.elsewhere);
    EXPECT_EQ(place.Press(), "") << "the plan once had a click, that's all";

    Click(place.plan);
    WithdrawEditingKeys(place.plan);
    EXPECT_EQ(place.Press(), "");
}

TEST(EditingKeys, AnOpenEditorKeepsThemFromWhatLiesBehindIt) {
    CWorkplace place;
    ASSERT_TRUE(QTest::qWaitForWindowActive(&place));
    Click(place.plan);
    // Children made after their parent was shown stay hidden until show(), so neither editor
    // counts yet.
    QWidget editor(&place), front(&place);
    place.Offer(editor, "editor", EditingPane::Editor);
    // Offers nothing itself, but as an open editor in front it must still keep the keys from the
    // one behind.
    OfferEditingKeys(front, {}, EditingPane::Editor);
    editor.show();
    EXPECT_EQ(place.Press(), "editor removes, editor copies");
    Click(place.plan);
    EXPECT_EQ(place.Press(), "plan removes, plan copies");
    // An open editor gets the keys back when the click lands on a pane without any.
    Click(place.elsewhere);
    EXPECT_EQ(place.Press(), "editor removes, editor copies") << "it works with this one's values";
    front.show();
    EXPECT_EQ(place.Press(), "");
    front.hide();
    editor.hide();
    Click(place.elsewhere);
    EXPECT_EQ(place.Press(), "");

    Click(place.plan);
    QDialog question(&place);
    question.setModal(true);
    question.show();
    ASSERT_TRUE(QTest::qWaitForWindowActive(&question));
    EXPECT_EQ(place.Press(), "");
    // A click in the modal dialog must not take the keys from the plan, which has them again
    // afterwards.
    Click(question);
    question.hide();
    ASSERT_TRUE(QTest::qWaitForWindowActive(&place));
    EXPECT_EQ(place.Press(), "plan removes, plan copies");
}

/*
 * Answers the windows that hold up a test from a queue of expectations. The Watcher sees the Show
 * events of the application, waits for a turn of the event loop and hands a dialog or menu that
 * blocks to answer(), which takes the first entry and runs its function. The expect functions end
 * in expectWindow(), which only appends, so a test has to call them before the action that opens
 * the window. The queue and the lists of what was seen are shared by the whole process and emptied
 * after each test.
 */
#include "tests/support/Dialogs.h"

#include <QAbstractButton>
#include <QApplication>
#include <QFileDialog>
#include <QKeyEvent>
#include <QLineEdit>
#include <QListView>
#include <QMenu>
#include <QPointer>
#include <QProgressDialog>
#include <QThread>
#include <QTimer>
#include <gtest/gtest.h>

#include <deque>

namespace {

struct Expected
{
    std::string what;
    std::function<bool(QWidget &)> answer;
};

std::deque<Expected> script;
QStringList seenMessages, seenProposals;

QString withoutMnemonic(QString text)
{
    return text.remove('&');
}

std::string describe(const QWidget &window)
{
    QString text = QString("%1 \"%2\"").arg(window.metaObject()->className(), window.windowTitle());
    if (const auto *box = qobject_cast<const QMessageBox *>(&window))
        text += ": " + box->text();
    return text.toStdString();
}

// Closing matters as much as reporting: the code that opened the window is stuck in its event loop
// until then. A menu has no reject(), hence close().
void fail(QWidget &window, const std::string &fault)
{
    ADD_FAILURE() << fault;
    if (auto *dialog = qobject_cast<QDialog *>(&window))
        dialog->reject();
    else
        window.close();
}

/// Else the test would wait for it until its time is up.
void expectClosed(QWidget &window, const std::string &what)
{
    // Later: some close only when their button's event has come to its end.
    QTimer::singleShot(0, &window, [&window, what] {
        if (window.isVisible())
            fail(window, "The answer has left it open: " + what + ", " + describe(window));
    });
}

void answer(QWidget &window)
{
    if (const auto *box = qobject_cast<QMessageBox *>(&window))
        seenMessages += box->text();
    // Noted before the answer runs, so this is the name the program proposed and not the one the
    // test types. Without a selection it is an empty text.
    if (const auto *files = qobject_cast<QFileDialog *>(&window))
        seenProposals += QFileInfo(files->selectedFiles().value(0)).fileName();

    std::string expected = "none";
    if (!script.empty()) {
        const Expected next = std::move(script.front()); // its answer may bring up the next one
        script.pop_front();
        // The answer may delete the window. The pointer is then null, and the reference is not
        // touched again.
        const QPointer<QWidget> answered(&window);
        if (next.answer(window)) {
            if (answered && answered->isVisible())
                expectClosed(window, next.what);
            return;
        }
        // A refused entry is already out of the queue, so one wrong window uses up one
        // expectation, and the next window meets the entry after it.
        expected = next.what;
    }
    fail(window, "Unexpected " + describe(window) + "; expected: " + expected);
}

class Watcher : public QObject, public testing::EmptyTestEventListener
{
    bool eventFilter(QObject *object, QEvent *event) override
    {
        if (event->type() != QEvent::Show || event->spontaneous()
            || qobject_cast<QProgressDialog *>(object)
            || !(qobject_cast<QDialog *>(object) || qobject_cast<QMenu *>(object)))
            return false;
        // One that is merely shown is the test's to use; one that waits has an event loop.
        auto *window = static_cast<QWidget *>(object);
        // exec() shows the window first and starts its own loop afterwards. Shown at level 1, a
        // waiting dialog has raised the level to 2 when the timer fires; after a plain show() it
        // is still 1.
        const int level = thread()->loopLevel();
        // The window is the timer's context, so nothing is called if it is gone by then.
        QTimer::singleShot(0, window, [window, level] {
            const bool waits = window->isModal() || window->windowType() == Qt::Popup;
            if (waits && window->isVisible() && window->thread()->loopLevel() > level)
                answer(*window);
        });
        return false;
    }

    void OnTestEnd(const testing::TestInfo &) override
    {
        // Emptying the queue here keeps the leftovers of one test from answering windows in the
        // next.
        for (const Expected &missed : std::exchange(script, {}))
            ADD_FAILURE() << "This has not come: " << missed.what;
        seenMessages.clear();
        seenProposals.clear();
    }
};

void expectBox(const QString &text, std::function<QAbstractButton *(QMessageBox &)> findButton)
{
    Dialogs::expectWindow("the message " + text.toStdString(), [=](QWidget &window) {
        auto *box = qobject_cast<QMessageBox *>(&window);
        // A window of another class, another text or a missing button all give null, which
        // answer() reports as unexpected.
        QAbstractButton *button = box && box->text().contains(text) ? findButton(*box) : nullptr;
        if (button)
            button->click();
        return button != nullptr;
    });
}

} // namespace

void Dialogs::expectMessage(const QString &text, QMessageBox::StandardButton button)
{
    expectBox(text, [button](QMessageBox &box) {
        // When no button is named and the box has several, box.button() finds none and the
        // expectation fails, so a test can't pass by a chance choice.
        const bool takesTheOnlyOne = button == QMessageBox::NoButton && box.buttons().size() == 1;
        return takesTheOnlyOne ? box.buttons().first() : box.button(button);
    });
}

void Dialogs::expectMessage(const QString &text, const QString &button)
{
    expectBox(text, [button](QMessageBox &box) -> QAbstractButton * {
        for (QAbstractButton *candidate : box.buttons()) {
            if (withoutMnemonic(candidate->text()) == withoutMnemonic(button))
                return candidate;
        }
        return nullptr;
    });
}

void Dialogs::expectFile(const QString &name, const QString &filter)
{
    expect<QFileDialog>([=](QFileDialog &files) {
        if (name.isEmpty())
            return files.reject();
        if (!filter.isEmpty())
            files.selectNameFilter(filter);
        enterFile(files, name);
    });
}

void Dialogs::enterFile(QFileDialog &files, const QString &name)
{
    files.findChild<QListView *>("listView")->clearSelection(); // as typing does
    files.findChild<QLineEdit *>("fileNameEdit")->setText(name);
    // accept() is protected in QFileDialog but public in QDialog; being virtual, it still runs the
    // file dialog's own checks.
    static_cast<QDialog &>(files).accept();
    // Those checks can leave the dialog open, for example when the file has to exist and does not.
    // Rejecting it lets the test go on.
    if (files.isVisible()) {
        ADD_FAILURE() << "The file dialog does not take " << name.toStdString();
        files.reject();
    }
}

void Dialogs::expectMenu(const QString &entry)
{
    expectWindow("a menu with " + entry.toStdString(), [entry](QWidget &window) {
        auto *menu = qobject_cast<QMenu *>(&window);
        for (QAction *action : menu ? menu->actions() : QList<QAction *>()) {
            if (action->isEnabled() && withoutMnemonic(action->text()) == withoutMnemonic(entry)) {
                // The key acts on the active entry, so this has to come before it. The menu then
                // closes and triggers the action as it does for a user.
                menu->setActiveAction(action);
                QKeyEvent press(QEvent::KeyPress, Qt::Key_Return, {});
                QCoreApplication::sendEvent(menu, &press);
                return true;
            }
        }
        return false;
    });
}

void Dialogs::expectWindow(const std::string &what, std::function<bool(QWidget &)> answer)
{
    script.push_back({what, std::move(answer)});
}

const QStringList &Dialogs::messages()
{
    return seenMessages;
}

const QStringList &Dialogs::proposedFiles()
{
    return seenProposals;
}

void Dialogs::watch()
{
    // enterFile() looks for child widgets by name, which only the toolkit's own file dialog has.
    QCoreApplication::setAttribute(Qt::AA_DontUseNativeDialogs);
    auto *watcher = new Watcher;
    qApp->installEventFilter(watcher);
    testing::UnitTest::GetInstance()->listeners().Append(watcher); // which owns it
}

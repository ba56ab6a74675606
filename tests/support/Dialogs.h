#pragma once

#include <QMessageBox>
#include <QStringList>

#include <functional>

class QFileDialog;
class QMenu;

/// What the user does with the dialogs and menus that will wait for him, in their order. Any other
/// one is closed at once and fails the test, and so does an expected one that has not come when
/// the test ends.
///
///     Dialogs::expectFile("karte.bmp");
///     Dialogs::expectMessage("überschreiben", QMessageBox::Yes);
///     window.slotSave();
namespace Dialogs {

/// A message box whose text contains \a text; \a button is clicked, or else its only one.
void expectMessage(const QString &text, QMessageBox::StandardButton button = QMessageBox::NoButton);
/// The same with the button that has this label, "&" aside.
void expectMessage(const QString &text, const QString &button);
/// A file dialog, in which \a filter is chosen and \a name typed. No name: it is cancelled.
void expectFile(const QString &name, const QString &filter = {});
/// Types \a name into a file dialog that is open, and accepts it.
void enterFile(QFileDialog &files, const QString &name);
/// A pop-up menu, in which the entry with this text is chosen, "&" aside.
void expectMenu(const QString &entry);

/// Any window that waits; \a answer has to close it. False: it is not the expected one.
void expectWindow(const std::string &what, std::function<bool(QWidget &)> answer);
/// A dialog of this class; \a answer has to close it.
template <class Dialog>
void expect(std::function<void(Dialog &)> answer)
{
    expectWindow(Dialog::staticMetaObject.className(), [answer](QWidget &window) {
        auto *dialog = dynamic_cast<Dialog *>(&window);
        if (dialog)
            answer(*dialog);
        return dialog != nullptr;
    });
}

/// In this test so far: the texts of the message boxes, the names that file dialogs proposed.
const QStringList &messages();
const QStringList &proposedFiles();

/// Called once, before the first test.
void watch();

} // namespace Dialogs

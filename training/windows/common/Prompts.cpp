/*
 * Asks and warns in modal boxes that obey the mouse, the keyboard and the four panel buttons. The
 * static functions build a PanelMessageBox for a single question, and its run() blocks until the
 * box ends. What comes back is the standard button that was clicked, which they turn into their
 * own answer.
 */
#include "training/windows/common/Prompts.h"

#include "training/plugin/KeyMapperExecuter.h"

#include <QMessageBox>
#include <QPushButton>

namespace {

using Buttons = std::vector<std::pair<QMessageBox::StandardButton, QString>>;

class PanelMessageBox : public QMessageBox
{
public:
    PanelMessageBox(QWidget *parent, Icon icon, const QString &text)
        : QMessageBox(icon, "TrailMotion", text, NoButton, parent)
    {
        setTextFormat(Qt::PlainText);
        m_executer.onRelease(1, [this] { focusPreviousChild(); });
        m_executer.onRelease(2, [this] { reject(); });
        m_executer.onRelease(3, [this] { focusNextChild(); });
        // Applies the button that has the focus; when the focus is on something else, the default
        // one is clicked.
        m_executer.onRelease(4, [this] {
            auto *chosen = qobject_cast<QPushButton *>(focusWidget());
            (chosen ? chosen : defaultButton())->click();
        });
    }

    /// The buttons have our own words: the host may have loaded no translation of the toolkit's.
    StandardButton run(const Buttons &buttons, StandardButton usual)
    {
        for (const auto &[button, label] : buttons)
            addButton(button)->setText(label);
        // Has to follow the loop, as a standard button can become the default one when it is
        // already in the box.
        setDefaultButton(usual);
        m_executer.activate();
        m_executer.setKeyHints(KeyHint::Up, KeyHint::Back, KeyHint::Down, KeyHint::Apply);
        exec();
        // Panel button 2 ends the box through reject() without a click. clickedButton() is then
        // null and the result NoButton, which confirm() takes as no and ask() as Cancel.
        return standardButton(clickedButton());
    }

private:
    KeyMapperExecuter m_executer{this};
};

} // namespace

void Prompts::warn(QWidget *parent, const QString &text)
{
    PanelMessageBox(parent, QMessageBox::Warning, text)
        .run({{QMessageBox::Ok, tr("OK")}}, QMessageBox::Ok);
}

bool Prompts::confirm(QWidget *parent, const QString &text)
{
    const Buttons buttons{{QMessageBox::Yes, tr("&Ja")}, {QMessageBox::No, tr("&Nein")}};
    return PanelMessageBox(parent, QMessageBox::Question, text).run(buttons, QMessageBox::No)
           == QMessageBox::Yes;
}

Prompts::Answer Prompts::ask(QWidget *parent, const QString &text)
{
    const Buttons buttons{{QMessageBox::Yes, tr("&Ja")},
                          {QMessageBox::No, tr("&Nein")},
                          {QMessageBox::Cancel, tr("Abbruch")}};
    const auto button =
        PanelMessageBox(parent, QMessageBox::Question, text).run(buttons, QMessageBox::Yes);
    return button == QMessageBox::Yes ? Yes : button == QMessageBox::No ? No : Cancel;
}

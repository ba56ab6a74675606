#pragma once

#include "training/plugin/KeyMapperExecuter.h"

#include <QDialog>

/// A dialog that can be worked from the saddle. It comes up in the middle of its parent's window
/// and has the panel buttons for as long as it is shown, however it was opened and is closed:
/// 1 and 3 move the selection, 2 closes, 4 accepts. Buttons act when they are released.
class VelmontDialog : public QDialog
{
    Q_OBJECT

public:
    explicit VelmontDialog(QWidget *parent = nullptr, Qt::WindowFlags flags = {});

    void setVisible(bool visible) override;

protected:
    /// What the four buttons show while this dialog has them: KeyHint codes.
    void setKeyHints(int hint1, int hint2, int hint3, int hint4);
    KeyMapperExecuter &executer() { return m_executer; }

    /// Moves the current entry of the tree that has the focus, or else of the first one,
    /// by -1 or 1; in a dialog without any the focus.
    virtual void moveSelection(int step);

protected slots:
    virtual void keyButton1(bool press);
    virtual void keyButton2(bool press);
    virtual void keyButton3(bool press);
    virtual void keyButton4(bool press);

private:
    KeyMapperExecuter m_executer{this};
    std::array<int, 4> m_hints{KeyHint::Up, KeyHint::Back, KeyHint::Down, KeyHint::Apply};
};

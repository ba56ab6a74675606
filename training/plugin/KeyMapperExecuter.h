#pragma once

#include <QObject>
#include <QPointer>
#include <array>
#include <cstdint>
#include <functional>

/// The sign that the device status panel shows on a button.
namespace KeyHint {
enum Code {
    None = 0,
    Back = 1,
    Menu = 2,
    Plus = 3,
    Minus = 4,
    Apply = 5,
    Up = 6,   ///< also: previous
    Down = 7, ///< also: next
    NarrowerWindow = 10,
    WiderWindow = 11,
    InclineUp = 12,
    InclineDown = 13,
    PreviousCamera = 14,
    NextCamera = 15,
};
} // namespace KeyHint

/// Receives the four panel buttons for a window. Executers form a stack: the one activated last
/// gets the buttons until it is deactivated or destroyed. GUI thread only.
class KeyMapperExecuter : public QObject
{
    Q_OBJECT

public:
    /// Only as the child of a dialog it gets the arrow keys that are typed there.
    explicit KeyMapperExecuter(QObject *dialog = nullptr) : QObject(dialog) {}
    ~KeyMapperExecuter() override;

    /// Puts it on top of the stack, also when it lies further down.
    void activate();
    /// Takes it out of the stack, wherever it lies; when it was on top, the one below is current.
    void deactivate();
    bool isActive() const;

    /// KeyHint codes. They are shown at once, even when this executer is not the current one.
    void setKeyHints(int hint1, int hint2, int hint3, int hint4);

    /// Connects \a action to the release of button 1 to 4.
    void onRelease(int button, std::function<void()> action);

    /// Milliseconds since the button went down.
    int getButton1Duration() const { return duration(1); }
    int getButton2Duration() const { return duration(2); }
    int getButton3Duration() const { return duration(3); }
    int getButton4Duration() const { return duration(4); }

    /// The device that last pressed or released the button; 0 is the keyboard.
    int getButton1Handle() const { return m_buttons[0].handle; }
    int getButton2Handle() const { return m_buttons[1].handle; }
    int getButton3Handle() const { return m_buttons[2].handle; }
    int getButton4Handle() const { return m_buttons[3].handle; }

    void setButton1(bool press, int handle) { setButton(1, press, handle); }
    void setButton2(bool press, int handle) { setButton(2, press, handle); }
    void setButton3(bool press, int handle) { setButton(3, press, handle); }
    void setButton4(bool press, int handle) { setButton(4, press, handle); }

signals:
    void onButton1(bool press);
    void onButton2(bool press);
    void onButton3(bool press);
    void onButton4(bool press);

private:
    friend class KeyMapper;

    struct Button
    {
        std::uint32_t pressTick = 0; ///< of the keyboard's last press
        int handle = 0;
    };

    static void showHints(const std::array<int, 4> &hints);
    void setButton(int button, bool press, int handle);
    int duration(int button) const;
    void leaveFromBelow();

    QPointer<KeyMapperExecuter> m_previous;
    std::array<int, 4> m_hints{};
    std::array<Button, 4> m_buttons;
};

#include "training/plugin/KeyMapperExecuter.h"

#include "platform/Clock.h"
#include "training/devices/DeviceFactory.h"
#include "training/plugin/ApplicationProxy.h"
#include "training/plugin/KeyMapper.h"
#include "training/windows/main/WinVelmontDeviceStatus.h"
#include "training/windows/main/WinVelmontMain.h"

namespace {

constexpr std::array signalOf{&KeyMapperExecuter::onButton1, &KeyMapperExecuter::onButton2,
                              &KeyMapperExecuter::onButton3, &KeyMapperExecuter::onButton4};

} // namespace

KeyMapperExecuter::~KeyMapperExecuter()
{
    deactivate();
}

void KeyMapperExecuter::activate()
{
    if (isActive())
        return;
    leaveFromBelow(); // or the stack would become a ring
    m_previous = KeyMapper::instance()->getCurrent();
    KeyMapper::instance()->setCurrent(this);
}

void KeyMapperExecuter::deactivate()
{
    if (isActive())
        KeyMapper::instance()->setCurrent(m_previous);
    else
        leaveFromBelow();
    m_previous = nullptr;
}

void KeyMapperExecuter::leaveFromBelow()
{
    for (auto *above = KeyMapper::instance()->getCurrent(); above; above = above->m_previous) {
        if (above->m_previous == this) {
            above->m_previous = m_previous;
            return;
        }
    }
}

bool KeyMapperExecuter::isActive() const
{
    return KeyMapper::instance()->getCurrent() == this;
}

void KeyMapperExecuter::setKeyHints(int hint1, int hint2, int hint3, int hint4)
{
    m_hints = {hint1, hint2, hint3, hint4};
    showHints(m_hints);
}

void KeyMapperExecuter::showHints(const std::array<int, 4> &hints)
{
    const WinVelmontMain *mainWindow = ApplicationProxy::instance()->getMainWindow();
    WinVelmontDeviceStatus *status = mainWindow ? mainWindow->getDeviceStatus() : nullptr;
    if (!status)
        return;
    status->setKeyHint(0, hints[0]);
    status->setKeyHint(2, hints[1]);
    status->setKeyHint(1, hints[2]);
    status->setKeyHint(3, hints[3]);
}

void KeyMapperExecuter::onRelease(int button, std::function<void()> action)
{
    connect(this, signalOf.at(button - 1), this, [action = std::move(action)](bool press) {
        if (!press)
            action();
    });
}

void KeyMapperExecuter::setButton(int button, bool press, int handle)
{
    Button &state = m_buttons[button - 1];
    if (press && handle == 0)
        state.pressTick = clockMilliseconds();
    state.handle = handle;
    emit(this->*signalOf[button - 1])(press);
}

int KeyMapperExecuter::duration(int button) const
{
    const Button &state = m_buttons[button - 1];
    const std::uint32_t pressTick =
        state.handle == 0 ? state.pressTick
                          : DeviceFactory::instance()->getKeyPressTime(state.handle, button);
    return int(clockMilliseconds() - pressTick);
}

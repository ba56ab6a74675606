#include "training/plugin/KeyMapper.h"

KeyMapper *KeyMapper::instance()
{
    static auto *const mapper = new KeyMapper;
    return mapper;
}

void KeyMapper::setCurrent(KeyMapperExecuter *executer)
{
    m_current = executer;
    KeyMapperExecuter::showHints(executer ? executer->m_hints : std::array<int, 4>{});
}

void KeyMapper::route(int button, bool press, int handle)
{
    if (handle == 0 && !m_isKeyboardActive)
        return;

    if (m_monitor)
        m_monitor->setButton(button, press, handle);
    if (m_current)
        m_current->setButton(button, press, handle);
    emit panelEvent(m_current);
}

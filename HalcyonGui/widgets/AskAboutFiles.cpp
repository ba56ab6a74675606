/*
 * Asks a yes or no question above a list of file names and returns the answer. Each name goes
 * through legible(), which shortens it, replaces invisible characters and fixes its direction,
 * before makeList() puts it as plain text into a read-only field. The dialog lives on the stack
 * and takes its child widgets with it.
 */
#include "HalcyonGui/widgets/AskAboutFiles.h"

#include <QDialog>
#include <QDialogButtonBox>
#include <QGridLayout>
#include <QLabel>
#include <QPushButton>
#include <QStyle>
#include <QTextBlockFormat>
#include <QTextEdit>

namespace {

bool isVisible(uint character)
{
    switch (QChar::category(character)) {
    case QChar::Other_Control:
    case QChar::Other_Format:
    case QChar::Other_Surrogate:
    case QChar::Separator_Line:
    case QChar::Separator_Paragraph:
        return false;
    default:
        return true;
    }
}

bool isWrittenLeftwards(uint character)
{
    const QChar::Direction direction = QChar::direction(character);
    return direction == QChar::DirR || direction == QChar::DirAL || direction == QChar::DirAN;
}

/// As it is stored, from left to right; the middle of an absurdly long one is left out.
QString legible(QString path)
{
    constexpr int longest = 400;
    constexpr QChar leftToRightOverride(0x202D);
    // Of 1000 characters, replace(200, 600, ...) keeps the first 200 and the last 200.
    if (path.size() > longest)
        path.replace(longest / 2, path.size() - longest, " [...] ");
    // UCS-4 joins surrogate pairs, so that a character beyond 16 bits is judged as one and not as
    // two surrogates.
    QVector<uint> characters = path.toUcs4();
    // A line break is a control character too: left in, it would make one name look like two in
    // the joined list.
    std::replace_if(
        characters.begin(), characters.end(), [](uint c) { return !isVisible(c); },
        uint(QChar::ReplacementCharacter));
    // The override is a format character itself, so it has to be added after the replacement.
    const QString text = QString::fromUcs4(characters.constData(), characters.size());
    return std::any_of(characters.begin(), characters.end(), isWrittenLeftwards)
               ? leftToRightOverride + text
               : text;
}

/// Long paths go on in further lines, which are indented.
QTextEdit *makeList(const QStringList &files)
{
    QStringList lines;
    for (const QString &file : files)
        lines += legible(file);
    auto *list = new QTextEdit;
    list->setReadOnly(true);
    list->setTabChangesFocus(true);
    list->setWordWrapMode(QTextOption::WrapAnywhere);
    list->setPlainText(lines.join('\n'));

    QTextBlockFormat hanging;
    // Margin and indent cancel out in the first line, which starts at 0; its wrapped lines start
    // at 16.
    hanging.setLeftMargin(16);
    hanging.setTextIndent(-16);
    hanging.setLayoutDirection(Qt::LeftToRight);
    QTextCursor all(list->document());
    all.select(QTextCursor::Document);
    all.mergeBlockFormat(hanging);
    return list;
}

} // namespace

bool askAboutFiles(QWidget *parent, const QString &question, const QStringList &files)
{
    QDialog dialog(parent);
    dialog.setWindowTitle(QObject::tr("Rückfrage"));
    auto *icon = new QLabel;
    const int iconSize = dialog.style()->pixelMetric(QStyle::PM_MessageBoxIconSize);
    icon->setPixmap(
        dialog.style()->standardIcon(QStyle::SP_MessageBoxWarning).pixmap(iconSize, iconSize));
    auto *text = new QLabel(question);
    text->setTextFormat(Qt::PlainText);
    text->setWordWrap(true);

    auto *buttons = new QDialogButtonBox;
    QObject::connect(buttons->addButton(QObject::tr("&Ja"), QDialogButtonBox::YesRole),
                     &QPushButton::clicked, &dialog, &QDialog::accept);
    QPushButton *no = buttons->addButton(QObject::tr("&Nein"), QDialogButtonBox::NoRole);
    QObject::connect(no, &QPushButton::clicked, &dialog, &QDialog::reject);
    no->setDefault(true);

    auto *layout = new QGridLayout(&dialog);
    layout->addWidget(icon, 0, 0, Qt::AlignTop);
    layout->addWidget(text, 0, 1);
    layout->addWidget(makeList(files), 1, 0, 1, 2);
    layout->addWidget(buttons, 2, 0, 1, 2);
    layout->setColumnStretch(1, 1);
    layout->setRowStretch(1, 1);
    // Return presses the button that has the focus, so the focus must start on the default one.
    no->setFocus();
    dialog.resize(620, files.size() == 1 ? 260 : 420);
    // Closing the window rejects the dialog and so counts as "Nein".
    return dialog.exec() == QDialog::Accepted;
}

/*
 * Measures the time from the start of the process to the first map on the screen, and the memory
 * used by then. An event filter on the application waits for the 2D view and reports at its first
 * swapped frame, which also ends the process.
 */
#include "Figure.h"
#include "Program.h"

#include "platform/EndProcess.h"

#include <QApplication>
#include <QOpenGLWidget>

#include <algorithm>

namespace {

constexpr int rounds = 10;

/// Waits for the first frame that is on the screen with the map in it.
class FirstPicture : public QObject
{
public:
    using QObject::QObject;

    bool eventFilter(QObject *object, QEvent *event) override
    {
        // Qt sends Polish before a widget is first shown, so the connection stands before the
        // first frame. The filter only watches and lets each event pass.
        if (event->type() == QEvent::Polish && object->objectName() == "Viewer2D")
            connect(static_cast<QOpenGLWidget *>(object), &QOpenGLWidget::frameSwapped,
                    [] { report(); });
        return false;
    }

private:
    static void report()
    {
        tell(1000 * secondsSinceStart());
        tell(usedMemory());
        endProcess(0);
    }
};

} // namespace

const Probe firstPictureProbe = {"first-picture",
                                 [] { qApp->installEventFilter(new FirstPicture(qApp)); }};

bool measureStart(const std::string &folder)
{
    runProgram(firstPictureProbe, folder); // fills the disk cache
    // Other work on the machine can only lengthen a start, so the shortest time counts; for memory
    // it is the largest figure.
    double time = 1e9, memory = 0;
    for (int round = 0; round < rounds; ++round) {
        const std::vector<double> numbers = runProgram(firstPictureProbe, folder);
        if (numbers.size() != 2)
            return false;
        time = std::min(time, numbers[0]);
        memory = std::max(memory, numbers[1]);
    }
    const bool isFast = isWithin("from the program's start to its first map", 600, {time});
    return isWithin("memory then", 250, {memory}, "MB") && isFast;
}

#include "resources/textures/GlContext.h"

#include <QCoreApplication>
#include <QOffscreenSurface>
#include <QOpenGLContext>
#include <QOpenGLFunctions>

#include <memory>

bool initialiseGlew(); // GLEW and QOpenGLContext do not go into one file

namespace {

/// Never destroyed: at exit there is no application object left to do it in.
struct HiddenContext
{
    QOpenGLContext context;
    QOffscreenSurface surface;
    bool isUsable = false;

    HiddenContext()
    {
        context.setShareContext(QOpenGLContext::globalShareContext());
        if (!context.create())
            return;
        surface.setFormat(context.format());
        surface.create();
        isUsable = context.makeCurrent(&surface) && initialiseGlew();
    }
};

HiddenContext &hiddenContext()
{
    static auto *hidden = new HiddenContext;
    return *hidden;
}

} // namespace

bool GlContext::makeCurrent()
{
    HiddenContext &hidden = hiddenContext();
    return hidden.isUsable && hidden.context.makeCurrent(&hidden.surface);
}

void GlContext::doneCurrent()
{
    hiddenContext().context.doneCurrent();
}

bool GlContext::ensureCurrent()
{
    return QOpenGLContext::currentContext() || (QCoreApplication::instance() && makeCurrent());
}

double getOpenGLVersion()
{
    static double version = 0;
    if (version > 0)
        return version;

    const bool isBorrowed = !QOpenGLContext::currentContext() && GlContext::makeCurrent();
    double known = 0;
    if (QOpenGLContext *context = QOpenGLContext::currentContext()) {
        const auto *text = context->functions()->glGetString(GL_VERSION);
        // "2.1 Mesa 22.3.6": the number ends at the second dot or the first blank
        known =
            QByteArray(reinterpret_cast<const char *>(text)).split(' ').first().left(3).toDouble();
    }
    if (isBorrowed)
        GlContext::doneCurrent();
    return known > 0 ? version = known : 1.3;
}

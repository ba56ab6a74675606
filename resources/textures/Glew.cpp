#include <GL/glew.h>

/// The entry points are the same for every context of the process.
bool initialiseGlew()
{
    glewExperimental = GL_TRUE;
    const GLenum result = glewInit();
    return result == GLEW_OK || result == GLEW_ERROR_NO_GLX_DISPLAY;
}

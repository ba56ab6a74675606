#pragma once

/// An OpenGL context for work outside a frame, shared with those of all widgets: start-up,
/// off-screen pictures, textures that go. Drawing thread only.
class GlContext
{
public:
    /// The first call makes the context and initialises GLEW. False when there is no OpenGL here.
    static bool makeCurrent();
    static void doneCurrent();

    /// For textures that come or go outside a frame: any current context will do, else it is this.
    static bool ensureCurrent();
};

/// "2.1" as a number, from the current context or else from GlContext; 1.3 when it can't be told.
double getOpenGLVersion();

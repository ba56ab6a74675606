#pragma once

#include "base/algebra/Vector.h"

#include <array>

/// Five samples of a function of one parameter, and its derivatives by finite differences.
struct DerivativeStencil
{
    enum Kind { Central, Forward, Backward };

    std::array<V3D, 5> samples; ///< in the order of their evaluation
    Kind kind = Central;
    double step = 0;

    /// Samples \a f around \a t, \a step apart. Where \a isInside leaves no room for that, all
    /// samples lie on one side, and as much closer as needed.
    template <class Function, class Test>
    static DerivativeStencil around(double t, double step, Function f, Test isInside)
    {
        DerivativeStencil stencil;
        stencil.kind = !isInside(t - 2 * step)  ? Forward
                       : isInside(t + 2 * step) ? Central
                                                : Backward;
        const double direction = stencil.kind == Backward ? -1 : 1;
        const double shortestStep = 1e-12;
        while (stencil.kind != Central && step > shortestStep
               && !isInside(t + direction * 4 * step))
            step /= 2;
        stencil.step = step;
        for (int k = 0; k < 5; ++k)
            stencil.samples[k] = f(t + (stencil.kind == Central ? k - 2 : direction * k) * step);
        return stencil;
    }

    const V3D &centre() const { return samples[kind == Central ? 2 : 0]; }
    V3D firstDerivative() const;
    V3D secondDerivative() const;
};

/*
 * Weighs the five samples into derivatives at the sample centre() returns, with separate weights
 * for samples on both sides and on one.
 */
#include "geometry/curves/DerivativeStencil.h"

V3D DerivativeStencil::firstDerivative() const
{
    const auto &f = samples;
    if (kind == Central)
        return (8 * (f[3] - f[1]) + (f[0] - f[4])) / (12 * step);
    const V3D forward =
        (4 * (f[1] - f[0]) - 3 * (f[2] - f[0]) + (f[3] - f[0]) * (4.0 / 3) - (f[4] - f[0]) / 4)
        / step;
    // Backward samples run towards smaller parameters, so the forward weights give the slope with
    // its sign turned.
    return kind == Forward ? forward : -forward;
}

V3D DerivativeStencil::secondDerivative() const
{
    const auto bend = [&](int centre, int reach) {
        return samples[centre - reach] - 2 * samples[centre] + samples[centre + reach];
    };
    if (kind == Central)
        return (bend(2, 1) * (4.0 / 3) - bend(2, 2) / 12) / (step * step);
    return (3 * bend(1, 1) - 3 * bend(2, 1) + bend(3, 1)) / (step * step);
}

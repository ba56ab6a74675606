/*
 * Hands the command line to startAerolux, whose result becomes the exit code.
 */
#include "apps/aerolux/Start.h"

int main(int argc, char **argv)
{
    return startAerolux(argc, argv);
}

/* A stream goes from 44100 to 48000 Hz, block by block. It is a tone, so the result can be checked. */
#include <math.h>
#include <stdio.h>
#include <stdlib.h>
#include <string.h>

#include <zelsp.h>

enum { inRate = 44100, outRate = 48000, block = 1000, blocks = 50 };

/* The filter spans 64 input samples, a multiple of 4. It needs `before` of them in front of a block, `reach` behind. */
enum { taps = 64, reach = taps / 2, before = reach + 1, kept = before + reach };

/* Every call returns a status: 0, an error below 0, or a warning above. */
static void check(ZelStatus status)
{
    if (status >= zelOk) return;
    fprintf(stderr, "zelSP reports error %d, see zelsp/types.h\n", (int)status);
    exit(1);
}

static double tone(double seconds) { return sin(2 * 3.14159265358979 * 1000 * seconds); }

/* The next n samples of the stream: here a program would read its file or its sound card. */
static void readInput(Zel32f* samples, int n)
{
    static long count;
    while (n-- > 0) *samples++ = (Zel32f)tone((double)count++ / inRate);
}

int main(void)
{
    Zel32f in[kept + block] = {0}, out[block * outRate / inRate + 3];
    ZelsResamplePolyphaseFixedState_32f* state;
    double time = 0, worst = 0; /* the time of the next output, in input samples from the start of the block */
    long written = 0;
    int size, filterLen, phases, count, b, i;

    /* The state is the filter, in our memory: it passes up to about 0.95 of 22050 Hz; 9 gives a stop band of 90 dB. */
    check(zelsResamplePolyphaseFixedGetSize_32f(inRate, outRate, taps, &size, &filterLen, &phases, zelHintNone));
    state = malloc((size_t)size);
    check(zelsResamplePolyphaseFixedInit_32f(inRate, outRate, taps, 0.95f, 9, state, zelHintNone));

    readInput(in + before, reach); /* the input always runs so far ahead; before the stream there is silence */
    for (b = 0; b < blocks; ++b) {
        readInput(in + kept, block);
        check(zelsResamplePolyphaseFixed_32f(in + before, block - (int)time, out, 1, &time, &count, state));

        /* The next block starts `block` samples later, and needs the end of this one in front of it. */
        time -= block;
        memmove(in, in + block, kept * sizeof *in);

        /* Here a program would write its `count` outputs. The first few still hear the silence. */
        for (i = 0; i < count; ++i, ++written) {
            const double error = fabs(out[i] - tone((double)written / outRate));
            if (written >= taps && (error > worst || isnan(error))) worst = error;
        }
    }
    free(state);

    printf("%d samples at %d Hz became %ld at %d Hz\n", blocks * block, inRate, written, outRate);
    printf("largest error against the exact tone: %.1e (%.0f dB)\n", worst, 20 * log10(worst));
    return worst < 1e-4 ? 0 : 1;
}

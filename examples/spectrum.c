/* A signal of two tones, and its spectrum as bars. */
#include <math.h>
#include <stdio.h>
#include <stdlib.h>

#include <zelsp.h>

enum { order = 7, len = 1 << order, rate = 8000, height = 12 };

/* Every call returns a status: 0, an error below 0, or a warning above. */
static void check(ZelStatus status)
{
    if (status >= zelOk) return;
    fprintf(stderr, "zelSP reports error %d, see zelsp/types.h\n", (int)status);
    exit(1);
}

int main(void)
{
    const double pi = 3.14159265358979, tone1 = 1000, tone2 = 2500;
    Zel32f signal[len], bars[len / 2];
    Zel32fc bins[len / 2 + 1];
    ZelsFFTSpec_R_32f* spec;
    int i, row;

    for (i = 0; i < len; ++i)
        signal[i] = (Zel32f)(sin(2 * pi * tone1 * i / rate) + 0.5 * sin(2 * pi * tone2 * i / rate));

    /* A transform reads a spec, made once for its length and good for any number of signals. This way is the shortest;
       zelsp/fft.h has the one for programs that bring all memory themselves. */
    check(zelsFFTInitAlloc_R_32f(&spec, order, zelFftFlagDivFwd, zelHintNone));
    check(zelsFFTFwd_RToCCS_32f(signal, (Zel32f*)bins, spec, NULL));
    check(zelsFFTFree_R_32f(spec));

    /* Bin i tells how much of the signal lies around i * rate / len Hz. Half of each tone is missing: it stands in the
       upper half of the spectrum, a mirror image that is left out for real signals. Only bin 0 has no such twin. */
    check(zelsMagnitude_32fc(bins, bars, len / 2));
    check(zelsMulC_32f_I(2, bars + 1, len / 2 - 1));

    printf("%d values at %d Hz: a tone of %g Hz, and one of %g Hz with half its size\n\n", len, rate, tone1, tone2);
    for (row = height; row > 0; --row) {
        printf("%4.2f |", (double)row / height);
        for (i = 0; i < len / 2; ++i) putchar(bars[i] * height > row - 0.5f ? '#' : ' ');
        putchar('\n');
    }
    printf("     +");
    for (i = 0; i < len / 2; ++i) putchar(i % 16 ? '-' : '+');
    printf("\n      0 Hz            %d            %d            %d\n", rate / 8, rate / 4, rate * 3 / 8);
    return 0;
}

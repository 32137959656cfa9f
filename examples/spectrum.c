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
    Zel8u *memory, *init, *work;
    int specSize, initSize, workSize, i, row;
    ZelsFFTSpec_R_32f* spec;

    for (i = 0; i < len; ++i)
        signal[i] = (Zel32f)(sin(2 * pi * tone1 * i / rate) + 0.5 * sin(2 * pi * tone2 * i / rate));

    /* A transform reads a spec, made once for its length. Ask for the sizes, bring the memory, fill it in.
       zelsFFTInitAlloc_R_32f does all three, with memory of the library. */
    check(zelsFFTGetSize_R_32f(order, zelFftFlagDivFwd, zelHintNone, &specSize, &initSize, &workSize));
    memory = malloc((size_t)specSize);
    init = initSize ? malloc((size_t)initSize) : NULL;
    check(zelsFFTInit_R_32f(&spec, order, zelFftFlagDivFwd, zelHintNone, memory, init));
    free(init);

    /* From here on nothing is allocated, however many signals follow. Without a work buffer each call would
       allocate its own. */
    work = workSize ? malloc((size_t)workSize) : NULL;
    check(zelsFFTFwd_RToCCS_32f(signal, (Zel32f*)bins, spec, work));
    free(work);
    free(memory);

    /* Bin i holds the part of the signal around i * rate / len Hz. Every one but the first has a
       mirrored twin that holds the other half of a tone, and that the spectrum of a real signal leaves out. */
    for (i = 0; i < len / 2; ++i) bars[i] = (i ? 2 : 1) * hypotf(bins[i].re, bins[i].im);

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

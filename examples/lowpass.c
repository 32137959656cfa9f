/* Two low-pass filters, one with a finite and one with an infinite impulse response: their design, what they do to each
   frequency, and a noisy tone that goes through them block by block. */
#include <math.h>
#include <stdio.h>
#include <stdlib.h>

#include <zelsp.h>

enum { rate = 8000, cutoff = 1000, firLen = 63, iirOrder = 4, block = 256, blocks = 40 };

/* Every call returns a status: 0, an error below 0, or a warning above. */
static void check(ZelStatus status)
{
    if (status >= zelOk) return;
    fprintf(stderr, "zelSP reports error %d, see zelsp/types.h\n", (int)status);
    exit(1);
}

/* The magnitude of the spectrum of n values at one frequency. */
static double magnitude(const Zel64f* x, int n, double hertz)
{
    Zel64fc z;
    check(zelsGoertz_64f(x, n, &z, hertz / rate));
    return hypot(z.re, z.im);
}

static void drawGain(double gain)
{
    const double decibels = 20 * log10(gain + 1e-9);
    int i;
    printf(" %6.1f ", decibels);
    for (i = 0; i < 25; ++i) putchar(decibels > 4 * i - 98 ? '#' : ' ');
}

/* What a block holds beside a tone that fits it a whole number of times, in decibels below that tone. */
static double noiseBelow(const Zel64f* x, double hertz)
{
    const double tone = 2 * pow(magnitude(x, block, hertz), 2) / block;
    Zel64f all;
    check(zelsDotProd_64f(x, x, block, &all));
    return 10 * log10(tone / (all - tone));
}

int main(void)
{
    Zel64f firTaps[firLen], iirTaps[2 * iirOrder + 2], in[block], firOut[block], iirOut[block], phase = 0;
    ZelsFIRState_64f* fir;
    ZelsIIRState_64f* iir;
    double before = 0, afterFir = 0, afterIir = 0;
    int hertz, b, i;

    /* Frequencies are given as parts of the sampling rate. An IIR filter's taps are a numerator and a denominator. */
    check(zelsFIRGenLowpass_64f((double)cutoff / rate, firTaps, firLen, zelWinHamming, 1));
    check(zelsIIRGenLowpass_64f((double)cutoff / rate, 0, iirOrder, iirTaps, zelIirFilterTypeButterworth));

    printf("   Hz      dB  FIR, %d taps                   dB  IIR, order %d\n", firLen, iirOrder);
    for (hertz = 0; hertz < rate / 2; hertz += 250) {
        printf("%5d ", hertz);
        drawGain(magnitude(firTaps, firLen, hertz));
        drawGain(magnitude(iirTaps, iirOrder + 1, hertz) / magnitude(iirTaps + iirOrder + 1, iirOrder + 1, hertz));
        putchar('\n');
    }

    /* A state remembers the end of one block for the next. NULL: before the first there was silence. */
    check(zelsFIRInitAlloc_64f(&fir, firTaps, firLen, NULL));
    check(zelsIIRInitAlloc_64f(&iir, iirTaps, iirOrder, NULL));
    for (b = 0; b <= blocks; ++b) {
        check(zelsTone_Direct_64f(in, block, 1, 250.0 / rate, &phase, zelHintAccurate));
        for (i = 0; i < block; ++i) in[i] += (double)rand() / RAND_MAX - 0.5;

        check(zelsFIR_64f(in, firOut, block, fir));
        check(zelsIIR_64f(in, iirOut, block, iir));

        if (b == 0) continue; /* the filters are still settling */
        before += noiseBelow(in, 250) / blocks;
        afterFir += noiseBelow(firOut, 250) / blocks;
        afterIir += noiseBelow(iirOut, 250) / blocks;
    }
    check(zelsFIRFree_64f(fir));
    check(zelsIIRFree_64f(iir));

    /* A quarter of the band passes, and so a quarter of the noise: that is 6 dB. */
    printf("\nA tone of 250 Hz stands %.1f dB above its noise; after the FIR filter %.1f dB, after the IIR filter %.1f "
           "dB\n",
           before, afterFir, afterIir);
    return afterFir > before + 5 && afterIir > before + 5 ? 0 : 1;
}

/* zelSP: signal processing on plain arrays. This header includes all families; each one's header also stands by itself.
   Begin with zelsp/types.h, which says what holds for all functions. */
#ifndef ZELSP_H
#define ZELSP_H

#include "zelsp/arith.h"
#include "zelsp/complex.h"
#include "zelsp/convert.h"
#include "zelsp/corr.h"
#include "zelsp/dct.h"
#include "zelsp/dft.h"
#include "zelsp/fft.h"
#include "zelsp/fir.h"
#include "zelsp/fir_design.h"
#include "zelsp/gen.h"
#include "zelsp/goertzel.h"
#include "zelsp/hilbert.h"
#include "zelsp/iir.h"
#include "zelsp/lms.h"
#include "zelsp/median.h"
#include "zelsp/memory.h"
#include "zelsp/resample.h"
#include "zelsp/sort.h"
#include "zelsp/stats.h"
#include "zelsp/threshold.h"
#include "zelsp/types.h"
#include "zelsp/viterbi.h"
#include "zelsp/vmath.h"
#include "zelsp/wavelet.h"
#include "zelsp/window.h"

#endif

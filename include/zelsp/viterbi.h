/* The parts of one step of a Viterbi decoder for a four-dimensional trellis code of 16, 32 or 64 states.
 *
 * A symbol is two complex points. The signal points lie on a grid, at the odd multiples of 128, and are divided into
 * subsets: 4 for 16 states, else 8. One step is GetVarPoint for each of the two points, BuildSymblTable, CalcStates and
 * UpdatePathMetrics. Only the pointers are tested; a numStates other than 16 and 32 means 64, except in CalcStates. */
#ifndef ZELSP_VITERBI_H
#define ZELSP_VITERBI_H

#include "zelsp/types.h"

ZELS_BEGIN

/* For the received point *pSrc, the lower left corner of its grid cell in *pDstBase, and a near point of each subset
 * in pDstCand[subset] (4 or 8 entries): .re is its squared distance / 16, .im its label. Labels 0 to 11 stand for these
 * steps of 256 from the base point: (0,0) (1,0) (1,1) (0,1) (0,2) (1,2) (2,1) (1,-1) (2,0) (-1,0) (0,-1) (-1,1).
 * pSubsetTable[4 * row + column] is the subset of a grid point, rows and columns counted modulo 4 with number 2 at the
 * coordinate 128. Subsets 0 to 3 must go round each cell, so that 0 and 2 lie diagonal, as do 1 and 3. With 8 subsets
 * that holds for their numbers modulo 4, and two rows up, like two columns to the right, lies the subset XOR 4. Another
 * table is accepted, but the decoder then makes many more errors. These are valid:
 *     4 subsets: 0, 1, 0, 1,  3, 2, 3, 2,  0, 1, 0, 1,  3, 2, 3, 2
 *     8 subsets: 0, 7, 4, 3,  5, 2, 1, 6,  4, 3, 0, 7,  1, 6, 5, 2 */
ZelStatus zelsGetVarPointDV_16sc(const Zel16sc* pSrc, Zel16sc* pDstBase, Zel16sc* pDstCand, const Zel8u* pSubsetTable,
                                 int numStates);

/* The best pair of candidates for each of the numStates / 2 four-dimensional subsets. pCand has those of the first
 * point from entry 0 on, those of the second from 8 on. In pDstTable, .re holds the two labels, the first in its low
 * byte, and .im the sum of the distances. Entry k is that of subset k XOR subsetOffset, which is below numStates / 2;
 * with 32 states its bit 3 only changes which pair wins a tie. pCand has 16 entries (12 will do for 16 states),
 * pDstTable one for each subset.
 * Four-dimensional subset k is made of these pairs of a subset of the first point and one of the second, where
 * f = k / 4 and s = (k + f) % 4:
 *     16 states: (f, s) and (f XOR 2, s XOR 2)
 *     64 states: (f, s) and (f XOR 4, s XOR 4)
 *     32 states: the four pairs of the 64-state subsets k and k + 8; from k = 8 on, of k + 8 and k + 16 */
ZelStatus zelsBuildSymblTableDV4D_16sc(const Zel16sc* pCand, Zel16sc* pDstTable, int numStates, int subsetOffset);

/* Add, compare, select. A state s has B branches: 4 for 16 states, 8 for 32, else 16. Branch j leads to the state
 * n = pNextState[B * s + j] and has the entry s % 2 + 2 * j of pSymbolTable. Where pPathMetric[s] plus its distance is
 * below pNewMetric[n], that takes the sum, and pSurvivor[survivorOffset + n] becomes s * 65536 + the entry's labels.
 * The metrics have numStates entries, pNextState B * numStates, pSymbolTable 2 * B.
 * Set all new metrics to 65535 before the first step, and keep the sums below that. numStates counts as it is; below 1
 * nothing is done. With 32 states the first four rows of pNextState aren't read, and the encoder must use these:
 *     state 0:  0,  4,  9, 13,  2,  6, 11, 15
 *     state 1: 16, 20, 25, 29, 18, 22, 27, 31
 *     state 2:  1,  5,  8, 12,  3,  7, 10, 14
 *     state 3: 17, 21, 24, 28, 19, 23, 26, 30 */
ZelStatus zelsCalcStatesDV_16sc(const Zel16u* pPathMetric, const Zel8u* pNextState, Zel16u* pNewMetric,
                                const Zel16sc* pSymbolTable, Zel32u* pSurvivor, int numStates, int survivorOffset);

/* Gives the least new metric and the first state that has it, writes the new metrics less that one to pPathMetric,
 * another array, and sets them to 65535 for the next step. Both have an entry for each state. */
ZelStatus zelsUpdatePathMetricsDV_16u(Zel16u* pNewMetric, Zel16u* pMinMetric, Zel8u* pMinState, Zel16u* pPathMetric,
                                      int numStates);

ZELS_END

#endif

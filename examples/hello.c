/* Fill a vector, copy it, and look at the result. */
#include <stdio.h>

#include <zelsp.h>

int main(void)
{
    enum { len = 8 };
    Zel32f* src = zelsMalloc_32f(len);
    Zel32f dst[len];
    int i;

    if (!src || zelsSet_32f(0.5f, src, len) != zelOk || zelsCopy_32f(src, dst, len) != zelOk) return 1;
    zelsFree(src);

    printf("%s, version %s:", zelsGetLibVersion()->name, zelsGetLibVersion()->version);
    for (i = 0; i < len; ++i) printf(" %g", dst[i]);
    printf("\n");
    return 0;
}

#!/bin/sh
# The library exports just the functions of the list, laid out in its order: names ascending, each as if it ended
# in '@'.
set -e
listed=$(sed -n 's/^EXPORT.*(\(.*\))$/\1/p' "$2")
exported=$(nm -D --defined-only --numeric-sort "$1" | sed 's/.* //')
if [ "$listed" != "$exported" ]; then
    printf '%s\n' "$listed" > listed.txt
    printf '%s\n' "$exported" | diff listed.txt - && true
    exit 1
fi
printf '%s\n' "$listed" | sed 's/$/@/' | LC_ALL=C sort -c

# A second body that the list doesn't name would never run.
for name in $(nm -C "$1" | sed -n 's/.* zel::\(zels[A-Za-z0-9_]*\)_v1(.*/\1/p'); do
    grep -qx "EXPORT_V1($name)" "$2" || { echo "${name}_v1 isn't in the list"; exit 1; }
done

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

#!/bin/sh
# The three ways to the library that the README names, each with a program that must run.
set -e
cd "$(dirname "$0")/../.."
work=$PWD/build/use
rm -rf "$work"
./dev install "$work/prefix" >/dev/null

project() { # NAME OPTION
    cmake -G Ninja -S tests/use -B "$work/$1" -DCMAKE_BUILD_TYPE=Release "$2" >/dev/null
    cmake --build "$work/$1" >"$work/log" || { cat "$work/log"; exit 1; }
    "$work/$1/user"
}
project installed -DCMAKE_PREFIX_PATH="$work/prefix"
project enclosed -DSOURCE="$PWD"

PKG_CONFIG_PATH=$(dirname "$(find "$work/prefix" -name zelsp.pc)")
export PKG_CONFIG_PATH
cc tests/use/user.c $(pkg-config --cflags --libs zelsp) -Wl,-rpath,"$(pkg-config --variable=libdir zelsp)" -o "$work/user"
"$work/user"

# Each installed header stands by itself, also for old compilers.
for header in "$work/prefix/include"/*.h "$work/prefix/include"/zelsp/*.h; do
    for compiler in "cc -x c -std=c89" "cc -x c -std=c99" "c++ -x c++ -std=c++98"; do
        $compiler -Wall -Wextra -pedantic -Werror -I"$work/prefix/include" -fsyntax-only "$header"
    done
done

if c++ -std=c++17 -mssse3 -ffast-math -DZELS_BUILD -I. -Iinclude -fsyntax-only vmath/exp.cpp 2>/dev/null; then
    echo "the library compiles with -ffast-math"
    exit 1
fi
echo "5 passed, 0 failed"

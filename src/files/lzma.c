// The LZMA packer comes as source files, built here for one thread.
#define _7ZIP_ST
#include <lzma/LzFind.c>
#include <lzma/LzmaDec.c>
#include <lzma/LzmaEnc.c>

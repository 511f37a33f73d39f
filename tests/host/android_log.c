// Stands in for Android's liblog.so: appends to the file that the environment names.

#include <stdio.h>
#include <stdlib.h>

int __android_log_write(int priority, const char* tag, const char* text)
{
    FILE* file = fopen(getenv("ANDROID_LOG_FILE"), "a");
    fprintf(file, "%d %s: %s\n", priority, tag, text);
    return fclose(file) == 0;
}

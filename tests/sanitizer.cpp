// Part of every sanitized program: tells the leak check what the system's libraries keep for themselves.

extern "C" const char *__lsan_default_suppressions();
extern "C" const char *__lsan_default_options();
extern "C" int dlclose(void *);

const char *__lsan_default_suppressions() {
    return "leak:libqoffscreen.so\n"
           "leak:QScreen::QScreen\n"
           "leak:libqxcb.so\n"
           "leak:libQt5XcbQpa.so\n"
           "leak:libdbus-1.so\n"
           "leak:libfontconfig.so\n"
           "leak:libGLX\n"
           "leak:libEGL\n"
           "leak:_dri.so\n"
           "leak:libgallium\n"
           "leak:libLLVM\n"
           "leak:QOpenGLContextPrivate::setCurrentContext\n"  // a thread that still draws is left behind at the end
           "leak:libglib-2.0.so\n"
           "leak:libgstreamer-1.0.so\n"
           "leak:libpulse\n"
           "leak:g_malloc\n"
           "leak:g_realloc\n";
}

const char *__lsan_default_options() {
    return "print_suppressions=0";
}

// Plugins stay loaded to the end, so that the check can name the library in which a block was allocated.
int dlclose(void *) {
    return 0;
}

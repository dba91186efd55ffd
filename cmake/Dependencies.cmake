# What the suite calls; all of it comes from Debian's packages (tools/packages.txt).
find_package(Qt5 5.15 REQUIRED COMPONENTS
  Core DBus Gui Widgets Network Xml Multimedia MultimediaWidgets OpenGL PrintSupport Svg SerialPort Test)
find_package(Threads REQUIRED)
find_package(PkgConfig REQUIRED)
pkg_check_modules(FFMPEG REQUIRED IMPORTED_TARGET libavformat libavcodec libavutil libswresample libswscale)
pkg_check_modules(RTMIDI REQUIRED IMPORTED_TARGET rtmidi)
pkg_check_modules(PULSE REQUIRED IMPORTED_TARGET libpulse)
# Their packages ask for options that callers don't need and that don't fit the precompiled headers.
set_target_properties(PkgConfig::RTMIDI PkgConfig::PULSE PROPERTIES INTERFACE_COMPILE_OPTIONS "")
pkg_check_modules(USB REQUIRED IMPORTED_TARGET libusb)
pkg_check_modules(FTDI REQUIRED IMPORTED_TARGET libftdi1)
pkg_check_modules(XCB REQUIRED IMPORTED_TARGET xcb xcb-screensaver)
pkg_check_modules(CRYPTO REQUIRED IMPORTED_TARGET libcrypto)
pkg_check_modules(PUGIXML REQUIRED IMPORTED_TARGET pugixml)
pkg_check_modules(ZLIB REQUIRED IMPORTED_TARGET zlib)
pkg_check_modules(KISSFFT REQUIRED IMPORTED_TARGET kissfft-float)

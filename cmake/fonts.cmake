# The typefaces of languages that come in bundles are taken from the system, where scripts/setup has put them, into
# <build>/assets/fonts. assets/texts/fonts.json says which language needs which.
find_file(
  JAPANESE_FONT Mplus1-Bold.otf REQUIRED
  PATHS /usr/share/fonts /usr/local/share/fonts $ENV{HOME}/.local/share/fonts
  PATH_SUFFIXES opentype/mplus OTF
  DOC "M PLUS 1 Bold, of the package fonts-mplus")
set(LADLE_FONTS ${PROJECT_BINARY_DIR}/assets/fonts/FontJa.otf)
configure_file(${JAPANESE_FONT} ${LADLE_FONTS} COPYONLY)

# The scripts read this first: with --help they only print what stands at their heads.
if [[ ${1:-} = --help ]]; then
  sed -nE '1d; /^#/!q; s/^# ?//p' "$0"
  exit
fi

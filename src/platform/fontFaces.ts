import cyrillicExt from '@fontsource-variable/inter/files/inter-cyrillic-ext-wght-normal.woff2'
import cyrillic from '@fontsource-variable/inter/files/inter-cyrillic-wght-normal.woff2'
import greekExt from '@fontsource-variable/inter/files/inter-greek-ext-wght-normal.woff2'
import greek from '@fontsource-variable/inter/files/inter-greek-wght-normal.woff2'
import latinExt from '@fontsource-variable/inter/files/inter-latin-ext-wght-normal.woff2'
import latin from '@fontsource-variable/inter/files/inter-latin-wght-normal.woff2'
import vietnamese from '@fontsource-variable/inter/files/inter-vietnamese-wght-normal.woff2'
import ranges from '@fontsource-variable/inter/unicode.json'
import arabic from '@fontsource-variable/noto-sans-arabic/files/noto-sans-arabic-arabic-wght-normal.woff2'
import ethiopic from '@fontsource-variable/noto-sans-ethiopic/files/noto-sans-ethiopic-ethiopic-wght-normal.woff2'
import hebrew from '@fontsource-variable/noto-sans-hebrew/files/noto-sans-hebrew-hebrew-wght-normal.woff2'
import { pauseBefore, tryLater } from './reachability'

const files = {
  'cyrillic-ext': cyrillicExt,
  cyrillic,
  'greek-ext': greekExt,
  greek,
  vietnamese,
  'latin-ext': latinExt,
  latin,
} satisfies Record<keyof typeof ranges, string>

/**
 * The files of the typeface, and of three more fonts, because it lacks Arabic, Hebrew and Ethiopic. The ranges of those
 * three are written here: the ones in their packages contain signs that English texts use too, such as a hyphen.
 */
const faces = [
  ...Object.entries(files).map(([subset, file]) => [file, ranges[subset as keyof typeof ranges]]),
  [arabic, 'U+0600-06FF,U+0750-077F,U+08A0-08FF,U+FB50-FDFF,U+FE70-FEFC'],
  [hebrew, 'U+0590-05FF,U+FB1D-FB4F'],
  [ethiopic, 'U+1200-1399,U+2D80-2DDE,U+AB01-AB2E'],
]

// For all other scripts, and for any text until its font has loaded.
const systemFonts = ['Roboto', 'Segoe UI', 'Helvetica Neue', 'Arial', 'Liberation Sans', 'DejaVu Sans']
  .map(name => `local("${name}")`)
  .join(', ')

/** A browser asks for a font's file only once. If the network has lost it, this puts the same font anew in its place. */
function addFile(create: () => FontFace, repeats = 0): void {
  const face = create()
  document.fonts.add(face)
  const repeat = () => {
    document.fonts.delete(face)
    addFile(create, repeats + 1)
  }
  face.loaded.catch(() => tryLater(repeat, pauseBefore(repeats)))
}

/**
 * Makes one weight of the typeface available as a font family of its own. Each file loads when a text first needs it.
 */
export function addFontFamily(name: string, weight: string): void {
  document.fonts.add(new FontFace(name, systemFonts, { weight }))
  for (const [file, unicodeRange] of faces) {
    addFile(() => new FontFace(name, `url("${file}")`, { weight, unicodeRange, display: 'swap' }))
  }
}

import cyrillicExt from '@fontsource-variable/inter/files/inter-cyrillic-ext-wght-normal.woff2'
import cyrillic from '@fontsource-variable/inter/files/inter-cyrillic-wght-normal.woff2'
import greekExt from '@fontsource-variable/inter/files/inter-greek-ext-wght-normal.woff2'
import greek from '@fontsource-variable/inter/files/inter-greek-wght-normal.woff2'
import latinExt from '@fontsource-variable/inter/files/inter-latin-ext-wght-normal.woff2'
import latin from '@fontsource-variable/inter/files/inter-latin-wght-normal.woff2'
import vietnamese from '@fontsource-variable/inter/files/inter-vietnamese-wght-normal.woff2'
import ranges from '@fontsource-variable/inter/unicode.json'

const files = {
  'cyrillic-ext': cyrillicExt,
  cyrillic,
  'greek-ext': greekExt,
  greek,
  vietnamese,
  'latin-ext': latinExt,
  latin,
} satisfies Record<keyof typeof ranges, string>

// For scripts that the typeface lacks, and for all text until it has come.
const systemFonts = ['Roboto', 'Segoe UI', 'Helvetica Neue', 'Arial', 'Liberation Sans', 'DejaVu Sans']
  .map(name => `local("${name}")`)
  .join(', ')

/** Makes one weight of the typeface a family of its own. A file loads when the first text needs it. */
export function addFontFamily(name: string, weight: string): void {
  document.fonts.add(new FontFace(name, systemFonts, { weight }))
  for (const [subset, file] of Object.entries(files)) {
    const unicodeRange = ranges[subset as keyof typeof ranges]
    document.fonts.add(new FontFace(name, `url("${file}")`, { weight, unicodeRange, display: 'swap' }))
  }
}

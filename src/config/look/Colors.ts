import edition from 'edition'
import type { Edition } from '#/config/edition/Edition'
import { BasePalette } from './BasePalette'

type Palette = Readonly<
  Record<keyof typeof BasePalette, string> & Partial<Record<'splashBg' | 'splashIndicator', string>>
>

const { colours }: Edition = edition

/** The base palette with the edition's own colours. */
export const Colors: Palette = { ...BasePalette, ...colours }

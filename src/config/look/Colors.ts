import edition from 'edition'
import type { Edition } from '#/config/edition/Edition'
import { BasePalette } from './BasePalette'

type Palette = Readonly<
  Record<keyof typeof BasePalette, string> & Partial<Record<'splashBg' | 'splashIndicator', string>>
>

const { colours }: Edition = edition

/** The edition's colours over those common to all. */
export const Colors: Palette = { ...BasePalette, ...colours }

import edition from 'edition'
import type { Edition } from '#/config/edition/Edition'
import { BasePalette } from './BasePalette'

/** Names that screens read and no palette defines: what they colour keeps the platform's own look. */
type UndefinedColor =
  | 'primaryColor'
  | 'secondaryColor'
  | 'white'
  | 'defaultWhite'
  | 'black'
  | 'black2'
  | 'DefaultDefaultblack'
  | 'darkBlackColor'
  | 'blue'
  | 'defaultBlueColor'
  | 'DarkBlueColor'
  | 'red'
  | 'errorColor'
  | 'gray'
  | 'gray2'
  | 'grayColor'
  | 'Gray900'
  | 'lightGreyColor'
  | 'NormalGreyColor'
  | 'borderGreyColor'
  | 'Backgroundgrey'
  | 'BackgroundMainColor'
  | 'ProfileBG'
  | 'headerTitleColor'
  | 'SecondTitleColor'
  | 'SecondaryOrange'
  | 'SepratorColor'
  | 'navationSepratorColor'
  | 'TextfieldPlaceholderColor'
  | 'TransparentGrey50'
  | 'TransparentSecondary7'
  | 'TransparentSeprator50'
  | 'foodPrimaryColor'
  | 'foodSecondaryColor'

type Palette = Readonly<
  Record<keyof typeof BasePalette, string> &
    Partial<Record<'splashBg' | 'splashIndicator' | UndefinedColor, string>>
>

const { colours }: Edition = edition

/** The edition's colours over those common to all. */
export const Colors: Palette = { ...BasePalette, ...colours }

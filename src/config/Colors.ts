/** The edition's colour palette. A name that it lacks gives no value. */
export const Colors: { readonly [name: string]: string | undefined } = {
  Defaultwhite: '#FFFFFF',
  Defaultblack: '#000000',
  PrimaryColor700: '#286EEF',
}

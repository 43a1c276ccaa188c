import type { ImageURISource } from 'react-native'

/** The application's own pictures. */
export const Images = {} as Readonly<Record<string, ImageURISource>>

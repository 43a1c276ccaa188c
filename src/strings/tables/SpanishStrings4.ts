import { EnglishStrings } from '#/strings/EnglishStrings'
import type { Translation } from '#/strings/StringTable'
import { spanish, unread } from './spanishWording'

/** Spanish for an edition that offers taxi rides. The sign-up ends with the support's two numbers. */
export const own = {
  ...spanish,
  ...unread,
  register: 'Gracias por registrarte en {0}',
  register_msg:
    'Revisaremos tu cuenta lo antes posible.\nSi tienes preguntas, llámanos al {supportPhone} o al {secondSupportPhone}.',
  Home: 'Inicio',
  no_service_type_found: 'No se encontró ningún tipo de servicio',
  no_vehicle_found: 'No se encontró ningún vehículo',
  lblEHailing: '{brand}',
} satisfies Translation

export const SpanishStrings4 = { ...EnglishStrings, ...own }

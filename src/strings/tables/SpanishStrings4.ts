import { EnglishStrings } from '#/strings/EnglishStrings'
import { covering, type Spanish4Keys } from './coverage'
import { spanish, unread } from './spanishWording'

export const own = covering<Spanish4Keys>()({
  ...spanish,
  ...unread,
  register: 'Gracias por registrarte en {0}',
  register_msg:
    'Revisaremos tu cuenta lo antes posible.\nSi tienes preguntas, llámanos al {supportPhone} o al {secondSupportPhone}.',
  Home: 'Inicio',
  no_service_type_found: 'No se encontró ningún tipo de servicio',
  no_vehicle_found: 'No se encontró ningún vehículo',
  lblEHailing: '{brand}',
})

export const SpanishStrings4 = { ...EnglishStrings, ...own }

import type { Translation } from '#/strings/StringTable'
import { SignedUpNoticeEnglish } from './SignedUpNoticeEnglish'
import { spanish, unread } from './spanishWording'

/** Spanish for an edition that offers taxi rides and whose English is `SignedUpNoticeEnglish`. */
export const own = {
  ...spanish,
  ...unread,
  no_service_type_found: 'No se encontró ningún tipo de servicio',
  no_vehicle_found: 'No se encontró ningún vehículo',
  paymentMessage:
    'Los pagos realizados no son reembolsables. Consulta la sección 7 de nuestros Términos y condiciones.',
  start_ride: 'Iniciar viaje',
} satisfies Translation

export const SpanishStrings3 = { ...SignedUpNoticeEnglish, ...own }

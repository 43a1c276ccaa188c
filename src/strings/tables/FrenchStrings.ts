/*
 * Adds parcel texts and a few others to the shared French wording. The numbered placeholders pass
 * through withWords untouched, since it looks for letters between the braces, and formatString
 * fills them when a screen has the values. Their numbers must therefore match the order in which
 * the caller passes those values, though they may stand anywhere in the sentence. The no-break
 * space before a question mark keeps the mark from wrapping onto a line by itself.
 */
import type { Translation } from '#/strings/StringTable'
import { french } from './frenchWording'

/** French for an edition that offers taxi rides and parcels. */
export const own = {
  ...french,
  refer_share_message:
    'Je t’invite à utiliser {0} et à gagner des récompenses. Inscris-toi avec le code {1}. Télécharge l’appli ici. {2}',
  you_have_not_subscribe_to_any_plans:
    'Vous n’avez aucun abonnement. Abonnez-vous pour recevoir des courses.',
  no_service_type_found: 'Aucun type de service trouvé',
  no_vehicle_found: 'Aucun véhicule trouvé',
  INTROPAGE_PARCEL: 'Des livraisons en un instant',
  INTROPAGE__PARCEL_DESCRIPTION: 'Gagnez plus grâce à notre appli chauffeur complète.',
  canceldeliverybtntitle: 'Annuler la livraison',
  Areyoucanceldelivery: 'Annuler la livraison de {0}\u00a0?',
  btnContinueDelivery: 'CONTINUER',
  delivery_no: 'Colis n°{0}',
  lblParcel: 'Colis',
  parcelId: 'N° du colis',
  TotalDeliveryTitle: 'Total des livraisons',
  NewParcelRequsetHeaderTitle: 'Nouveau colis à livrer',
  NewParcelRequsetScheduleHeaderTitle: 'Nouvelle livraison planifiée',
  parcelScheduleReminder: 'Rappel de livraison',
  WaitingforParcel: 'En attente du colis',
  WaytoParcel: 'En route vers le colis',
  ParcelTripDescription: 'Vous avez livré le colis de',
  E_parcel_message:
    'Activez le service colis pour recevoir des demandes de livraison de documents et de petits colis.',
  ESignatureHeaderTitle: 'Signature',
  btnClear: 'EFFACER',
  package: 'Paquet',
  delivered: 'Livré',
  myOrder: 'Mes commandes',
  myNewOrder: 'Nouvelles commandes',
  noScheduleDeliveriesTitle: 'Aucune livraison planifiée',
  noUpcomingDeliveriesTitle: 'Aucune livraison à venir',
  deliveries: 'Livraisons',
  let_s_pick_parcel: 'Allons chercher le colis',
  ParcelReceived: 'Colis reçu',
  ContactUS: 'Nous contacter',
  vehicle_not_assigned: 'Aucun véhicule attribué',
} satisfies Translation

/**
 * Holds French only, with no English beneath it. A key missing here is still answered in English,
 * because setLanguage lays the table over the edition's English one.
 */
export const FrenchStrings = { ...own }

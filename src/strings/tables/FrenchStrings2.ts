/*
 * Extends the shared French wording with address, saved place and tip texts, then lays it over
 * English.
 */
import { EnglishStrings } from '#/strings/EnglishStrings'
import type { Translation } from '#/strings/StringTable'
import { french } from './frenchWording'

/** French for an edition that offers taxi rides. */
export const own = {
  ...french,
  Contacts: 'Contacts',
  AddaddressHeaderTitle: 'Ajouter une adresse',
  Name: 'Nom',
  Adressline1: 'Adresse, ligne 1',
  btnSave: 'Enregistrer',
  SavedPlaces: 'Lieux enregistrés',
  gotTip: 'Vous avez reçu un pourboire pour cette course',
  addedTipMsg: 'Merci beaucoup pour votre pourboire.',
  after_ride: 'Après {0} course(s), ',
} satisfies Translation

/**
 * The result has every English key, so it is complete even when read without the fallback in
 * Strings.
 */
export const FrenchStrings2 = { ...EnglishStrings, ...own }

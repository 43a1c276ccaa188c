/*
 * Replaces a few intro texts in a full copy of the English table. The "{brand}" slot stays in the
 * text until withWords fills it.
 */
import { EnglishStrings } from '#/strings/EnglishStrings'

/** The intro promises a payout every day. */
export const own = {
  start_ride: 'Start Ride',
  INTROPAGE1_DESCRIPTION:
    'We connect you to riders waiting to rent your car or make instant drop-off near you.',
  INTROPAGE2_TITLE: 'Everyday is payday',
  INTROPAGE2_DESCRIPTION: 'Enjoy daily cashout. You never have to go broke as you drive.',
  INTROPAGE1_TITLE: 'Earn more with {brand}',
}

export const DailyPaydayIntroEnglish = { ...EnglishStrings, ...own }

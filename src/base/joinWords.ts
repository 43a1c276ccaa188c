/** Joins words with blanks and skips the missing ones: first and last name, or dial code and phone number. */
export const joinWords = (...words: (string | null | undefined)[]): string => words.filter(Boolean).join(' ')

type Person = { first_name?: string; last_name?: string }

export const fullName = ({ first_name, last_name }: Person = {}): string => joinWords(first_name, last_name)

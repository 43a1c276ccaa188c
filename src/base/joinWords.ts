/** Those of the words that are there, with blanks between them: a name, or a number behind its dial code. */
export const joinWords = (...words: (string | null | undefined)[]): string => words.filter(Boolean).join(' ')

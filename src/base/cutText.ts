/**
 * More letters than an honest message has. With some letters, such as W, the browser measures the rest of an endless word
 * anew for each of its lines. A word of a hundred thousand would keep the page from answering for minutes.
 */
const LONGEST = 2000

/** Cuts a text that somebody else has written for the driver, because it may have any length. */
export const cutText = (text: string): string =>
  // The last letter may be one half of an emoji.
  text.length > LONGEST ? text.slice(0, LONGEST).replace(/[\ud800-\udbff]$/, '') : text

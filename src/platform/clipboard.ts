/** Tells whether the text is on the clipboard. The driver may refuse, and a page without https has none. */
export const copyToClipboard = async (text: string): Promise<boolean> =>
  (await navigator.clipboard?.writeText(text).then(
    () => true,
    () => false,
  )) ?? false

/** The application's texts in the driver's language. */
export const Strings = {
  formatString: (text: string, ..._values: (string | number)[]): string => text,
} as Readonly<Record<string, string>> & { formatString(text: string, ...values: (string | number)[]): string }

/** An error as a report shows it. Its fields do not serialise: "{}" would hide its name and message. */
export function errorText(error: unknown): string {
  if (typeof error === 'string') return error
  let text: string | undefined
  try {
    text = JSON.stringify(error)
  } catch {
    // A record that holds itself has no JSON form.
  }
  return text === undefined || text === '{}' ? String(error) : text
}

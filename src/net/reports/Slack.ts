/*
 * Turns a record of fields into lines of text and posts them to the team chat, below a header
 * about company, driver and application. `post` does one attempt; if there is no connection or
 * something throws, `postTryLater` calls it again with the next attempt number. The fields are
 * kept as they were given, while the header is built anew for each attempt. Secrets are masked by
 * `asText` as each line is written.
 */
import { BuildSettings, RunSettings } from '#/base/BuildSettings'
import { EditionConfig } from '#/config/edition/EditionConfig'
import { store } from '#/core/store/store'
import { fetchUnlessSidelined } from '#/platform/http'
import { fetchReachability } from '#/platform/reachability'
import { appInfo } from './reportFields'
import { isSecret, MASK, maskText, toMaskedJson } from './secrets'

type Fields = Record<string, unknown>

/**
 * Milliseconds, multiplied by the number of the attempt that failed.
 */
const RETRY_STEP = 5000
const MOST_RETRIES = 5

function header(title: string, networkType: string): Fields {
  const { company, user, deviceInfo } = store.getState().session
  const { appDisplayName } = EditionConfig
  // "City Cabs" becomes "City Cabs - Driver", while "City Driver" stays as it is.
  const label = appDisplayName.includes('Driver') ? appDisplayName : `${appDisplayName} - Driver`
  return {
    ':bim:': `*${label} App ${title}*`,
    companyId: company?.company_id || BuildSettings.COMPANY_ID,
    apiKey: MASK,
    userId: user?.id,
    appInfo: appInfo(networkType),
    device_info: deviceInfo ?? '',
  }
}

function asText(name: string, value: unknown): string {
  // The name decides first, so a secret is masked whatever type its value has.
  if (isSecret(name)) return MASK
  if (typeof value === 'string') return maskText(value)
  try {
    return toMaskedJson(value) ?? ''
  } catch {
    // A value without a JSON form, such as a circular record, must not cost the whole report.
    return ''
  }
}

/** Sends error reports to the operators' team chat. Callers do not wait for them, and are not told if they fail. */
export const Slack = {
  async post(
    fields: Fields,
    title = 'Error',
    channel = '#app_error_alerts',
    username = 'bot',
    icon_emoji = ':bim:',
    attempt = 1,
  ): Promise<void> {
    if (!RunSettings.ERROR_REPORT_URL) return
    const tryLater = () => Slack.postTryLater(fields, title, channel, username, icon_emoji, attempt)
    try {
      // Inside the `try`, so that a failed check of the connection also leads to another attempt.
      const { isConnected, type } = await fetchReachability()
      if (!isConnected) return tryLater()
      const text = Slack.getText(header(title, type)) + Slack.getText(fields)
      // The JSON is escaped below, because a "&" or "+" in it would otherwise be read as part of
      // the form's syntax.
      const payload = JSON.stringify({ text, channel, username, icon_emoji })
      await fetchUnlessSidelined(RunSettings.ERROR_REPORT_URL, {
        method: 'POST',
        // The team chat does not let a page read its reply, so any reply counts as delivered.
        mode: 'no-cors',
        headers: { 'Content-Type': 'application/x-www-form-urlencoded' },
        body: `payload=${encodeURIComponent(payload)}`,
      })
    } catch {
      tryLater()
    }
  },

  postTryLater(
    fields: Fields,
    title: string,
    channel: string,
    username: string,
    icon_emoji: string,
    attempt: number,
  ): void {
    // Attempts 1 to 5 each plan another one, after 5, 10, 15, 20 and 25 seconds. After the sixth
    // the report is dropped silently.
    if (attempt > MOST_RETRIES) return
    setTimeout(
      () => Slack.post(fields, title, channel, username, icon_emoji, attempt + 1),
      RETRY_STEP * attempt,
    )
  },

  /** Writes each member of a record as a line of the report. */
  getText(record: Fields): string {
    // Only null and undefined are left out; 0, false and an empty text still get a line.
    return Object.entries(record)
      .filter(([, value]) => value !== undefined && value !== null)
      .map(([name, value]) => `*${name}* : ${asText(name, value)}\n`)
      .join('')
  },

  postRequestTimerZero(tripId: unknown, tripType: unknown): void {
    Slack.post({
      event: 'Timer is 0',
      tripType,
      message: 'Time is set to 0 so screen will not be appear',
      tripId,
    })
  },

  postTripDetailsError(error: unknown, errorCode: unknown, tripId: unknown, tripType: unknown): void {
    Slack.post({ event: 'Trip Details Api Failed', errorCode, error, tripId, tripType })
  },
}

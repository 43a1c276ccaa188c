import { isId } from '#/base/ids'
import { EditionConfig } from '#/config/edition/EditionConfig'
import type { SessionRecord } from '#/core/store/store'
import { appInfo } from '#/net/reports/reportFields'
import { MASK, toMaskedJson } from '#/net/reports/secrets'
import { getEncryptedTimeStamp } from '#/rules/getEncryptedTimeStamp'
import { ApiEndpoints } from './ApiEndpoints'
import { type ApiParams, type ApiRequestOptions, PathIds } from './ApiRequestOptions'
import { APP_BASE_URL, appConfig, ENV_LOCAL } from './Environment'

/**
 * Characters that one parameter may take in an address, where each Cyrillic letter takes six. Servers refuse addresses
 * of several thousand.
 */
const LONGEST = 2000

const asText = (value: unknown): string => (typeof value === 'object' ? JSON.stringify(value) : String(value))

const holdsSecret = (name: string, value: unknown) => toMaskedJson({ [name]: value })?.includes(MASK)

/**
 * Writes parameters for the address. All servers on the way write addresses to their logs, so secrets never go there.
 * Long texts are left out if the call also has a body, which contains them.
 */
function toQuery(params: ApiParams, hasBody: boolean): string {
  const query = Object.entries(params).flatMap(([name, value]) => {
    if (value === undefined || value === null || holdsSecret(name, value)) return []
    const pairs = Array.isArray(value)
      ? value.map(element => [`${name}[]`, asText(element)])
      : [[name, asText(value)]]
    const written = String(new URLSearchParams(pairs))
    return written && !(hasBody && written.length > LONGEST) ? [written] : []
  })
  return query.length > 0 ? `?${query.join('&')}` : ''
}

/**
 * Writes a record as JSON for a header. Headers may only contain plain ASCII, so other letters are written as escapes.
 */
const asHeader = (value: object): string =>
  JSON.stringify(value).replace(
    /[^ -~]/g,
    letter => `\\u${letter.charCodeAt(0).toString(16).padStart(4, '0')}`,
  )

/**
 * The headers that describe the driver and his phone. If something in them cannot be written, the call is sent without
 * them.
 */
function describeCaller(session: SessionRecord, networkType: string) {
  try {
    const { latitude, longitude } = session.current_location?.region ?? {}
    const info = appInfo(networkType, { latitude: latitude || 0, longitude: longitude || 0 })
    const headers = { device_info: asHeader(session.deviceInfo ?? {}), app_info: asHeader(info) }
    const id = session.user?.id
    return { screen: info.screen, headers: id ? { user_id: String(id), ...headers } : headers }
  } catch {
    return { screen: '', headers: {} }
  }
}

function pathIdsOf({ params = {} }: ApiRequestOptions): readonly unknown[] {
  const { _path } = params as Record<string, unknown>
  if (_path instanceof PathIds) return _path.ids
  return _path === undefined || _path === null ? [] : [_path]
}

const PATH_WORDS = new Set(
  Object.values(ApiEndpoints)
    .filter(name => /^v\d/.test(name))
    .flatMap(path => path.split('/')),
)

/**
 * Whether all ids in the path really are ids. A list, a record, an empty text or a word such as "end" would make it the
 * path of another operation.
 */
export const hasSoundPath = (options: ApiRequestOptions): boolean =>
  pathIdsOf(options).every(id => isId(id) && !PATH_WORDS.has(String(id).toLowerCase()))

/** Writes an id so that it stays one segment of the path. Some ids come from outside and may contain anything. */
function asSegment(id: unknown): string {
  const segment = encodeURIComponent(String(id))
  // A browser reads "." and ".." as steps in the path even when they are encoded, so they are encoded twice.
  return /^\.\.?$/.test(segment) ? segment.replaceAll('.', '%252E') : segment
}

/** All that one call sends, made from the session as it is now. */
export function buildRequest(options: ApiRequestOptions, session: SessionRecord, networkType: string) {
  const { endPoint, params = {}, method = 'post', baseUrl, forceLive, headers } = options
  const { _path, company_uuid, ...sent } = params as Record<string, unknown>
  const hasBody = method !== 'get' && method !== 'delete'
  const path = [endPoint, ...pathIdsOf(options).map(asSegment)].join('/')
  const url = (forceLive || appConfig.CURRENT_ENV === ENV_LOCAL ? baseUrl : APP_BASE_URL) + path
  const caller = describeCaller(session, networkType)
  return {
    path,
    url,
    address: url + toQuery(sent, hasBody),
    method,
    screen: caller.screen,
    params: sent,
    body: hasBody ? (params instanceof FormData ? params : sent) : undefined,
    headers: {
      Authorization: session.token || '',
      Accept: 'application/json',
      apikey: String(company_uuid || session.company?.company_uuid || EditionConfig.uuid),
      'Accept-Language': session.language?.keyword || 'en',
      validation: getEncryptedTimeStamp(),
      ...headers,
      ...caller.headers,
    },
  }
}

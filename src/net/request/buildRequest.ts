import { isId } from '#/base/ids'
import { EditionConfig } from '#/config/edition/EditionConfig'
import type { SessionRecord } from '#/core/store/store'
import { appInfo } from '#/net/reports/reportFields'
import { MASK, toMaskedJson } from '#/net/reports/secrets'
import { getEncryptedTimeStamp } from '#/rules/getEncryptedTimeStamp'
import { ApiEndpoints } from './ApiEndpoints'
import { type ApiParams, type ApiRequestOptions, PathIds } from './ApiRequestOptions'
import { APP_BASE_URL, appConfig, ENV_LOCAL } from './Environment'

/** Servers refuse addresses of more than some thousand characters. */
const LONGEST = 2000

const asText = (value: unknown): string => (typeof value === 'object' ? JSON.stringify(value) : String(value))

const holdsSecret = (name: string, value: unknown) => toMaskedJson({ [name]: value })?.includes(MASK)

/**
 * Parameters as the address carries them. Whatever stands in an address is written to the logs of every server on
 * the way: secrets never go there. What is too long for it stays out when a body carries it as well.
 */
function toQuery(params: ApiParams, hasBody: boolean): string {
  const query = new URLSearchParams()
  for (const [name, value] of Object.entries(params)) {
    if (value === undefined || value === null || holdsSecret(name, value)) continue
    if (hasBody && asText(value).length > LONGEST) continue
    if (Array.isArray(value)) for (const element of value) query.append(`${name}[]`, asText(element))
    else query.append(name, asText(value))
  }
  return query.size > 0 ? `?${query}` : ''
}

/** Headers carry plain letters only; so written, a name in any other script is still the same JSON. */
const asHeader = (value: object): string =>
  JSON.stringify(value).replace(
    /[^ -~]/g,
    letter => `\\u${letter.charCodeAt(0).toString(16).padStart(4, '0')}`,
  )

/** Who calls and from where. A call goes out without it rather than not at all. */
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

/** In the place of an id, a list, a record, an empty text or a word such as "end" would reach another operation. */
export const hasSoundPath = (options: ApiRequestOptions): boolean =>
  pathIdsOf(options).every(id => isId(id) && !PATH_WORDS.has(String(id).toLowerCase()))

/** An id as one segment of a path, whatever it holds: some come from outside. */
function asSegment(id: unknown): string {
  const segment = encodeURIComponent(String(id))
  // A browser reads "." and ".." as steps in the path even when they are encoded, so they are encoded twice.
  return /^\.\.?$/.test(segment) ? segment.replaceAll('.', '%252E') : segment
}

/** All that one call sends, formed from the session of this moment. */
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

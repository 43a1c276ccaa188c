import { isRequestPopup } from '#/core/navigation/jobRoutes'
import { inTime } from '#/platform/connection'
import { readSealed, writeSealed } from '#/platform/sealedStorage'
import { readTabNote, writeTabNote } from '#/platform/tabNotes'
import { store } from './store'

// A phone that is short of memory may end the page whenever the driver opens the camera. So the form that he is filling
// in is kept on the phone until he leaves it, together with the forms beneath it, and the same tab opens them again. The
// phone may even end the whole browser, and with it the tab. So a form that was left at the camera opens in any tab for a
// while.
// Photos have an entry of their own, so that they are not written again with each letter that he types. Earlier builds
// know only one form, and a phone may go back to such a build. So the top form is kept as they expect it, and they
// ignore those beneath.
const ENTRY = 'form'
const PHOTOS = 'form photos'

/** The tab's note with the route key of the top form. Another tab does not have it, so it does not open the forms. */
const TAB_NOTE = 'form'

/** Milliseconds after which kept forms are not opened again. */
const ONE_SITTING = 12 * 3_600_000

/** Milliseconds for which a form that was left at the camera opens without the tab's note. */
const CAMERA_TIME = 30 * 60_000

/** Milliseconds for which a typed password is kept. After that, somebody else may have the phone. */
const PASSWORD_STAYS = 10 * 60_000

/** A route of the navigator. A form that is opened again with the same `key` finds what was entered there. */
export type FormRoute = { key: string; name: string; params?: object }

type KeptForm = { route: FormRoute; isSignedIn: boolean; at: number; entries: Record<string, unknown> }

type TopForm = KeptForm & {
  beneath?: readonly KeptForm[]
  /** Whether the phone has lost a photo. Then the driver takes the next ones with its own camera app, outside the browser. */
  losesCameraPhotos?: boolean
}

type KeptPhoto = { fileName: string; base64: string }
type KeptPhotos = Partial<Record<string, KeptPhoto>>

/** The open forms, the lowest first. */
let forms: readonly KeptForm[] = []
/** The photos of one form only: the one in which the latest photo was taken. */
let pictures: { key?: string; photos: KeptPhotos } = { photos: {} }
/** Whether the forms come from the last page and have not been opened again yet. */
let isWaiting = false
let isGathering = false

const write = (...args: Parameters<typeof writeSealed>): Promise<void> =>
  writeSealed(...args).catch(error => console.log('The form cannot be kept', error))

const isSignedIn = () => store.getState().session.is_logged_in === true

const formOf = (key: string | undefined) => forms.find(({ route }) => route.key === key)

/** Saves the forms. Changes made at the same time are saved together. */
function save(): void {
  if (isGathering) return
  isGathering = true
  queueMicrotask(() => {
    isGathering = false
    const top = forms.at(-1)
    const { losesCameraPhotos } = store.getState().session
    write(ENTRY, top ? ({ ...top, beneath: forms.slice(0, -1), losesCameraPhotos } satisfies TopForm) : null)
  })
}

function setForms(changed: readonly KeptForm[]): void {
  forms = changed
  isWaiting = false
  writeTabNote(TAB_NOTE, forms.at(-1)?.route.key ?? null)
  save()
  if (!pictures.key || formOf(pictures.key)) return
  pictures = { photos: {} }
  write(PHOTOS, null)
}

export function forgetForm(): void {
  if (forms.length > 0) setForms([])
}

const isWithin = (time: number, { at }: KeptForm) => Math.abs(Date.now() - at) <= time

const isLeftAtCamera = (form: TopForm) =>
  (!!form.entries.isAtCamera || !!form.losesCameraPhotos) && isWithin(CAMERA_TIME, form)

/** Drops a typed password that is too old to be restored. */
function withoutOldPassword(form: KeptForm): KeptForm {
  const { password, ...texts } = Object(form.entries.texts)
  return !password || isWithin(PASSWORD_STAYS, form) ? form : { ...form, entries: { ...form.entries, texts } }
}

/** Reads the forms that the last page has kept. Call it before anything is drawn. */
export async function restoreForm(): Promise<void> {
  const read = (entry: string) => readSealed(entry).catch(() => undefined)
  const [kept, photos] = (await Promise.all([ENTRY, PHOTOS].map(read))) as [
    // One earlier build stored a list of forms.
    TopForm | KeptForm[] | null | undefined,
    typeof pictures | null | undefined,
  ]
  if (!kept && !photos) return
  const all = [kept ?? []].flat().flatMap(({ beneath = [], ...form }: TopForm) => [...beneath, form])
  const top = all.at(-1)
  const isOurs = top && (top.route.key === readTabNote(TAB_NOTE) || isLeftAtCamera(top))
  if (photos) pictures = photos
  setForms(isOurs && isWithin(ONE_SITTING, top) ? all.map(withoutOldPassword) : [])
  isWaiting = forms.length > 0
}

export const keptPhotos = (key: string): KeptPhotos => (pictures.key === key ? pictures.photos : {})

/**
 * Whether to open a form again. Before the sign-in that is always so; a signed-in driver only gets forms in which he
 * has entered something.
 */
const isUnfinished = ({ route, entries, ...kept }: KeptForm) =>
  !kept.isSignedIn ||
  Object.values(entries).some(value => value !== undefined) ||
  Object.values(keptPhotos(route.key)).some(Boolean)

/** The forms that were open when the last page ended. Only the first call returns them. */
export function formsToReopen(): FormRoute[] {
  const isOurs = (form: KeptForm) => isWaiting && form.isSignedIn === isSignedIn() && isUnfinished(form)
  const routes = forms.filter(isOurs).map(({ route }) => route)
  isWaiting = false
  return routes
}

/**
 * Forgets the forms that are no longer open. After a reload it waits until something else than the splash or a request
 * shows, because the forms are opened again only then.
 */
export function noteFormRoutes(routes: readonly { key: string; name: string }[]): void {
  if (isWaiting && routes.every(({ name }) => name === 'Splash' || isRequestPopup(name))) return
  const open = forms.filter(({ route }) => routes.some(({ key }) => key === route.key))
  if (open.length < forms.length) setForms(open)
}

/** Begins to keep this form, which has just opened above the others. */
export function openForm(route: FormRoute): void {
  if (!formOf(route.key))
    setForms([...forms, { route, isSignedIn: isSignedIn(), at: Date.now(), entries: {} }])
}

export const keptEntry = (key: string, name: string): unknown => formOf(key)?.entries[name]

/** Keeps a value that was entered in a form. Does nothing if the form has closed meanwhile. */
export function keepEntry(key: string, name: string, value: unknown): void {
  const form = formOf(key)
  if (!form) return
  const changed = { ...form, at: Date.now(), entries: { ...form.entries, [name]: value } }
  forms = forms.map(each => (each === form ? changed : each))
  save()
}

/** Whether a text that the driver has typed is kept with an open form, so that it is still there after a reload. */
export const isTextKept = (text: string): boolean =>
  forms.some(({ entries }) => JSON.stringify(entries).includes(JSON.stringify(text)))

/** A value kept with the top form, for a screen that belongs to it and lies above it. */
export const keptAbove = (name: string): unknown => forms.at(-1)?.entries[name]

export function keepAbove(name: string, value: unknown): void {
  const top = forms.at(-1)
  if (top) keepEntry(top.route.key, name, value)
}

/** Keeps photos of a form. Resolves when they are saved, if that has failed, or if the storage does not answer. */
export async function keepPhotos(key: string, changes: KeptPhotos): Promise<void> {
  if (!formOf(key)) return
  const photos = { ...keptPhotos(key) }
  for (const [subject, photo] of Object.entries(changes))
    photos[subject] = photo && { fileName: photo.fileName, base64: photo.base64 }
  pictures = { key, photos }
  await inTime(write(PHOTOS, pictures, { asChange: true, isLarge: true })).catch(() => {})
}

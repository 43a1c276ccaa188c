import { isRequestPopup } from '#/core/navigation/jobRoutes'
import { readSealed, writeSealed } from '#/platform/sealedStorage'
import { readTabNote, writeTabNote } from '#/platform/tabNotes'
import { store } from './store'

// A phone short of memory may end the page as it opens the camera, each time anew. So the form that the driver is at
// stays on the phone until he leaves it, with those from which he has opened it, and the same tab comes back to them.
// Photos have an entry of their own, which is not written anew with each letter that he types.
// Earlier builds know of one form only, and a phone may go back to one: they find the top form as they have written it,
// and disregard those beneath.
const ENTRY = 'form'
const PHOTOS = 'form photos'

/** Names the route of the form on top. Another tab has no such note, and begins anew. */
const TAB_NOTE = 'form'

/** Milliseconds. Who comes back later begins anew as well. */
const ONE_SITTING = 12 * 3_600_000

/** Milliseconds, as for a code. Later the phone may lie in other hands. */
const PASSWORD_STAYS = 10 * 60_000

/** A route as the navigator knows it. Opened again with its key, it finds what was entered. */
export type FormRoute = { key: string; name: string; params?: object }

type KeptForm = { route: FormRoute; isSignedIn: boolean; at: number; entries: Record<string, unknown> }

type TopForm = KeptForm & { beneath?: readonly KeptForm[] }

type KeptPhoto = { fileName: string; base64: string }
type KeptPhotos = Partial<Record<string, KeptPhoto>>

/** The lowest first. */
let forms: readonly KeptForm[] = []
/** Those of the form that has taken the last one. */
let pictures: { key?: string; photos: KeptPhotos } = { photos: {} }
/** The forms are the last page's, and not open yet. */
let isWaiting = false
let isGathering = false

const write = (...args: Parameters<typeof writeSealed>): Promise<void> =>
  writeSealed(...args).catch(error => console.log('The form cannot be kept', error))

const isSignedIn = () => store.getState().session.is_logged_in === true

const formOf = (key: string | undefined) => forms.find(({ route }) => route.key === key)

/** Once for all that changes at the same time. */
function save(): void {
  if (isGathering) return
  isGathering = true
  queueMicrotask(() => {
    isGathering = false
    const top = forms.at(-1)
    write(ENTRY, top ? ({ ...top, beneath: forms.slice(0, -1) } satisfies TopForm) : null)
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

/** A password that has been chosen comes back for a while only. */
function withoutOldPassword(form: KeptForm): KeptForm {
  const { password, ...texts } = Object(form.entries.texts)
  return !password || isWithin(PASSWORD_STAYS, form) ? form : { ...form, entries: { ...form.entries, texts } }
}

/** To be called before anything is drawn. */
export async function restoreForm(): Promise<void> {
  const [kept, photos] = (await Promise.all([ENTRY, PHOTOS].map(readSealed))) as [
    // One build has kept a list.
    TopForm | KeptForm[] | null | undefined,
    typeof pictures | null | undefined,
  ]
  if (!kept && !photos) return
  const all = [kept ?? []].flat().flatMap(({ beneath = [], ...form }: TopForm) => [...beneath, form])
  const top = all.at(-1)
  const isOurs = top?.route.key === readTabNote(TAB_NOTE)
  if (photos) pictures = photos
  setForms(top && isOurs && isWithin(ONE_SITTING, top) ? all.map(withoutOldPassword) : [])
  isWaiting = forms.length > 0
}

export const keptPhotos = (key: string): KeptPhotos => (pictures.key === key ? pictures.photos : {})

/** A newcomer comes back to his step in any case, a driver only to what he has entered and not sent. */
const isUnfinished = ({ route, entries, ...kept }: KeptForm) =>
  !kept.isSignedIn || Object.keys(entries).length > 0 || Object.values(keptPhotos(route.key)).some(Boolean)

/** The forms at which the last page ended, once. */
export function formsToReopen(): FormRoute[] {
  const isOurs = (form: KeptForm) => isWaiting && form.isSignedIn === isSignedIn() && isUnfinished(form)
  const routes = forms.filter(isOurs).map(({ route }) => route)
  isWaiting = false
  return routes
}

/** Forgets each form that is open no more. They wait for the end of the splash, and of a request that comes first. */
export function noteFormRoutes(routes: readonly { key: string; name: string }[]): void {
  if (isWaiting && routes.every(({ name }) => name === 'Splash' || isRequestPopup(name))) return
  const open = forms.filter(({ route }) => routes.some(({ key }) => key === route.key))
  if (open.length < forms.length) setForms(open)
}

/** From now on this form is kept, above those that are open. */
export function openForm(route: FormRoute): void {
  if (!formOf(route.key))
    setForms([...forms, { route, isSignedIn: isSignedIn(), at: Date.now(), entries: {} }])
}

export const keptEntry = (key: string, name: string): unknown => formOf(key)?.entries[name]

/** What a form that has closed still has to say is disregarded. */
export function keepEntry(key: string, name: string, value: unknown): void {
  const form = formOf(key)
  if (!form) return
  const changed = { ...form, at: Date.now(), entries: { ...form.entries, [name]: value } }
  forms = forms.map(each => (each === form ? changed : each))
  save()
}

/** For a screen that lies over the top form, belongs to it and comes back with it. */
export const keptAbove = (name: string): unknown => forms.at(-1)?.entries[name]

export function keepAbove(name: string, value: unknown): void {
  const top = forms.at(-1)
  if (top) keepEntry(top.route.key, name, value)
}

/** Settles when the photos are on the phone, or cannot be. */
export async function keepPhotos(key: string, changes: KeptPhotos): Promise<void> {
  if (!formOf(key)) return
  const photos = { ...keptPhotos(key) }
  for (const [subject, photo] of Object.entries(changes))
    photos[subject] = photo && { fileName: photo.fileName, base64: photo.base64 }
  pictures = { key, photos }
  await write(PHOTOS, pictures, { asChange: true, isLarge: true })
}

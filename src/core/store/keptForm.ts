import { isRequestPopup } from '#/core/navigation/jobRoutes'
import { readSealed, writeSealed } from '#/platform/sealedStorage'
import { readTabNote, writeTabNote } from '#/platform/tabNotes'
import { store } from './store'

// A phone short of memory may end the page as it opens the camera, each time anew. So the form that the driver is at
// stays on the phone until he leaves it, and the same tab comes back to it. Photos have an entry of their own, which is
// not written anew with each letter that he types.
const ENTRY = 'form'
const PHOTOS = 'form photos'

/** Names the form's route. Another tab has no such note, and begins anew. */
const TAB_NOTE = 'form'

/** Milliseconds. Who comes back later begins anew as well. */
const ONE_SITTING = 12 * 3_600_000

/** A route as the navigator knows it. Opened again with its key, it finds what was entered. */
export type FormRoute = { key: string; name: string; params?: object }

type KeptForm = { route: FormRoute; isSignedIn: boolean; at: number; entries: Record<string, unknown> }

type KeptPhoto = { fileName: string; base64: string }
type KeptPhotos = Partial<Record<string, KeptPhoto>>

let form: KeptForm | undefined
let photos: KeptPhotos = {}
/** The form is the last page's, and not open yet. */
let isWaiting = false
let isGathering = false

const write = (...args: Parameters<typeof writeSealed>): Promise<void> =>
  writeSealed(...args).catch(error => console.log('The form cannot be kept', error))

const isSignedIn = () => store.getState().session.is_logged_in === true

const isOpen = (key: string) => form?.route.key === key

function clear(): void {
  form = undefined
  photos = {}
  isWaiting = false
  writeTabNote(TAB_NOTE, null)
  write(ENTRY, null)
  write(PHOTOS, null)
}

export function forgetForm(): void {
  if (form) clear()
}

/** To be called before anything is drawn. */
export async function restoreForm(): Promise<void> {
  const [kept, pictures] = (await Promise.all([ENTRY, PHOTOS].map(readSealed))) as [
    KeptForm | null | undefined,
    { key: string; photos: KeptPhotos } | null | undefined,
  ]
  if (!kept && !pictures) return
  const isOurs = kept?.route.key === readTabNote(TAB_NOTE)
  if (!kept || !isOurs || Math.abs(Date.now() - kept.at) > ONE_SITTING) return clear()
  form = kept
  photos = pictures && isOpen(pictures.key) ? pictures.photos : {}
  isWaiting = true
}

/** A newcomer comes back to his step in any case, a driver only to what he has entered and not sent. */
const isUnfinished = ({ entries, ...kept }: KeptForm) =>
  !kept.isSignedIn || Object.keys(entries).length > 0 || Object.values(photos).some(Boolean)

/** The form at which the last page ended, once. */
export function formToReopen(): FormRoute | undefined {
  const isOurs = isWaiting && form?.isSignedIn === isSignedIn() && isUnfinished(form)
  const route = isOurs ? form?.route : undefined
  isWaiting = false
  return route
}

/** Forgets the form once it is open no more. It waits for the end of the splash, and of a request that comes first. */
export function noteFormRoutes(routes: readonly { key: string; name: string }[]): void {
  const isToCome = isWaiting && routes.every(({ name }) => name === 'Splash' || isRequestPopup(name))
  if (!isToCome && !routes.some(({ key }) => isOpen(key))) forgetForm()
}

/** Once for all that changes at the same time. */
function save(): void {
  if (isGathering) return
  isGathering = true
  queueMicrotask(() => {
    isGathering = false
    if (form) write(ENTRY, form)
  })
}

/** From now on this form is kept, in the place of any other. */
export function openForm(route: FormRoute): void {
  if (isOpen(route.key)) return
  forgetForm()
  form = { route, isSignedIn: isSignedIn(), at: Date.now(), entries: {} }
  writeTabNote(TAB_NOTE, route.key)
  save()
}

export const keptEntry = (key: string, name: string): unknown =>
  isOpen(key) ? form?.entries[name] : undefined

/** What a form that has closed still has to say is disregarded. */
export function keepEntry(key: string, name: string, value: unknown): void {
  if (!form || !isOpen(key)) return
  form = { ...form, at: Date.now(), entries: { ...form.entries, [name]: value } }
  save()
}

/** For a screen that lies over the form, belongs to it and comes back with it. */
export const keptAbove = (name: string): unknown => form?.entries[name]

export function keepAbove(name: string, value: unknown): void {
  if (form) keepEntry(form.route.key, name, value)
}

export const keptPhotos = (key: string): KeptPhotos => (isOpen(key) ? photos : {})

/** Settles when the photos are on the phone, or cannot be. */
export async function keepPhotos(key: string, changes: KeptPhotos): Promise<void> {
  if (!isOpen(key)) return
  photos = { ...photos }
  for (const [subject, photo] of Object.entries(changes))
    photos[subject] = photo && { fileName: photo.fileName, base64: photo.base64 }
  await write(PHOTOS, { key, photos }, { asChange: true, isLarge: true })
}

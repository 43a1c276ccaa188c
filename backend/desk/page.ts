// The script of the desk's page. The browser gets this file, only without its types.

import type { Cell } from '../core/Feature'
import type { LogEntry } from '../core/WorldLog'
import type { DeskState } from './deskState'
import type { DriverRow } from './driverRows'

const list = document.getElementById('log')

/**
 * A phone on the road reports its position every few seconds. Only the last report stays in the log, or these would
 * hide everything else.
 */
function replaceLastPosition(row: HTMLElement, title: string): void {
  const [report] = /^(\w+ (is at|gets setLocation)|MQTT_PUBLISH)/.exec(title) ?? []
  if (!report) return
  list?.querySelector(`[data-report="${report}"]`)?.remove()
  row.dataset.report = report
}

function draw({ id, time, kind, title, failed, details }: LogEntry): void {
  const shown = document.getElementById(`entry-${id}`)
  const row = shown ?? document.createElement('details')
  row.id = `entry-${id}`
  row.className = failed ? 'failed' : ''
  const summary = document.createElement('summary')
  const about = document.createElement('small')
  about.textContent = `${new Date(time).toLocaleTimeString()} ${kind}`
  summary.append(about, title)
  const text = document.createElement('pre')
  text.textContent = JSON.stringify(details, null, 2)
  row.replaceChildren(summary, text)
  if (shown) return
  replaceLastPosition(row, title)
  list?.prepend(row)
}

function contentOf(cell: Cell): Node | string {
  if (typeof cell !== 'object') return String(cell)
  // The address of the desk may name its world. Its links must then lead into the same one.
  return Object.assign(document.createElement('a'), { ...cell, target: '_blank', search: location.search })
}

function fill(table: string, rows: Cell[][]): void {
  const drawn = rows.map(cells => {
    const row = document.createElement('tr')
    for (const cell of cells) row.insertCell().append(contentOf(cell))
    return row
  })
  document.getElementById(table)?.replaceChildren(...drawn)
}

const clock = (seconds: number) =>
  [seconds / 3600, (seconds / 60) % 60, seconds % 60]
    .map(part => String(Math.floor(part)).padStart(2, '0'))
    .join(':')

const onRoad = ({ name, online, hours, place, queue, trips }: DriverRow) => [
  name,
  online.join(', ') || 'offline',
  Object.entries(hours)
    .map(([date, seconds]) => `${date}: ${clock(seconds)}`)
    .join(', '),
  place ? `${place.address} (${place.latitude}, ${place.longitude})` : '',
  queue,
  trips.at(-1) ?? '',
]

const cars = document.getElementById('cars')

/** Draws a driver's car. A car that is already on the map glides to its new place. */
function drawCar({ id, name, place }: DriverRow): void {
  if (!place) return
  const shown = document.getElementById(`car-${id}`)
  const car = shown ?? document.createElementNS('http://www.w3.org/2000/svg', 'g')
  car.style.transform = `translate(${place.x}px, ${place.y}px)`
  if (shown) return
  car.id = `car-${id}`
  car.role = 'img'
  car.ariaLabel = name
  car.innerHTML = '<circle r="60"/><text x="90" y="40"></text>'
  const text = car.querySelector('text')
  if (text) text.textContent = name
  cars?.append(car)
}

function drawDrivers(drivers: DriverRow[]): void {
  fill(
    'drivers',
    drivers.map(({ id, name, dial_code, phone_number, password, state, code, topics }) => [
      String(id),
      name,
      `${dial_code} ${phone_number}`,
      password,
      state,
      code,
      topics,
    ]),
  )
  fill('road', drivers.filter(({ online, place }) => place || online.length > 0).map(onRoad))
  drivers.forEach(drawCar)
}

type Field = HTMLInputElement | HTMLSelectElement

const fieldsOf = (form: Element) => [...form.querySelectorAll<Field>('[name]')]

const isSwitch = (field: Field): field is HTMLInputElement => field.type === 'checkbox'

/**
 * Fills in the preset value of a field, which may change with the state of the world. A value that somebody has typed
 * stays.
 */
function fillIn(field: Field, value: string): void {
  if (field.dataset.own) return
  if (isSwitch(field)) field.checked = value === 'Y'
  else field.value = value
}

function drawState({ drivers, hindrances, fields, panels }: DeskState): void {
  drawDrivers(drivers)
  for (const [title, rows] of Object.entries(panels)) fill(`panel-${title}`, rows)
  for (const [name, hindrance] of Object.entries(hindrances)) {
    const form = document.getElementById(`action-${name}`)
    form?.querySelector('button')?.toggleAttribute('disabled', !!hindrance)
    form?.querySelector('small')?.replaceChildren(hindrance)
  }
  for (const [name, values] of Object.entries(fields)) {
    const form = document.getElementById(`action-${name}`)
    for (const field of form ? fieldsOf(form) : []) fillIn(field, String(values[field.name]))
  }
}

const events = new EventSource(`/desk/events${location.search}`)
// Each connection first sends the whole log again, so the old list is emptied.
events.onopen = () => list?.replaceChildren()
events.onmessage = ({ data }) => draw(JSON.parse(data))
events.addEventListener('state', ({ data }) => drawState(JSON.parse(data)))

const textIn = (field: Field) => (isSwitch(field) ? (field.checked ? 'Y' : 'N') : field.value)

for (const form of document.forms) {
  form.addEventListener('input', ({ target }) => {
    if (target instanceof HTMLElement) target.dataset.own = 'yes'
  })
  form.addEventListener('submit', event => {
    event.preventDefault()
    fetch(form.action + location.search, {
      method: 'POST',
      headers: { 'Content-Type': 'application/json' },
      body: JSON.stringify(Object.fromEntries(fieldsOf(form).map(field => [field.name, textIn(field)]))),
    })
  })
}

// The script of the desk page; the browser gets it as it stands here, without its types.
import type { LogEntry } from '../WorldLog'
import type { DriverRow } from './driverRows'

const list = document.getElementById('log')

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
  if (!shown) list?.prepend(row)
}

function drawDrivers(drivers: DriverRow[]): void {
  const rows = drivers.map(({ name, dial_code, phone_number, password, state, code, topics }) => {
    const row = document.createElement('tr')
    for (const text of [name, `${dial_code} ${phone_number}`, password, state, code, topics])
      row.insertCell().textContent = text
    return row
  })
  document.getElementById('drivers')?.replaceChildren(...rows)
}

const events = new EventSource(`/desk/events${location.search}`)
// Each connection begins with all that the log holds.
events.onopen = () => list?.replaceChildren()
events.onmessage = ({ data }) => draw(JSON.parse(data))
events.addEventListener('drivers', ({ data }) => drawDrivers(JSON.parse(data)))

const textIn = (field: HTMLInputElement) =>
  field.type === 'checkbox' ? (field.checked ? 'Y' : 'N') : field.value

for (const form of document.forms)
  form.addEventListener('submit', event => {
    event.preventDefault()
    const fields = [...form.querySelectorAll<HTMLInputElement>('[name]')]
    fetch(form.action + location.search, {
      method: 'POST',
      headers: { 'Content-Type': 'application/json' },
      body: JSON.stringify(Object.fromEntries(fields.map(field => [field.name, textIn(field)]))),
    })
  })

// Listens to a driver's inbox as the application does, and only writes down what comes.
import mqtt from 'mqtt'

const topic = new URLSearchParams(location.search).get('topic') ?? ''
const driver = topic.split('/').at(-1)

function write(label: string, text = label): void {
  const line = document.createElement('p')
  line.ariaLabel = label
  line.textContent = text
  document.body.replaceChildren(line)
}

const link = mqtt.connect(`ws://${location.host}/mqtt`, { clientId: `${driver}_listener` })
link.on('message', (_topic, payload) => write(JSON.parse(payload.toString()).trip_id, payload.toString()))
link.subscribe(topic, { qos: 1 }, () => write('Listening'))

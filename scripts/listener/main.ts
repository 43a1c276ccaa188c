// Listens to a driver's inbox as the application does, but only writes down what comes.
import mqtt from 'mqtt'

const params = new URLSearchParams(location.search)
const topic = params.get('topic') ?? ''
const driver = topic.split('/').at(-1)

function write(label: string, text = label): void {
  const line = document.createElement('p')
  line.ariaLabel = label
  line.textContent = text
  document.body.replaceChildren(line)
}

let heard = 0
const link = mqtt.connect(`${params.get('broker')}mqtt`, { clientId: `${driver}_listener` })
link.on('message', (_topic, payload) => write(String(++heard), payload.toString()))
link.subscribe(topic, { qos: 1 }, () => write('Listening'))

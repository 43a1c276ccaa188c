/*
 * Feeds a real broker through a stream made by hand, to check that atOnce lets it handle several
 * packets that arrive in one go. Replies are gathered in a buffer and awaited there.
 */
import { Duplex } from 'node:stream'
import { Aedes } from 'aedes'
import { expect, test } from 'vitest'
import { atOnce } from '../backend/core/broker'

const CONNECT = Buffer.from('\x10\x0d\0\x04MQTT\x04\x02\0\x1e\0\x01x', 'latin1')
const PUBLISH = Buffer.from('\x30\x04\0\x01ab', 'latin1')
const PING = Buffer.from([0xc0, 0])
const PONG = Buffer.from([0xd0, 0])

test('the broker understands packets that have come together, and that the stream hands out one by one', async () => {
  const broker = await Aedes.createBroker()
  let replies = Buffer.alloc(0)
  const stream = new Duplex({
    read() {},
    write(reply, _, done) {
      replies = Buffer.concat([replies, reply])
      done()
    },
  })
  const read = stream.read.bind(stream)
  let sizes: number[] = []
  // A read without a size gets the length of the next packet, so the stream hands them out singly;
  // a given size, even 0, passes unchanged.
  stream.read = size => read(size ?? sizes.shift())
  function send(...packets: Buffer[]): void {
    sizes = packets.map(({ length }) => length)
    for (const packet of packets) stream.push(packet)
    // So the stream itself looks whether there is more.
    stream.read(0)
  }

  broker.handle(atOnce(stream), {} as never)
  send(CONNECT)
  await expect.poll(() => replies.length).toBeGreaterThan(0)
  // The ping comes last, so its answer shows that the broker got past both messages before it.
  send(PUBLISH, PUBLISH, PING)
  await expect.poll(() => replies.includes(PONG)).toBe(true)
  expect(stream.destroyed).toBe(false)
  await new Promise<void>(resolve => broker.close(resolve))
})

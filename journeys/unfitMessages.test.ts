import { expect, journey } from './journey'
import { services } from './services'

for (const service of services) {
  const { shows, events } = service

  journey(
    `${service.name}: messages in a wrong format are dropped, and work goes on`,
    async ({ page, desk }) => {
      const dropped: string[] = []
      page.on('console', message => {
        if (/was dropped|cannot be read/.test(message.text())) dropped.push(message.text())
      })
      const reported = async () =>
        (await desk.log())
          .filter(({ title }) => title === 'MQTT Event Dropped')
          .map(({ details }) => Object(details).data.errorMsg)
      const write = (event: string, body: object) =>
        desk.do('inbox', { driver: '1', event, body: JSON.stringify(body) })

      await service.startWork(page, desk)
      await write(events.request, service.requestBody(['end', 7], 'Dove Street'))
      await expect.poll(reported).toEqual([expect.stringMatching(/id\b/)])
      await expect(shows.popup(page)).toBeHidden()

      await service.request(desk)
      await service.accept(page)
      await write('ReceiveMessage', { message: { text: 'Hello' } })
      // This cancellation names no job, so the phone asks the server, which says that the job goes on.
      await write(events.cancellation, { trip_id: [1] })
      await desk.do('message', { type: 'driver_change', data: '{"trip_id":{}}' })
      await expect.poll(() => dropped).toHaveLength(3)

      await page.reload()
      await service.reopen?.(page)
      await expect(shows.accepted(page)).toBeVisible()
    },
  )
}

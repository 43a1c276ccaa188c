/*
 * Takes one job of each service from request to end with `isDrawn` on. `watchRoad` begins once the
 * driver is at work, and the check it returns runs after each stage, so the stages must keep the
 * order of a real job.
 */
import { journey } from './journey'
import { watchRoad } from './roadWatch'
import { services } from './services'

journey.override('isDrawn', true)

journey.for(services)(
  'the map of a $name job is calm and clear from the request to the end',
  async (service, { page, desk }) => {
    await service.startWork(page, desk)
    const expectCalm = await watchRoad(page)
    // In this edition the taxi's map follows the car. All others show the whole road.
    const isFramed = service.name !== 'taxi'
    // For a taxi both names stay undefined.
    const pickup = isFramed ? 'pickup' : undefined
    const destination = isFramed ? 'destination' : undefined

    await service.request(desk)
    await service.accept(page)
    await expectCalm(pickup)
    await service.pickUp(page, desk)
    await expectCalm(destination)
    await service.drive(desk)
    await expectCalm(destination)
    await service.end(page, desk)
    await expectCalm(pickup)
  },
)

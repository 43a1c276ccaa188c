import { journey } from './journey'
import { watchRoad } from './roadWatch'
import { services } from './services'

journey.override('isDrawn', true)

journey.for(services)(
  'a driver sees his $name job calmly from end to end',
  async (service, { page, desk }) => {
    await service.startWork(page, desk)
    const expectCalm = await watchRoad(page)
    // This edition's taxi map keeps to the car. All others frame the road.
    const isFramed = service.name !== 'taxi'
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

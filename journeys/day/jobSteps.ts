import type { Locator, Page } from 'playwright'
import { confirmCash, handOver, sign, takePhoto } from '../deliverySteps'
import * as food from '../foodSteps'
import type { Desk } from '../journey'
import { services } from '../services'
import { button } from '../steps'
import type { Entry } from './books'
import type { Kind, Moment, PlannedJob } from './plan'

type Step = {
  /** Shows only while the driver can take this step. */
  sign(page: Page): Locator
  take(page: Page, desk: Desk, entry: Entry): Promise<void>
  /** The call that tells the server of this step. */
  call: RegExp
  /**
   * What the driver presses, one after the other, if the server has not heard him. The proof of a handover is still
   * there. Absent where the phone itself goes on.
   */
  again?(job: PlannedJob): string[]
  /** Opens the screen on which a handover is proved. */
  openProof?(page: Page, job: PlannedJob): Promise<void>
}

export const serviceOf = (kind: Kind) => {
  const service = services.find(({ name }) => name === kind)
  if (!service) throw new Error(`There is no service "${kind}"`)
  return service
}

/** The desk's action with which the customer asks for the driver, and its fields. */
export function requestOf(job: PlannedJob) {
  const { kind, road, payment, isAssigned, isUntold, isBooked, isGivenAsleep, fate } = job
  const form = kind === 'taxi' ? 'request' : `${kind}-request`
  const fields = {
    // Tara's wallet holds enough for a day.
    rider: 'Tara',
    payment,
    pickup: road.from,
    dropoff: road.to,
    accepted: isAssigned ? 'Y' : 'N',
    told: isUntold ? 'N' : 'Y',
    // Orders cannot be booked ahead.
    ...(isBooked && { scheduled: 'Y' }),
    // Even a request that the driver is to miss needs some seconds until a busy phone shows it.
    seconds: fate.end === 'missed' || isGivenAsleep ? '8' : '600',
  }
  return [form, fields] as const
}

const press = (name: string) => (page: Page) => button(page, name).click()

const isCash = ({ payment }: PlannedJob) => payment.startsWith('cash')

/** The driver's steps, each under the moment after which it comes. */
type Steps = Record<Moment, Step>

function stepsOf(kind: Kind, own: Pick<Steps, 'arrived' | 'aboard'> & Partial<Steps>): Steps {
  const { shows, paths } = serviceOf(kind)
  const answer = (page: Page) => shows.acceptButton(page).or(button(page, 'OKAY'))
  return {
    asked: { sign: answer, take: page => answer(page).click(), call: paths.job },
    accepted: { sign: shows.accepted, take: press('ARRIVED'), call: paths.job, again: () => ['ARRIVED'] },
    ended: {
      sign: shows.doneButton,
      async take(page, _, { job: { stars } }) {
        if (stars) await page.getByRole('radio', { name: String(stars), exact: true }).click()
        await shows.doneButton(page).click()
      },
      call: /\/rating/,
    },
    ...own,
  }
}

const ride = (kind: 'taxi' | 'rental') =>
  stepsOf(kind, {
    arrived: {
      sign: page => button(page, 'PICK UP'),
      take: press('PICK UP'),
      call: serviceOf(kind).paths.job,
      again: () => ['PICK UP'],
    },
    aboard: {
      sign: serviceOf(kind).shows.underWay,
      async take(page) {
        await button(page, 'COMPLETE').click()
        await button(page, 'Yes').click()
      },
      call: serviceOf(kind).paths.end,
      again: () => ['COMPLETE', 'Yes'],
    },
  })

const handover = (
  openProof: Required<Step>['openProof'],
  step: Pick<Step, 'sign' | 'call' | 'again'>,
): Step => ({
  ...step,
  openProof,
  async take(page, _, { job }) {
    await openProof(page, job)
    await (job.proof === 'photo' ? takePhoto(page) : sign(page))
    await handOver(page)
  },
})

function delivery(kind: 'parcel' | 'cargo'): Steps {
  const received = `${kind.toUpperCase()} RECEIVED`
  const { shows, paths } = serviceOf(kind)
  return stepsOf(kind, {
    arrived: handover(press(received), {
      sign: page => button(page, received),
      call: paths.job,
      again: () => [received, 'NEXT'],
    }),
    aboard: handover(
      async (page, job) => {
        await button(page, 'COMPLETE').click()
        if (kind === 'parcel' && isCash(job)) await confirmCash(page)
      },
      {
        sign: shows.underWay,
        call: paths.end,
        again: job => [
          'COMPLETE',
          ...(kind === 'parcel' && isCash(job) ? ['PROCEED TO CONFIRM'] : []),
          'NEXT',
        ],
      },
    ),
  })
}

const atVendor = (page: Page) => button(page, 'COMPLETE PICKUP')

const order = stepsOf('food', {
  accepted: {
    sign: food.pickupCard,
    async take(page) {
      await food.pickupCard(page).click()
      await button(page, 'REACHED PICKUP LOCATION').click()
    },
    call: food.foodService.paths.job,
    again: () => ['REACHED PICKUP LOCATION'],
  },
  arrived: {
    sign: atVendor,
    async take(page, desk, { id }) {
      await desk.do('food-vendor', { order: String(id) })
      await food.askForItems(page)
    },
    call: food.foodService.paths.job,
    again: () => ['COMPLETE PICKUP'],
  },
  aboard: {
    sign: food.underWay,
    async take(page, _, { job }) {
      await food.openDelivery(page)
      if (isCash(job)) await button(page, 'COLLECT CASH').click()
      await button(page, 'COMPLETE ORDER').click()
    },
    call: food.foodService.paths.end,
    again: () => ['COMPLETE ORDER'],
  },
})

export const steps: Record<Kind, Steps> = {
  taxi: ride('taxi'),
  rental: ride('rental'),
  parcel: delivery('parcel'),
  cargo: delivery('cargo'),
  food: order,
}

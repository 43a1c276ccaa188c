/*
 * Works out which bonuses a driver can reach and has reached. Nothing is stored: each request
 * takes the jobs from the history, picks those that count for a program, turns them into figures
 * and compares these with the targets. The list of achievements replays the jobs one by one to
 * find when a target was met, while the details judge all counted jobs at once.
 */
import type { Driver } from '../../core/drivers.ts'
import { refusal, success } from '../../core/http.ts'
import type { Route } from '../../core/Route.ts'
import { SERVICE } from '../../core/services.ts'
import type { World } from '../../core/World.ts'
import { dateOf, dayBefore, jobsBetween } from '../../jobs/history.ts'
import { type Job, stageOf } from '../../jobs/Job.ts'

/**
 * The number of jobs is the least that must be completed, and the amount is the bonus for it.
 */
type Target = { title: string; jobs: number; amount: number }

/**
 * The details route finds a program by its _id, so no two programs may share one.
 */
type Program = {
  _id: string
  title: string
  service: number
  /** The targets are counted for each day, not for the whole period. */
  isDaily: boolean
  /** Only jobs that are requested between these hours count. */
  hours?: [from: number, until: number]
  targets: Target[]
}

/** In per cent: how many requests a driver may refuse at most, and how many of his jobs he may cancel. */
const MOST = { rejection: 20, cancellation: 10 }

/**
 * Every service gets its own daily program, with an id made from its key, such as every-day-taxi.
 * Taxi has the evening program as well.
 */
const programs: Program[] = [
  ...Object.entries(SERVICE).map(([name, service]) => ({
    _id: `every-day-${name}`,
    title: 'Every day counts',
    service,
    isDaily: true,
    targets: [
      { title: 'First job of the day', jobs: 1, amount: 1 },
      { title: 'Six jobs in a day', jobs: 6, amount: 8 },
    ],
  })),
  {
    _id: 'busy-evenings',
    title: 'Busy evenings',
    service: SERVICE.taxi,
    isDaily: false,
    hours: [16, 22],
    targets: [{ title: 'Twenty evening trips', jobs: 20, amount: 40 }],
  },
]

/** In days: how long all programs have been running when a world begins, and how long they still run. */
const RUN = { before: 10, after: 20 }

function recordOf(world: World, { _id, title, isDaily, hours }: Program) {
  const first = dayBefore(world, RUN.before)
  // Without hours both values stay undefined. With them, setHours returns a time in milliseconds
  // on the first day. It changes the date it is called on, hence the copy: start_date still needs
  // the untouched one.
  const [time_based_start, time_based_end] = (hours ?? []).map(hour => new Date(first).setHours(hour))
  return {
    _id,
    incentive_title: title,
    start_date: first.toISOString(),
    end_date: dayBefore(world, -RUN.after).toISOString(),
    is_time_based: hours ? 1 : 0,
    time_based_start,
    time_based_end,
    calculation_interval: isDaily ? 2 : 1,
    incentive_terms: `<p>Refuse no more than ${MOST.rejection}% of your requests, and cancel no more than ${MOST.cancellation}% of your jobs.</p>`,
  }
}

const dayOf = (time: number) => new Date(time).toDateString()

/** The jobs that count for a program, the oldest first. */
function jobsFor(world: World, driver: Driver, { service, hours: [from, until] = [0, 24] }: Program): Job[] {
  // The end is exclusive: for 16 to 22, a job offered at 21:59 counts and one at 22:00 does not. A
  // program without hours covers the whole day.
  const isInHours = (hour: number) => hour >= from && hour < until
  // The hour is that of the offer, while the order, and later the day, follow dateOf.
  return jobsBetween(world, driver, { since: Number(dayBefore(world, RUN.before)) })
    .filter(job => job.service.type === service && isInHours(new Date(job.offered).getHours()))
    .sort((one, other) => dateOf(one) - dateOf(other))
}

/**
 * Without any jobs the division gives NaN, which becomes 0, so an empty day breaks no limit.
 */
const perCent = (part: number, whole: number) => Math.round((100 * part) / whole) || 0

/**
 * Missed requests count as refused. Cancellations are measured against the jobs that were not
 * refused: of 10 jobs with 2 refused and 1 cancelled, the ratios are 20 and, rounded from 12.5,
 * 13.
 */
function figuresOf(jobs: Job[]) {
  const refused = jobs.filter(job => ['refused', 'missed'].includes(stageOf(job))).length
  const cancelled = jobs.filter(job => stageOf(job) === 'cancelled by the driver').length
  return {
    rejection_ratio: perCent(refused, jobs.length),
    cancellation_ratio: perCent(cancelled, jobs.length - refused),
    total_completed: jobs.filter(({ takings }) => takings).length,
  }
}

type Figures = ReturnType<typeof figuresOf>

/**
 * The limits are inclusive, so a rejection ratio of exactly 20 still passes. The details route
 * spreads these keys into its answer, so renaming one changes what the application receives.
 */
const criteriaMet = (figures: Figures, target: Target) => ({
  rejection_ratio: figures.rejection_ratio <= MOST.rejection,
  cancellation_ratio: figures.cancellation_ratio <= MOST.cancellation,
  completed_rides: figures.total_completed >= target.jobs,
})

/**
 * The targets that the driver has reached, each with the job that first met all of its conditions. A target counts once
 * a day or once in all.
 */
function achievementsOf(world: World, driver: Driver, program: Program) {
  const jobs = jobsFor(world, driver, program)
  const roundOf = (job: Job) => (program.isDaily ? dayOf(dateOf(job)) : 'all')
  // Makes one list of jobs for each day, or a single one for a program that runs over the whole
  // period. Days without jobs do not appear.
  const rounds = [...new Set(jobs.map(roundOf))].map(round => jobs.filter(job => roundOf(job) === round))
  return rounds.flatMap(round => {
    // Takes the figures as they stood after each job. If the first request of a day is refused and
    // the next ones are completed, the ratio falls from 100 to 50, 33, 25 and 20, so the target
    // for one job is met only at the fifth.
    const steps = round.map((job, index) => ({
      date: dateOf(job),
      figures: figuresOf(round.slice(0, index + 1)),
    }))
    return program.targets.flatMap(target => {
      // The first step that meets all conditions counts, and later refusals do not take the bonus
      // back.
      const step = steps.find(({ figures }) => Object.values(criteriaMet(figures, target)).every(Boolean))
      // flatMap drops the empty list, so a target that was not reached leaves no entry.
      if (!step) return []
      return {
        incentive_info: { incentive_title: program.title },
        date: step.date,
        target_title: target.title,
        incentive_amount: target.amount,
        target_json: JSON.stringify(step.figures),
      }
    })
  })
}

/**
 * The service type may arrive as text, hence the conversion. An unknown type gives an empty list.
 */
const programsOf = (service: unknown) => programs.filter(program => program.service === Number(service))

const ofService = { method: 'GET', needs: ['driver_id', 'service_type'] } as const

/** The bonuses that the company offers. */
export const incentiveRoutes: Route[] = [
  {
    ...ofService,
    path: 'v3.2/incentive/ongoing',
    answer: (world, { params }) =>
      success(
        programsOf(params.service_type).map(program => ({ incentive_program: recordOf(world, program) })),
      ),
  },
  {
    ...ofService,
    path: 'v3.2/incentive/achieved',
    // Sorts across all programs of the service, with the latest achievement first.
    answer: (world, { params }, driver) =>
      success({
        list: programsOf(params.service_type)
          .flatMap(program => achievementsOf(world, driver, program))
          .sort((one, other) => other.date - one.date),
      }),
  },
  {
    method: 'GET',
    path: 'v3.2/incentive/ongoing/details',
    needs: ['incentive_id'],
    answer(world, { params }, driver) {
      const program = programs.find(({ _id }) => _id === params.incentive_id)
      if (!program) return refusal('There is no such incentive')
      // A daily program looks at today's jobs only, any other at the whole period so far. These
      // are the current figures, so a condition that was met earlier can read as unmet after
      // further refusals.
      const figures = figuresOf(
        jobsFor(world, driver, program).filter(
          job => !program.isDaily || dayOf(dateOf(job)) === dayOf(Date.now()),
        ),
      )
      return success({
        achived_targets: program.targets.map(target => ({
          title: target.title,
          rewared_amount: target.amount,
          ...criteriaMet(figures, target),
          achived_rejection_ratio: figures.rejection_ratio,
          target_rejection_ratio: MOST.rejection,
          achived_cancellation_ratio: figures.cancellation_ratio,
          target_cancellation_ratio: MOST.cancellation,
          achived_completed_rides: figures.total_completed,
          target_completed_rides: target.jobs,
        })),
      })
    },
  },
]

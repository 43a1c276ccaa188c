import { type ApiRequest, file, problem, success } from '../core/http.ts'
import { ownOrigin } from '../core/origins.ts'
import type { Route } from '../core/Route.ts'
import type { Place } from '../town/town.ts'
import { pointAt } from '../town/town.ts'
import { townGround, townShapes, townStyles } from '../town/townPicture.ts'
import type { JobAnswer } from './answers.ts'
import { acknowledge } from './answers.ts'
import { jobWithId } from './history.ts'
import type { Job } from './Job.ts'

/**
 * Reads an encoded polyline. It contains steps, in turn of latitude and longitude. Each letter has five bits, and the
 * lowest bit of a step is its sign.
 */
function decodePath(text: string): Place[] {
  const steps = (text.match(/[_-~]*[?-^]/g) ?? []).map(letters => {
    const bits = [...letters].reduceRight((sum, letter) => sum * 32 + ((letter.charCodeAt(0) - 63) % 32), 0)
    return bits % 2 ? -(bits + 1) / 2 : bits / 2
  })
  const path: Place[] = []
  let [latitude, longitude] = [0, 0]
  for (let index = 0; index + 1 < steps.length; index += 2) {
    latitude += steps[index] ?? 0
    longitude += steps[index + 1] ?? 0
    path.push({ latitude: latitude / 1e5, longitude: longitude / 1e5 })
  }
  return path
}

/** Stores the way from this parameter in the job. */
export const keepingPath =
  (pathParam: string): JobAnswer =>
  (job, params, ...call) => {
    job.path = decodePath(String(params[pathParam] ?? ''))
    return acknowledge(job, params, ...call)
  }

/** The address of the picture of a job's way. Empty as long as the phone has not reported the way. */
export const pictureOf = ({ id, path }: Job, request: ApiRequest): string =>
  path?.length ? `${ownOrigin(request)}/pictures/paths/${id}` : ''

export const pathPicture: JobAnswer = (job, _params, _world, request) =>
  success(job.path?.length ? { image_url: pictureOf(job, request) } : {})

/** In metres. The picture shows so much around the way. */
const MARGIN = 120

function draw(path: Place[]): string {
  const points = path.map(pointAt).map(([east, north]) => [Math.round(east), Math.round(-north)] as const)
  const [xs, ys] = [points.map(([x]) => x), points.map(([, y]) => y)]
  const [x, y] = [Math.min(...xs) - MARGIN, Math.min(...ys) - MARGIN]
  const box = [x, y, Math.max(...xs) + MARGIN - x, Math.max(...ys) + MARGIN - y].join(' ')
  return `<svg xmlns="http://www.w3.org/2000/svg" width="640" height="320" viewBox="${box}" style="background: ${townGround}">
    <style>${townStyles}</style>${townShapes}
    <polyline points="${points.join(' ')}" fill="none" stroke="#1c2430" stroke-width="6"
      stroke-linecap="round" stroke-linejoin="round" vector-effect="non-scaling-stroke"/>
  </svg>`
}

export const pathPictureRoute: Route = {
  method: 'GET',
  for: 'anyone',
  path: '/pictures/paths/:id',
  answer(world, { params }) {
    const path = jobWithId(world, params.id)?.path
    return path?.length ? file('image/svg+xml', draw(path)) : problem(404, 'There is no such picture')
  },
}

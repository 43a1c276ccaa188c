/*
 * Holds the questions that the company asks beyond the usual ones, sends them to the app and keeps
 * each driver's answers. A question belongs to a driver or to a vehicle, and the type in a request
 * selects which are meant; a world that does not ask much has none. Answers are stored as text per
 * driver, go back to the app with the list of questions, and reach the desk through answersOf.
 */
import { type Driver, perDriver } from '../../core/drivers.ts'
import { problem, refusal, success } from '../../core/http.ts'
import { asksMuch, isOwnerOf, OWNER, recordsIn } from '../../core/papers.ts'
import type { Route } from '../../core/Route.ts'
import type { World } from '../../core/World.ts'

const KIND = { text: 1, date: 2, several: 3, one: 4 }

type Field = {
  id: number
  owner: number
  title: string
  kind: number
  /**
   * 'Y' and 1 both mean mandatory, 'N' and 0 both optional. The table below mixes the forms, so a
   * test must accept either.
   */
  is_mandatory: string | number
  /** The titles of the options, by their keys. */
  options?: Record<string, string>
}

const fields: Field[] = [
  { id: 1, owner: OWNER.driver, title: 'Licence number', kind: KIND.text, is_mandatory: 'Y' },
  { id: 2, owner: OWNER.driver, title: 'Licence expires', kind: KIND.date, is_mandatory: 1 },
  {
    id: 3,
    owner: OWNER.driver,
    title: 'Languages',
    kind: KIND.several,
    is_mandatory: 'N',
    options: { en: 'English', es: 'Spanish', ar: 'Arabic' },
  },
  {
    id: 4,
    owner: OWNER.vehicle,
    title: 'Fuel',
    kind: KIND.one,
    is_mandatory: 'Y',
    options: { petrol: 'Petrol', electric: 'Electric', '-1': 'Other' },
  },
  { id: 5, owner: OWNER.vehicle, title: 'Seats', kind: KIND.text, is_mandatory: 0 },
]

const fieldsFor = (world: World, type: unknown) =>
  fields.filter(({ owner }) => asksMuch(world) && owner === Number(type))

const optionsOf = ({ options = {} }: Field) => ({
  extra_filed_options: Object.entries(options).map(([key, title]) => ({ title, key })),
})

/**
 * The keys are the very objects in fields, so a copy of a field would find no answer.
 */
const valuesOf = perDriver(() => new Map<Field, string>())

/** The driver's answers as the desk shows them: title and answer. */
export const answersOf = (driver: Driver): [string, string][] =>
  [...valuesOf(driver)].map(([{ title, kind, options }, value]) => {
    // Dates are kept in seconds, hence the factor 1000: '86400' is shown as Fri Jan 02 1970 where
    // the clock runs on UTC. An answer that is no number, or is 0, falls through and is shown as
    // it stands.
    if (kind === KIND.date && Number(value)) return [title, new Date(Number(value) * 1000).toDateString()]
    // Several choices share one string, parted by commas: 'en,ar' becomes 'English, Arabic'. Text
    // without options is not split, so its commas survive, and an unknown key is shown as itself.
    const keys = options ? value.split(',') : [value]
    return [title, keys.map(key => options?.[key] ?? key).join(', ')]
  })

/** The company's own questions about a driver or his vehicle. */
export const extraFieldRoutes: Route[] = [
  {
    method: 'GET',
    path: 'v3.2/base/extra_fields_type',
    needs: ['company_id', 'type'],
    answer: (world, { params }, driver) =>
      success({
        extra_field_list: fieldsFor(world, params.type).map(field => ({
          company_extra_field_id: field.id,
          field_title: field.title,
          title: field.title,
          field_type: field.kind,
          is_mandatory: field.is_mandatory,
          field_value: valuesOf(driver).get(field),
          // The platform sends the options of some fields with the list, and those of others only when it is asked for
          // them.
          config_json: field.kind === KIND.one ? optionsOf(field) : undefined,
        })),
      }),
  },
  {
    method: 'GET',
    path: 'v3.2/base/extra_field_options',
    needs: ['company_id', 'extra_field_id'],
    answer(_, { params }) {
      // The lookup goes through all fields, whatever their owner and however much the world asks.
      const field = fields.find(({ id }) => id === Number(params.extra_field_id))
      return field ? success(optionsOf(field)) : refusal('There is no such field')
    },
  },
  {
    method: 'POST',
    path: 'v3.2/base/extra_fields',
    needs: ['type', 'type_id', 'fields'],
    answer(world, { params }, driver) {
      if (!isOwnerOf(driver, params)) return problem(403, 'This belongs to another driver')
      const records = recordsIn(params.fields)
      if (!records) return problem(400, 'fields is no list')
      // The company's fields lead here, not the records sent. Records with other ids are ignored,
      // and a field without a record counts as an empty answer, which replaces an earlier one if
      // the field is optional.
      const given = fieldsFor(world, params.type).map(field => {
        const record = records.find(
          ({ company_extra_field_id }) => Number(company_extra_field_id) === field.id,
        )
        return { field, value: String(record?.field_value ?? '') }
      })
      // Spaces alone count as missing. Nothing is stored before this check has passed, so a
      // refused request leaves the earlier answers whole.
      const missing = given.find(({ field, value }) => ['Y', 1].includes(field.is_mandatory) && !value.trim())
      if (missing) return refusal(`${missing.field.title} is missing`)
      for (const { field, value } of given) valuesOf(driver).set(field, value)
      return success()
    },
  },
]

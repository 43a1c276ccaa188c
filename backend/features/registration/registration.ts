/*
 * Shows the desk what drivers who are not yet registered have handed in, and lets it admit them.
 * The joined routes fill the accounts, papers, vehicle details and answers, and the panel gathers
 * these into rows whenever it is asked. Admitting a driver sets isRegistered, which takes him out
 * of newcomersIn and so out of the panel.
 */
import type { DeskAction } from '../../core/DeskAction.ts'
import { type Driver, driversIn, driverWithId } from '../../core/drivers.ts'
import type { Cell, Feature } from '../../core/Feature.ts'
import { pictureCell } from '../../core/objectStore.ts'
import { DOCUMENT_STATUS, papersOf } from '../../core/papers.ts'
import { vehicleDetailsOf } from '../../core/vehicles.ts'
import type { World } from '../../core/World.ts'
import { accountRoutes } from './accounts.ts'
import { answersOf, extraFieldRoutes } from './extraFields.ts'
import { stepRoutes } from './steps.ts'

const newcomersIn = (world: World) => driversIn(world).filter(({ isRegistered }) => !isRegistered)

/**
 * Parts that are empty, undefined or 0 drop out, so a group with nothing given becomes an empty
 * string, and dossierOf then leaves out its row.
 */
const listed = (...parts: unknown[]) => parts.filter(Boolean).join(', ')

/** Everything that a newcomer has sent, each thing with its name. */
function dossierOf(driver: Driver): Cell[][] {
  const { user, details } = driver
  const { bankAccount, documents } = papersOf(driver)
  // The image is split off to become a picture cell of its own; otherwise its address would appear
  // among the vehicle's texts.
  const { image, ...vehicle } = vehicleDetailsOf(driver)
  const photo = (address: string) => pictureCell('Open the photo', address)
  return [
    ['Details', listed(user.email, details.address, details.gender, details.operator_id)],
    ['Photo', photo(user.image)],
    ['Bank account', listed(...Object.values(bankAccount))],
    ['Vehicle', driver.vehicle ? listed(driver.vehicle, ...Object.values(vehicle)) : ''],
    ['Vehicle photo', photo(image)],
    ...documents.map(({ document_title, document_path }) => [document_title, photo(document_path)]),
    ...answersOf(driver),
  ].filter(([, given]) => given)
}

const letIn: DeskAction = {
  name: 'let-in',
  label: 'Let a newcomer in',
  // Proposes the last newcomer in the list, or an empty id when nobody waits.
  fields: world => ({ driver: newcomersIn(world).at(-1)?.user.id ?? '' }),
  hindrance: world => (newcomersIn(world).length ? undefined : 'Nobody is waiting'),
  run(world, fields) {
    const driver = Object.assign(driverWithId(world, fields.driver), { isRegistered: true, is_active: 1 })
    // Admission approves all his documents as well, whatever status they had before.
    for (const document of papersOf(driver).documents) document.document_status = DOCUMENT_STATUS.approved
  },
}

export const registration: Feature = {
  title: 'Registration',
  routes: [...accountRoutes, ...stepRoutes, ...extraFieldRoutes],
  actions: [letIn],
  panels: [
    {
      title: 'Newcomers',
      columns: ['Driver', 'What', 'Handed in'],
      rows: world =>
        newcomersIn(world).flatMap(driver => {
          // The name goes in front of each pair of the dossier, which makes up the three columns.
          const { id, first_name, last_name } = driver.user
          return dossierOf(driver).map(row => [`${id} ${first_name} ${last_name}`, ...row])
        }),
    },
  ],
}

/*
 * Stores what a driver sends about his bank account, his documents and his vehicle. Papers go to
 * papersOf and fileDocument, the vehicle to the driver and his vehicle details. Brands and models
 * are fixed tables, and the details route checks the chosen pair against the same tables that the
 * two list routes send out.
 */
import { problem, refusal, success } from '../../core/http.ts'
import { documentTypesFor, fileDocument, isOwnerOf, papersOf, recordsIn } from '../../core/papers.ts'
import type { Route } from '../../core/Route.ts'
import { vehicleDetailsOf, vehicleIdOf } from '../../core/vehicles.ts'

const brands = [
  { id: 1, title: 'Aster' },
  { id: 2, title: 'Borealis' },
]

const models = [
  { id: 11, title: 'Saloon', brand_id: 1 },
  { id: 12, title: 'Estate', brand_id: 1 },
  { id: 21, title: 'City', brand_id: 2 },
  { id: 22, title: 'Carrier', brand_id: 2 },
]

/** The steps in which a driver sends his bank account, his documents and his vehicle. */
export const stepRoutes: Route[] = [
  {
    method: 'POST',
    path: 'v3.2/driver/account',
    needs: ['user_id', 'user_type', 'bank_name', 'account_name', 'account_number'],
    answer(_, { params: { bank_name, account_name, account_number, ifsc, account_type } }, driver) {
      // The whole account is replaced, not merged. ifsc and account_type are not among the needs,
      // so leaving them out of a later request drops the earlier values.
      papersOf(driver).bankAccount = { bank_name, account_name, account_number, ifsc, account_type }
      return success()
    },
  },
  {
    method: 'GET',
    path: 'v3.2/base/documents_type',
    needs: ['company_id', 'document_types'],
    answer: (world, { params }) => success({ document_list: documentTypesFor(world, params.document_types) }),
  },
  {
    method: 'POST',
    path: 'v3.2/base/documents',
    needs: ['type', 'type_id', 'documents'],
    answer(world, { params }, driver) {
      if (!isOwnerOf(driver, params)) return problem(403, 'This belongs to another driver')
      const wanted = documentTypesFor(world, params.type).map(({ document_type_id }) => document_type_id)
      const records = recordsIn(params.documents)
      // All records are checked before the first is filed, so one bad record keeps the whole
      // request from being stored. If recordsIn gives no list, the optional chain yields undefined
      // and the request is refused as well; an empty array would pass and file nothing.
      if (
        !records?.every(
          ({ document_id, document_path }) => wanted.includes(Number(document_id)) && document_path,
        )
      )
        return problem(400, 'documents is no list of documents that the company wants')
      for (const { document_id, document_title, document_path } of records)
        fileDocument(world, driver, {
          type: Number(params.type),
          document_type_id: Number(document_id),
          document_title: String(document_title),
          document_path: String(document_path),
        })
      return success()
    },
  },
  {
    method: 'GET',
    path: 'v3.2/vehicle/brand/:company',
    answer: () => success({ vehicle_brand_list: brands }),
  },
  {
    method: 'GET',
    path: 'v3.2/vehicle/model/:company',
    // The models of all brands go out together, whatever company the path names, and brand_id
    // tells which brand each belongs to.
    answer: () => success({ vehicle_model_list: models }),
  },
  {
    method: 'POST',
    path: 'v3.2/vehicle/details',
    needs: ['brand_id', 'model_id', 'manufacturer', 'number_plate', 'color', 'image'],
    answer(_, { params }, driver) {
      const brand = brands.find(({ id }) => id === Number(params.brand_id))
      // The model has to belong to the brand: brand 1 with model 21 is refused, because model 21
      // has brand_id 2. With an unknown brand the comparison is against undefined and no model
      // fits.
      const model = models.find(
        ({ id, brand_id }) => id === Number(params.model_id) && brand_id === brand?.id,
      )
      if (!brand || !model) return refusal('This brand has no such model')
      // The plate is kept on the driver himself and the rest in his vehicle details, with the
      // titles of brand and model instead of their ids. Nothing is written until the pair is
      // accepted.
      driver.vehicle = String(params.number_plate)
      Object.assign(vehicleDetailsOf(driver), {
        brand_name: brand.title,
        model_name: model.title,
        manufacturer: String(params.manufacturer),
        color: String(params.color),
        image: String(params.image),
      })
      return success({ id: vehicleIdOf(driver) })
    },
  },
]

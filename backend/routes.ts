/*
 * Joins the routes of all features; a feature without any adds none.
 */
import { routeTable } from './core/routeTable.ts'
import { features } from './features.ts'

export const findRoute = routeTable(features.flatMap(({ routes = [] }) => routes))

import { locationIndexOnEdgeOrPath } from './locationIndexOnEdgeOrPath'
import { encode } from './tripPathEncoding'

/** What can be done with a line of places. */
export const PolylineUtils = { encode, locationIndexOnEdgeOrPath }

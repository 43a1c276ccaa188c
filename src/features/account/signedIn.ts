import { store } from '#/core/store/store'

/** The id of the driver who is signed in at this moment. */
export const driverId = () => store.getState().session.user?.id

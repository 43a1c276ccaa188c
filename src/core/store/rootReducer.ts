/*
 * Joins five reducers into the state of the application; `common` and `login` return the state
 * they get whatever the action, so no dispatch changes them.
 */
import { combineReducers } from 'redux'
import type { Action } from './actions'
import { chats } from './chats'
import { session } from './session'
import { trip } from './trip'

const firstCommon = { isCustomer: true, userType: '2', isVip: false, isGuest: false }
const common = (state = firstCommon, _action: Action) => state
const login = (state = { mobile_number: '' }, _action: Action) => state

export const rootReducer = combineReducers({ common, login, session, trip, chats })

export type State = ReturnType<typeof rootReducer>

import type { Feature } from '../../core/Feature.ts'
import { signInRoutes } from './signIn.ts'

export const auth: Feature = { title: 'Signing in', routes: signInRoutes }

/*
 * Maps the routes for signing in and registering to their screens, all of which slide in. The
 * intro is imported directly, so it comes with this table and can be drawn without waiting for a
 * script of its own. The others are fetched when they first open, since no row states an urgency.
 */
import type { AuthParams } from '#/core/navigation/params/auth'
import { IntroScreen } from '#/features/auth/IntroScreen/IntroScreen'
import { onDemand } from '#/shell/onDemand'
import { noGesture, type Routes, slide } from './Route'

/**
 * `noGesture` and `slide` set different options, so the intro keeps both: it slides in but cannot
 * be swiped away. `DriverExtraFields` and `VehicleExtraFields` come from one module, as do the two
 * upload screens. Once one of a pair has loaded, the other needs no second download, but it has
 * its own `onDemand` state and still passes through `lazy` at its first opening.
 */
export const authRoutes: Routes<AuthParams> = {
  IntroScreen: { screen: IntroScreen, ...noGesture, ...slide },
  ForgotPassword: {
    screen: onDemand(
      async () => (await import('#/features/auth/ForgotPassword/ForgotPassword')).ForgotPassword,
    ),
    ...slide,
  },
  LoginWithPassword: {
    screen: onDemand(
      async () => (await import('#/features/auth/LoginWithPassword/LoginWithPassword')).LoginWithPassword,
    ),
    ...slide,
  },
  OtpVerification: {
    screen: onDemand(
      async () => (await import('#/features/auth/OtpVerification/OtpVerification')).OtpVerification,
    ),
    ...slide,
  },
  ResetPassword: {
    screen: onDemand(async () => (await import('#/features/auth/ResetPassword/ResetPassword')).ResetPassword),
    ...slide,
  },
  RegisterBasicDetails: {
    screen: onDemand(
      async () =>
        (await import('#/features/registration/RegisterBasicDetails/RegisterBasicDetails'))
          .RegisterBasicDetails,
    ),
    ...slide,
  },
  AddBankAccount: {
    screen: onDemand(
      async () => (await import('#/features/registration/AddBankAccount/AddBankAccount')).AddBankAccount,
    ),
    ...slide,
  },
  DriverExtraFields: {
    screen: onDemand(
      async () => (await import('#/features/registration/ExtraFields/ExtraFields')).DriverExtraFields,
    ),
    ...slide,
  },
  UploadDocumentsDriver: {
    screen: onDemand(
      async () =>
        (await import('#/features/registration/UploadDocuments/UploadDocuments')).UploadDocumentsDriver,
    ),
    ...slide,
  },
  AddVehicle: {
    screen: onDemand(async () => (await import('#/features/registration/AddVehicle/AddVehicle')).AddVehicle),
    ...slide,
  },
  VehicleExtraFields: {
    screen: onDemand(
      async () => (await import('#/features/registration/ExtraFields/ExtraFields')).VehicleExtraFields,
    ),
    ...slide,
  },
  UploadDocumentsVehicle: {
    screen: onDemand(
      async () =>
        (await import('#/features/registration/UploadDocuments/UploadDocuments')).UploadDocumentsVehicle,
    ),
    ...slide,
  },
}

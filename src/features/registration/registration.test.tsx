import { afterEach, describe, expect, test, vi } from 'vitest'
import { page } from 'vitest/browser'
import { BuildSettings } from '#/base/BuildSettings'
import { getDefautDriverConfig } from '#/config/company/getDefautDriverConfig'
import type { CountryRecord } from '#/config/look/countries'
import { NavigationService } from '#/core/navigation/NavigationService'
import type { RouteParams } from '#/core/navigation/RouteParams'
import { type SessionRecord, setSessionField, setTripField, store } from '#/core/store/store'
import { IntroScreen } from '#/features/auth/IntroScreen/IntroScreen'
import { untilAnswered } from '#/net/needs'
import { RemoteLogger } from '#/net/reports/RemoteLogger'
import { uploadImageOnS3 } from '#/net/uploadImageOnS3'
import { answerByPath, lost, refused } from '#/testing/answerByPath'
import { changeEdition } from '#/testing/changeEdition'
import { button, field, toast } from '#/testing/controls'
import { heldAnswers } from '#/testing/heldAnswers'
import { Elsewhere, mountStack } from '#/testing/mount'
import { openRoutes } from '#/testing/openRoutes'
import { reloadPage } from '#/testing/reloadPage'
import { startSession } from '#/testing/session'
import { setOnline } from '#/testing/setOnline'
import { newPhoto, takePhoto } from '#/testing/takePhoto'
import { SelectCountry } from '#/ui/choices/SelectCountry'
import { Snackbar } from '#/ui/dialogs/Snackbar'
import { AddBankAccount } from './AddBankAccount/AddBankAccount'
import { AddVehicle } from './AddVehicle/AddVehicle'
import { DriverExtraFields, VehicleExtraFields } from './ExtraFields/ExtraFields'
import { RegisterBasicDetails } from './RegisterBasicDetails/RegisterBasicDetails'
import { RegistrationFlow } from './RegistrationFlow'
import { UploadDocumentsDriver, UploadDocumentsVehicle } from './UploadDocuments/UploadDocuments'

vi.mock('#/net/needs', { spy: true })
vi.mock('#/net/uploadImageOnS3', () => ({
  uploadImageOnS3: vi.fn(async () => 'https://store.test/new.jpg'),
}))
vi.mock('#/ui/photos/PhotoPicker', () => ({
  pickPhoto: (onPicked: (photo: object) => void) => onPicked(newPhoto),
}))

const steps = {
  RegisterBasicDetails,
  AddBankAccount,
  UploadDocumentsDriver,
  DriverExtraFields,
  AddVehicle,
  UploadDocumentsVehicle,
  VehicleExtraFields,
}

function companyWith(signup: object, modules: object = {}): Partial<SessionRecord> {
  const company_config = getDefautDriverConfig()
  Object.assign(company_config.signup_config, signup)
  Object.assign(company_config.module_config, modules)
  return { company_config }
}

const default_country = { code: '+1' } as CountryRecord

async function open(step: keyof typeof steps, session: Partial<SessionRecord> = {}, vehicleId?: number) {
  startSession({
    token: 'Bearer 1',
    user: { id: 7, first_name: 'Jo', last_name: 'Reed', dial_code: '+1', phone_number: '2025550177' },
    default_country,
    ...session,
  })
  await mountStack({ IntroScreen: Elsewhere, OtpVerification: Elsewhere, SelectCountry, ...steps }, [
    { name: 'IntroScreen' },
  ])
  NavigationService.push(step, vehicleId ? { vehicleId } : undefined)
}

const reload = () => reloadPage({ IntroScreen, OtpVerification: Elsewhere, ...steps })

async function fill(texts: Record<string, string>) {
  for (const [label, text] of Object.entries(texts)) await field(label).fill(text)
}

const details = {
  'First name': 'Jo',
  'Last name': 'Reed',
  'Mobile Number': '2025550177',
  'Home Address': '7 Dove Street',
  'Set Password': 'drive#5678',
}

/** Waits for the screen that asks for the newcomer's code, and goes on as if he had entered the right one. */
async function proveNumber() {
  const number = details['Mobile Number']
  await expect.poll(() => NavigationService.getRoute()?.params).toMatchObject({ model: { phone_no: number } })
  const { model } = (NavigationService.getRoute()?.params ?? {}) as RouteParams['OtpVerification']
  NavigationService.goBack()
  model.onVerified()
}

async function register() {
  await button('REGISTER').click()
  await proveNumber()
}

const pending = () => store.getState().session.registrationData
const expectRoute = (name: string) => expect.poll(() => NavigationService.getRoute()?.name).toBe(name)
const expectStep = (name: string) => expect.poll(openRoutes).toEqual(['IntroScreen', name])
const expectEnd = () => expect.element(page.getByText('Thank you for registering')).toBeVisible()
const never = () => new Promise<never>(() => {})

afterEach(() => void vi.restoreAllMocks())

describe('the sequence', () => {
  test.each([
    ['1', {}, true, { screen: 'AddBankAccount' }],
    [1, {}, false, { screen: 'UploadDocumentsDriver' }],
    [2, { driver_documents_enabled: 'y' }, true, { screen: 'DriverExtraFields' }],
    [7, {}, true, {}],
  ])('after step %s with %o notes the next step', (step, flags, requiredBankDetailWhileRegister, record) => {
    changeEdition({ requiredBankDetailWhileRegister })
    startSession({ ...companyWith(flags), registrationData: { screen: 'AddVehicle' } })
    expect(RegistrationFlow.navigateToNextScreen(step)).toBe('screen' in record)
    expect(pending()).toStrictEqual(record)
  })

  test('leaving asks first, and keeps the step in the session', async () => {
    await open('AddBankAccount', { registrationData: { screen: 'AddBankAccount' } })
    await button('Back').click()
    await button('CANCEL').click()
    await expectStep('AddBankAccount')
    await button('Back').click()
    await button('Yes').click()
    await expect.element(page.getByText('Contact us', { exact: true })).toBeVisible()
    expect([openRoutes(), pending()]).toEqual([['IntroScreen'], { screen: 'AddBankAccount' }])
  })

  test('the steps about a vehicle are left out if the newcomer has added none', async () => {
    const { asked } = answerByPath({ '': never })
    await open('UploadDocumentsVehicle')
    await expectEnd()
    expect([openRoutes(), pending(), asked('/base/')]).toEqual([['IntroScreen'], {}, []])
  })

  test('a step with an empty list is left out, and the next step still knows the vehicle', async () => {
    answerByPath({ documents_type: {}, extra_fields_type: never })
    await open('UploadDocumentsVehicle', {}, 44)
    await expect.poll(pending).toEqual({ screen: 'VehicleExtraFields', params: { vehicleId: 44 } })
  })

  test.each([
    ['UploadDocumentsDriver', 'NEXT', 'documents_type'],
    ['DriverExtraFields', 'DONE', 'extra_fields_type'],
  ] as const)('%s asks again for a list that failed, and saves nothing', async (step, title, path) => {
    const { asked } = answerByPath({ [path]: refused(9) })
    await open(step)
    await expect.element(toast).toHaveTextContent('Refused')
    Snackbar.hide()
    await button(title).click()
    await expect.poll(() => asked(path)).toHaveLength(2)
    expect(asked('/base/')).toHaveLength(2)
    await expectStep(step)
  })
})

describe('the basic details', () => {
  const answers = { verify_user: {}, send_otp: {}, 'auth/user': { user: { id: 12 } } }

  test.each([
    [{ 'Last name': ' ', Email: 'jo' }, 'Please enter last name'],
    [{ Email: 'jo' }, 'Please enter valid email'],
    [{ Email: '' }, 'Please enter email'],
    [{ 'Mobile Number': '0005550177' }, 'Please enter valid mobile number'],
    [{ 'Set Password': 'drivefast' }, 'must contain at least one special character'],
    [{}, 'Please select profile picture'],
  ])('refuse %o', async (changes, message) => {
    changeEdition({ emailRequired: true })
    const { sent } = answerByPath(answers)
    await open('RegisterBasicDetails')
    await fill({ ...details, Email: 'jo@example.com', ...changes })
    await button('REGISTER').click()
    await expect.element(page.getByText(message)).toBeVisible()
    expect(sent('verify_user')).toEqual([])
  })

  test('choosing an area changes the company before the number is checked', async () => {
    changeEdition({ profilePicOptional: true })
    const list = [{ company_id: 5, company_name: 'Harbour', company_uuid: 'key' }]
    answerByPath({
      operational_area: { list },
      verify_user: refused(402),
      check_phone: { id: 3, is_active: 1 },
    })
    await open('RegisterBasicDetails', companyWith({}, { operational_area_enabled: 'Y' }))
    await fill(details)
    await button('Select Operational Area').first().click()
    await button('Harbour').click()
    await button('REGISTER').click()
    await expect.element(toast).toHaveTextContent('already registered')
    expect(store.getState().session.company).toEqual({ company_id: 5, name: 'Harbour', company_uuid: 'key' })
  })

  test('if the list of areas did not load, it is loaded again before the newcomer can register', async () => {
    changeEdition({ profilePicOptional: true })
    const areas = vi.fn().mockImplementationOnce(lost)
    areas.mockReturnValue({ list: [{ company_id: 5, company_name: 'Harbour', company_uuid: 'key' }] })
    const { sent } = answerByPath({ ...answers, operational_area: areas })
    await open('RegisterBasicDetails', companyWith({}, { operational_area_enabled: 'Y' }))
    await expect.element(toast).toBeVisible()
    Snackbar.hide()
    await fill(details)
    await button('REGISTER').click()
    await expect.element(button('Select Operational Area').first()).toBeVisible()
    expect(sent('verify_user')).toEqual([])
  })

  test('a list of operators that got no answer loads by itself when the network is back', async () => {
    const answers: Parameters<typeof answerByPath>[0] = { 'auth/user': lost }
    answerByPath(answers)
    await open('RegisterBasicDetails', companyWith({}, { operator_enabled: 'Y' }))
    await expect.element(toast).toBeVisible()
    answers['auth/user'] = { users: [{ id: 3, first_name: 'Harbour', last_name: 'Cabs' }] }
    setOnline(false)
    setOnline(true)
    await page.getByRole('switch', { name: 'Select Operator' }).click()
    await button('Select Operator').first().click()
    await expect.element(button('Harbour Cabs')).toBeVisible()
  })

  test('an operator is not sent if the newcomer has switched the choice off again', async () => {
    changeEdition({ profilePicOptional: true })
    const users = [{ id: 3, first_name: 'Town Fleet' }]
    const { sent } = answerByPath({ ...answers, 'auth/user': { users, user: { id: 12 } } })
    await open('RegisterBasicDetails', companyWith({}, { operator_enabled: 'Y' }))
    await fill(details)
    const operators = page.getByRole('switch', { name: 'Select Operator' })
    await operators.click()
    await button('Select Operator').first().click()
    await button('Town Fleet').click()
    await operators.click()
    await register()
    await expect.poll(() => sent('auth/user').filter(Boolean)).toHaveLength(1)
    expect(sent('auth/user').find(Boolean)).not.toHaveProperty('operator_id')
  })

  test.each([
    ['is found at once', [{ id: 12 }], 1],
    ['is found at the next press', [lost, { id: 12 }], 1],
    ['was never made, and is asked for again', [refused(1001), refused(1001)], 2],
  ])('an account whose reply was lost %s', async (_, owners, creations) => {
    changeEdition({ profilePicOptional: true })
    const left = [...owners]
    const { sent } = answerByPath({
      ...answers,
      'auth/user': vi
        .fn()
        .mockImplementationOnce(lost)
        .mockReturnValue({ user: { id: 12 } }),
      'auth/token': { token_detail: { type: 'Bearer', token: 'new' } },
      check_phone: () => left.shift(),
    })
    await open('RegisterBasicDetails')
    await fill(details)
    await register()
    if (owners.length > 1) {
      await expect.element(toast).toBeVisible()
      Snackbar.hide()
      await button('REGISTER').click()
    }
    await expectStep('AddBankAccount')
    expect([sent('auth/user'), sent('send_otp')].map(calls => calls.length)).toEqual([creations, 1])
    expect(sent('auth/token')).toEqual([{ user_id: 12 }])
    expect(store.getState().session.user?.id).toBe(12)
  })

  /** The upload of the photo fails at the first press, and the server refuses the account at the second. */
  async function registerAfterLostPhoto(): Promise<void> {
    vi.mocked(uploadImageOnS3).mockRejectedValueOnce('No network')
    await open('RegisterBasicDetails')
    await fill(details)
    await takePhoto()
    await register()
    await expect.element(page.getByRole('dialog')).not.toBeInTheDocument()
    await button('REGISTER').click()
    await expect.element(toast).toHaveTextContent('Refused')
  }

  test('a photo whose upload failed is sent again without another code', async () => {
    const { sent } = answerByPath({ ...answers, 'auth/user': refused(9) })
    await registerAfterLostPhoto()
    expect(sent('send_otp')).toHaveLength(1)
    expect(sent('auth/user')).toMatchObject([{ image: 'https://store.test/new.jpg' }])
  })

  test('if the server refuses the account some time after the code, the next press sends another code', async () => {
    const account = vi.fn().mockReturnValueOnce(refused(9))
    const { sent } = answerByPath({ ...answers, 'auth/user': account.mockReturnValue(never) })
    await registerAfterLostPhoto()
    Snackbar.hide()
    await register()
    await expect.poll(() => sent('auth/user')).toHaveLength(2)
    expect(sent('send_otp')).toHaveLength(2)
  })

  test.each([
    ['the token', 'Refused'],
    // The settings of the company that the newcomer has joined say which steps are left.
    ['the settings', 'Something went wrong'],
  ])('when only %s failed, the next press asks for nothing else', async (missing, message) => {
    changeEdition({ profilePicOptional: true })
    const token = vi.fn().mockReturnValue({ token_detail: { type: 'Bearer', token: 'new' } })
    // Servers send a phone number in a form that they do not accept themselves.
    const user = { id: 12, dial_code: 1, phone_number: 2025550177 }
    const { sent } = answerByPath({ ...answers, 'auth/user': { user }, 'auth/token': token })
    await open('RegisterBasicDetails')
    await fill(details)
    if (missing === 'the token') token.mockReturnValueOnce(refused(9))
    else vi.mocked(untilAnswered).mockResolvedValueOnce(false)
    await register()
    await expect.element(toast).toHaveTextContent(message)
    Snackbar.hide()
    await button('REGISTER').click()
    await expectStep('AddBankAccount')
    expect(sent('verify_user')).toHaveLength(1)
    expect(sent('auth/user')).toMatchObject([{ user_type: '2', email: '', gender: '', dial_code: '+1' }])
    // The number is kept as it was typed, so that a later code reaches the same phone.
    expect(store.getState().session.user).toEqual({ id: 12, dial_code: '+1', phone_number: '2025550177' })
  })

  test('a company without sub-companies takes a newcomer although its regions have not come', async () => {
    changeEdition({ profilePicOptional: true })
    vi.mocked(untilAnswered).mockImplementation(async name => name !== 'regions')
    const { sent } = answerByPath(answers)
    await open('RegisterBasicDetails')
    await fill(details)
    await register()
    expect(sent('send_otp')).toHaveLength(1)
  })

  test('if the reply with the token was lost, the newcomer enters a new code, but makes no second account', async () => {
    changeEdition({ profilePicOptional: true })
    const told = vi.spyOn(Snackbar, 'show')
    const token = vi.fn().mockImplementationOnce(lost)
    const { sent } = answerByPath({ ...answers, 'auth/token': token })
    token.mockImplementation(() =>
      sent('send_otp').length < 2 ? refused(1004) : { token_detail: { type: 'Bearer', token: 'new' } },
    )
    await open('RegisterBasicDetails')
    await fill(details)
    await register()
    await expect.element(toast).toHaveTextContent('Something went wrong')
    Snackbar.hide()
    await register()
    await expectStep('AddBankAccount')
    expect(told.mock.lastCall?.[0].text).toMatch('Enter a new code')
    expect(sent('auth/user')).toHaveLength(1)
  })
})

describe('a number that an unfinished registration has taken', () => {
  const document_list = [1, 2].map(id => ({ document_type_id: id, document_type_title: `Paper ${id}` }))
  const licence = { company_extra_field_id: 1, field_title: 'Licence', field_type: 1, is_mandatory: 'Y' }
  const paper = (id: number) => ({
    document_id: 70 + id,
    document_type_id: `${id}`,
    document_path: 'old.jpg',
  })
  const full = {
    'driver/account/12': { account_number: 4711 },
    'vehicle/assign/12': { vehicle_id: 44 },
    'documents/12': { documents: [paper(1), paper(2)] },
    'documents/44': { documents: [paper(1), paper(2)] },
    documents_type: { document_list },
    extra_fields_type: { extra_field_list: [{ ...licence, field_value: 'L-1' }] },
  }
  const owner = { id: 12, first_name: 'Jo', is_active: 0, is_blocked: 0 }
  const unfinished = {
    verify_user: refused(402),
    check_phone: owner,
    send_otp: {},
    'auth/token': { token_detail: { type: 'Bearer', token: 'new' } },
  }

  async function registerAgain(answers: Parameters<typeof answerByPath>[0]) {
    changeEdition({ profilePicOptional: true })
    const server = answerByPath({ ...unfinished, ...answers })
    await open('RegisterBasicDetails', { token: '', user: {} })
    await fill(details)
    await register()
    return server
  }

  test.each([
    // Some servers refuse the question if there is no account.
    ['no bank account', { 'driver/account/12': refused(9) }, ['AddBankAccount']],
    [
      'no answer',
      { extra_fields_type: { extra_field_list: [{ ...licence, is_mandatory: 'N' }] } },
      ['DriverExtraFields'],
    ],
    ['no vehicle', { 'vehicle/assign/12': {} }, ['AddVehicle']],
    ['all', {}, []],
  ])('leads its owner, of whom the server has %s, to what is missing', async (_, less, steps) => {
    const { sent } = await registerAgain({ ...full, ...less })
    await expect.poll(openRoutes).toEqual(['IntroScreen', ...steps])
    if (steps.length === 0) await expectEnd()
    expect([sent('auth/user'), sent('auth/token')]).toEqual([[], [{ user_id: 12 }]])
    expect(store.getState().session.user).toMatchObject({
      id: 12,
      dial_code: '+1',
      phone_number: '2025550177',
    })
  })

  test('leads to steps that ask only for what the server does not have', async () => {
    const { sent } = await registerAgain({
      ...full,
      'driver/account/12': {},
      'documents/44': { documents: [paper(1)] },
      'base/documents': {},
      'driver/account': {},
    })
    await fill({ 'Bank Name': 'Town Bank', 'Account Holder Name': 'Jo Reed', 'Account Number': '4711' })
    await button('NEXT').click()
    await expectStep('UploadDocumentsVehicle')
    await expect.element(page.getByText('Paper 2')).toBeVisible()
    await expect.element(page.getByText('Paper 1')).not.toBeInTheDocument()
    await button('UPLOAD').click()
    await expect.element(button('EDIT')).toBeVisible()
    await button('NEXT').click()
    await expectEnd()
    const [saved] = sent('base/documents').filter(Boolean)
    expect([saved?.type_id, JSON.parse(saved?.documents)]).toMatchObject([44, [{ document_id: 2 }]])
  })

  test.each([
    ['is blocked', { ...owner, is_blocked: 1 }],
    ['is nobody: the e-mail address is taken', refused(1001)],
  ])('stays taken where its owner %s', async (_, check_phone) => {
    changeEdition({ profilePicOptional: true })
    const { sent } = answerByPath({ ...unfinished, check_phone })
    await open('RegisterBasicDetails')
    await fill(details)
    await button('REGISTER').click()
    await expect.element(toast).toHaveTextContent('already registered')
    expect(sent('send_otp')).toEqual([])
  })

  test.each([
    ['has let him in again', 0, { ...owner, is_active: 1 }, 'already registered', 1],
    ['may have opened his registration again', 11, owner, 'You have begun to register before', 2],
  ])('gets a blocked owner no second code until the company %s', async (_, minutes, later, told, codes) => {
    const check_phone = vi.fn<() => object>(() => owner)
    const { sent } = await registerAgain({ check_phone, 'auth/token': refused(1005) })
    for (const _press of [1, 2]) {
      await expect.element(toast).toHaveTextContent('Your account is blocked')
      Snackbar.hide()
      await expect.element(toast).not.toBeInTheDocument()
      await button('REGISTER').click()
    }
    await expect.element(toast).toHaveTextContent('Your account is blocked')
    expect(sent('send_otp')).toHaveLength(1)

    Snackbar.hide()
    check_phone.mockReturnValue(later)
    vi.spyOn(Date, 'now').mockReturnValue(Date.now() + minutes * 60_000)
    await button('REGISTER').click()
    await expect.element(toast).toHaveTextContent(told)
    expect(sent('send_otp')).toHaveLength(codes)
  })
})

describe('a newcomer whose token has run out', () => {
  const unknown = () => new Response('', { status: 401 })
  const inTime =
    (answer: object): (() => object) =>
    () =>
      store.getState().session.token === 'Bearer new' ? answer : unknown()
  const answers = { send_otp: {}, 'auth/token': { token_detail: { type: 'Bearer', token: 'new' } } }

  test('enters a code, and his form is sent by itself; if he goes back instead, he can send it again', async () => {
    const { sent } = answerByPath({ ...answers, 'driver/account': inTime({}), documents_type: never })
    await open('AddBankAccount', { registrationData: { screen: 'AddBankAccount' } })
    await fill({ 'Bank Name': 'Town Bank', 'Account Holder Name': 'Jo Reed', 'Account Number': '4711' })
    await button('NEXT').click()
    await expectRoute('OtpVerification')
    NavigationService.goBack()
    await button('NEXT').click()
    await proveNumber()
    await expectStep('UploadDocumentsDriver')
    expect(sent('auth/token')).toEqual([{ user_id: 7 }])
    expect(sent('driver/account').at(-1)).toMatchObject({ user_id: 7, account_number: '4711' })
  })

  test('enters a code before he sees his step, since the phone may have changed hands', async () => {
    const { sent } = answerByPath({ ...answers, documents_type: never })
    const registrationData = { screen: 'AddBankAccount' } as const
    await open('AddBankAccount', { token: '', registrationData })
    await expectRoute('OtpVerification')
    NavigationService.goBack()
    await expect.poll(openRoutes).toEqual(['IntroScreen'])
    NavigationService.push('AddBankAccount')
    await proveNumber()
    await expectStep('AddBankAccount')
    await expect.poll(() => store.getState().session.token).toBe('Bearer new')
    expect(sent('send_otp')).toHaveLength(2)
  })

  test('gets no second code for his step if the platform has not let him in after the first', async () => {
    const { sent } = answerByPath({ ...answers, 'auth/token': refused(1005) })
    await open('AddBankAccount', { token: '', registrationData: { screen: 'AddBankAccount' } })
    await proveNumber()
    for (const _opening of [1, 2]) {
      await expect.element(toast).toHaveTextContent('Your account is blocked')
      await expect.poll(openRoutes).toEqual(['IntroScreen'])
      Snackbar.hide()
      NavigationService.push('AddBankAccount')
    }
    await expect.element(toast).toHaveTextContent('Your account is blocked')
    expect(sent('send_otp')).toHaveLength(1)
  })

  test.each([
    ['the bank account', {}, ['AddVehicle']],
    ['anything', { vehicle_id: 44 }, []],
  ])('is not asked again for %s if he has sent that from another phone', async (_, vehicle, steps) => {
    answerByPath({
      ...answers,
      'driver/account/7': { account_number: 4711 },
      'vehicle/assign/7': vehicle,
      'documents/7': {},
      'documents/44': {},
      documents_type: {},
      extra_fields_type: {},
    })
    await open('AddBankAccount', { token: '', registrationData: { screen: 'AddBankAccount' } })
    await proveNumber()
    await expect.poll(openRoutes).toEqual(['IntroScreen', ...steps])
    if (steps.length === 0) await expectEnd()
  })

  test('can press again if the server does not even send a code', async () => {
    answerByPath({ ...answers, send_otp: () => unknown(), 'driver/account': () => unknown() })
    await open('AddBankAccount', { registrationData: { screen: 'AddBankAccount' } })
    await fill({ 'Bank Name': 'Town Bank', 'Account Holder Name': 'Jo Reed', 'Account Number': '4711' })
    await button('NEXT').click()
    await expect.element(toast).toHaveTextContent('Something went wrong')
    await button('NEXT').click()
  })

  test('gets one code for all calls of a step, however late one of them is refused', async () => {
    const late = heldAnswers<Response>()
    const models = vi.fn(inTime({ vehicle_model_list: [{ id: 11, title: 'Saloon', brand_id: 1 }] }))
    const { sent } = answerByPath({
      ...answers,
      brand: inTime({ vehicle_brand_list: [{ id: 1, title: 'Aster' }] }),
      model: models.mockImplementationOnce(late.ask),
    })
    const judged = vi.spyOn(RemoteLogger, 'w')
    await open('AddVehicle', { token: '', registrationData: { screen: 'AddVehicle' } })
    await expectRoute('OtpVerification')
    await late.give(0, unknown())
    await expect
      .poll(() => judged.mock.calls.map(([tag]) => tag))
      .toEqual(['SessionExpired', 'SessionExpired'])
    await proveNumber()
    for (const control of [
      button('OKAY'),
      button(/^Brand/).first(),
      button('Aster'),
      button(/^Model/).first(),
    ])
      await control.click()
    await expect.element(button('Saloon')).toBeVisible()
    expect(sent('send_otp')).toHaveLength(1)
  })
})

describe('a reload', () => {
  const harbour = { company_id: 5, company_name: 'Harbour', company_uuid: 'key' }

  test('brings the first step back with all that was entered, and the number stays proved', async () => {
    vi.mocked(uploadImageOnS3).mockRejectedValueOnce('No network')
    const { sent } = answerByPath({
      operational_area: { list: [harbour] },
      ...{ verify_user: {}, send_otp: {}, 'auth/user': refused(9) },
    })
    await open('RegisterBasicDetails', companyWith({}, { operational_area_enabled: 'Y' }))
    await fill(details)
    await takePhoto()
    await page.getByRole('radio', { name: 'Female' }).click()
    await button('Select Country').click()
    await button('Albania').click()
    await button('Select Operational Area').first().click()
    await button('Harbour').click()
    await register()
    await expect.element(page.getByRole('dialog')).not.toBeInTheDocument()

    // The phone may be in other hands by then, so the password does not come back.
    vi.spyOn(Date, 'now').mockReturnValue(Date.now() + 11 * 60_000)
    await reload()
    await expectStep('RegisterBasicDetails')
    await expect.element(field('Set Password')).toHaveValue('')
    await field('Set Password').fill(details['Set Password'])
    // Each load of the settings puts another country into the session.
    store.dispatch(setSessionField('default_country', default_country))
    for (const [label, text] of Object.entries(details)) await expect.element(field(label)).toHaveValue(text)
    await expect.element(button('Select Operational Area, Harbour').first()).toBeVisible()
    await button('REGISTER').click()
    await expect.element(toast).toHaveTextContent('Refused')
    expect(sent('auth/user')).toMatchObject([
      { dial_code: '+355', gender: 'F', image: 'https://store.test/new.jpg' },
    ])
    expect(sent('send_otp')).toHaveLength(1)
  })

  test('after the account was made does not make a second one, and nothing of an earlier driver is left', async () => {
    changeEdition({ profilePicOptional: true })
    const { sent } = answerByPath({
      ...{ verify_user: {}, send_otp: {}, 'auth/user': { user: { id: 12 } } },
      'auth/token': refused(9),
    })
    await open('RegisterBasicDetails', { last_driver_id: 3 })
    store.dispatch(setTripField('nextTrip', { id: 9, type: 1, status: 3 }))
    await fill(details)
    await register()
    await expect.element(toast).toHaveTextContent('Refused')
    const { session, trip } = store.getState()
    expect([session.user?.id, trip.nextTrip]).toEqual([12, {}])
    // Otherwise the newcomer could neither sign in nor register in another tab.
    expect(session.registrationData).toEqual({ screen: 'AddBankAccount' })

    await reload()
    await button('REGISTER').click()
    await expect.poll(() => sent('auth/token')).toHaveLength(2)
    expect(sent('auth/user')).toHaveLength(1)
  })

  test.each([
    ['in another tab', () => sessionStorage.clear()],
    ['on another day', () => vi.spyOn(Date, 'now').mockReturnValue(Date.now() + 20 * 3_600_000)],
    [
      'after he has left the step',
      async () => {
        NavigationService.goBack()
        await expect.element(field('Account Number')).not.toBeInTheDocument()
      },
    ],
  ])('%s, the newcomer finds the form empty', async (_, change) => {
    answerByPath({ send_otp: {}, 'auth/token': { token_detail: { type: 'Bearer', token: 'new' } } })
    await open('AddBankAccount', { registrationData: { screen: 'AddBankAccount' } })
    await fill({ 'Account Number': '4711' })
    await change()
    await reload()
    await button('Yes').click()
    await proveNumber()
    await expect.element(field('Account Number')).toHaveValue('')
  })
})

describe('the bank account', () => {
  test('is sent with its bank code, once confirmed, if the company pays by that code', async () => {
    vi.spyOn(BuildSettings, 'COMPANY_ID', 'get').mockReturnValue('311')
    const fixBanksArray = [{ id: 1, bank_name: 'Town Bank', bank_code: 'TB1' }]
    changeEdition({ fixBanksArray, showAccountHolderName: false, showBankAccountType: true })
    const { sent } = answerByPath({ 'driver/account': {}, documents_type: never })
    await open('AddBankAccount')
    await button('Bank Name').first().click()
    await page.getByText('Town Bank').click()
    await button('SUBMIT').click()
    await page.getByRole('radio', { name: 'Chequings' }).click()
    await fill({ 'Account Number': '4711 ' })
    await button('NEXT').click()
    expect(sent('driver/account')).toEqual([])
    await button('Confirm').click()
    await expectStep('UploadDocumentsDriver')
    expect(sent('driver/account')).toEqual([
      {
        user_id: 7,
        user_type: '2',
        account_name: 'Jo Reed',
        account_number: '4711',
        bank_name: 'Town Bank',
        ifsc: 'TB1',
        account_type: 2,
      },
    ])
  })
})

describe('the extra fields', () => {
  const entry = (id: number, field_type: number | string, more: object = {}) => ({
    company_extra_field_id: id,
    field_title: `Field ${id}`,
    field_type,
    ...more,
  })

  test.each([
    entry(1, 1, { is_mandatory: 'Y', field_value: '  ' }),
    entry(1, 2, { is_mandatory: 1, field_value: 0 }),
    entry(1, '1', { is_mandatory: '1' }),
    entry(1, 9, { is_mandatory: 'Y' }),
  ])('refuse %o', async mandatory => {
    const { asked } = answerByPath({ extra_fields_type: { extra_field_list: [entry(2, '1'), mandatory] } })
    await open('DriverExtraFields')
    await expect.element(field('Field 2')).toBeVisible()
    await button('DONE').click()
    await expect.element(toast).toHaveTextContent('Field 1 is mandatory')
    expect(asked('extra_fields')).toHaveLength(1)
  })

  test.each([
    ['DriverExtraFields', undefined, { type: 1, type_id: '7' }],
    ['VehicleExtraFields', 44, { type: 2, type_id: 44 }],
  ] as const)('of %s are all sent, even without an input or a value', async (step, vehicleId, owner) => {
    const extra_field_list = [
      entry(1, 1),
      entry(2, 2, { field_value: 1800 }),
      entry(3, 9, { field_value: 'x' }),
    ]
    const { sent } = answerByPath({ extra_fields_type: { extra_field_list }, '': never })
    await open(step, {}, vehicleId)
    await expect.element(field('Field 1')).toBeVisible()
    await button('DONE').click()
    const fields = JSON.stringify([
      { company_extra_field_id: 1, field_type: 1, expiry_date: '' },
      { company_extra_field_id: 2, field_type: 2, field_value: 1800, expiry_date: 1800 },
      { company_extra_field_id: 3, field_type: 9, field_value: 'x', expiry_date: '' },
    ])
    await expect.poll(() => sent('extra_fields').at(-1)).toEqual({ ...owner, fields })
  })
})

test('a list of brands that failed is loaded again, and choosing another brand clears the model', async () => {
  const brands = vi.fn().mockReturnValueOnce(refused(9))
  brands.mockReturnValue({
    vehicle_brand_list: [
      { id: 1, title: 'Aster' },
      { id: 2, title: 'Borealis' },
    ],
  })
  answerByPath({ brand: brands, model: { vehicle_model_list: [{ id: 11, title: 'Saloon', brand_id: 1 }] } })
  await open('AddVehicle')
  await button('OKAY').click()
  const [brand, model] = [button(/^Brand/).first(), button(/^Model/).first()]
  await brand.click()
  await expect.poll(() => brands.mock.calls).toHaveLength(2)
  Snackbar.hide()
  for (const control of [brand, button('Aster'), model, button('Saloon'), brand, button('Borealis')])
    await control.click()
  await button('ADD VEHICLE').click()
  await expect.element(page.getByText('Please select model')).toBeVisible()
})

import { afterEach, beforeEach, expect, onTestFinished, test, vi } from 'vitest'
import { page } from 'vitest/browser'
import { cleanup } from 'vitest-browser-react'
import { BuildSettings } from '#/base/BuildSettings'
import { ORDER_STATUS_APPROACHING, TRIP_TYPE_FOOD_DELIVERY } from '#/config/codes/Constants'
import { getCountryList } from '#/config/look/countries'
import { NavigationService } from '#/core/navigation/NavigationService'
import type { RouteParams } from '#/core/navigation/RouteParams'
import { restoreForm } from '#/core/store/keptForm'
import { setSessionField, setTripField, store } from '#/core/store/store'
import { EditBankAccount } from '#/features/account/EditBankAccount/EditBankAccount'
import { EditProfile } from '#/features/account/EditProfile/EditProfile'
import { useEditProfile } from '#/features/account/EditProfile/useEditProfile'
import { UpdatePhoneNumber } from '#/features/account/UpdatePhoneNumber/UpdatePhoneNumber'
import { uploadImageOnS3 } from '#/net/uploadImageOnS3'
import { objectStore } from '#/platform/objectStore'
import { noteLostCall } from '#/platform/reachability'
import { writeSealed } from '#/platform/sealedStorage'
import { openScreen } from '#/testing/accountScreens'
import { answerByPath, lost, refused } from '#/testing/answerByPath'
import { changeEdition } from '#/testing/changeEdition'
import { button, enter, field, toast } from '#/testing/controls'
import { heldAnswers } from '#/testing/heldAnswers'
import { Elsewhere, mountStack } from '#/testing/mount'
import { closeRequest, openRoutes } from '#/testing/openRoutes'
import { reloadPage } from '#/testing/reloadPage'
import { newPhoto, takePhoto } from '#/testing/takePhoto'
import { Button } from '#/ui/buttons/Button'
import { Snackbar } from '#/ui/dialogs/Snackbar'
import { CustomTextInput } from '#/ui/inputs/CustomTextInput'
import { pickPhoto } from '#/ui/photos/PhotoPicker'
import { ViewEditDocumentsDriver } from './Documents/ViewEditDocumentsDriver'
import { getFileName } from './Documents/wantedDocuments'

vi.mock('#/net/uploadImageOnS3', () => ({ uploadImageOnS3: vi.fn() }))
vi.mock('#/platform/sealedStorage', { spy: true })
vi.mock('#/ui/photos/PhotoPicker', () => ({
  pickPhoto: vi.fn((onPicked: (photo: object) => void) => onPicked(newPhoto)),
}))

beforeEach(() => {
  vi.mocked(uploadImageOnS3).mockReset().mockResolvedValue('https://store.test/new.jpg')
})
afterEach(() => vi.restoreAllMocks())

const user = {
  id: 7,
  first_name: 'Ada',
  last_name: 'Marsh',
  dial_code: '+1',
  phone_number: '2025550101',
  image: 'data:,/old.jpg',
}

test('without a vehicle no documents are asked for, also if another call is lost at that time', async () => {
  const { asked } = answerByPath({
    'vehicle/assign'() {
      noteLostCall()
      return {}
    },
  })
  await openScreen('ViewEditDocumentsDriver', { type: 2 })
  await expect.element(page.getByText('Vehicle type not assigned').first()).toBeVisible()
  await expect.element(button('RETRY')).not.toBeInTheDocument()
  expect(asked('documents')).toEqual([])
})

test.each([
  ['that could not be loaded', refused(1, ''), undefined, undefined],
  ['that is neither M nor F', { gender: 'X', address: 'Here' }, 'Here', undefined],
  ['that is one of them', { gender: 'f', address: 'Here' }, 'Here', 'F'],
])(
  'a save changes no gender %s, and wipes no address that was not loaded',
  async (_, detail, address, gender) => {
    changeEdition({ addressOptional: true })
    const { sent } = answerByPath({
      'auth/user': { user },
      'driver/7': detail,
      'vehicle/': { vehicle_id: 5 },
    })
    await openScreen('PersonalInfo')
    if (address) await expect.element(page.getByText('Female')).toBeVisible()
    await button('EDIT PROFILE').click()
    await button('SAVE').click()
    await expect.poll(openRoutes).toEqual(['Home', 'PersonalInfo'])
    const update = sent('auth/user').find(Boolean)
    expect(update).toMatchObject({ first_name: 'Ada', image: user.image })
    expect([update?.address, update?.gender]).toEqual([address, gender])
  },
)

test.each([
  ['CA', '+1', 'CA'],
  ['CA', '+39', 'IT'],
])('in a company of %s a number with %s shows the flag of %s', async (home, dial_code, shown) => {
  const country = (name: string) => getCountryList().find(({ shortName }) => shortName === name)
  answerByPath({ 'auth/user': { user: { ...user, dial_code } }, 'driver/7': { address: 'Here' } })
  await openScreen('EditProfile', undefined, { default_country: country(home) })
  const block = button(`Select Country / Region ${dial_code}`)
  await expect.element(block).toBeVisible()
  await expect.poll(() => block.element().querySelector('img')?.src).toContain(`flag_${shown.toLowerCase()}`)
})

test('a photo that fails to upload is kept for another try, and the old one goes only when it is replaced', async () => {
  const remove = vi.spyOn(objectStore, 'delete').mockResolvedValue()
  vi.mocked(uploadImageOnS3).mockRejectedValueOnce('No network')
  const { sent } = answerByPath({ 'auth/user': { user }, 'driver/7': { address: 'Here' } })
  await openScreen('EditProfile', { onSaved: vi.fn() })
  await takePhoto()
  await button('SAVE').click()
  await expect.poll(() => store.getState().session.user).toEqual(user)
  expect(openRoutes()).toContain('EditProfile')
  expect([toast.elements(), remove.mock.calls]).toEqual([[], []])

  await button('SAVE').click()
  await expect.poll(openRoutes).toEqual(['Home'])
  expect(sent('auth/user').flatMap(change => change?.image ?? [])).toEqual([
    user.image,
    'https://store.test/new.jpg',
  ])
  expect(remove).toHaveBeenCalledExactlyOnceWith('900/profile/driver/old.jpg')
})

/** The editor in a view that lets the number be typed. */
function NumberEditor() {
  const { form, onSubmitClicked } = useEditProfile({ user, address: 'Here' })
  return (
    <>
      <CustomTextInput {...form.field('mobileNumber')} label="Number" />
      <Button title="SAVE" onPress={onSubmitClicked} />
    </>
  )
}

test.each([
  ['a free number is saved once a code has come to the old one', refused(1001), ['2025550199']],
  ['the number of another driver is refused', { id: 9 }, []],
])('%s', async (_, owner, saved) => {
  const otpModel = { verification_id: 1 }
  const { sent } = answerByPath({ check_phone: owner, otp: otpModel, 'auth/user': { user } })
  await mountStack({ EditProfile: NumberEditor, OtpVerification: Elsewhere }, [{ name: 'EditProfile' }])
  await field('Number').fill('2025550199')
  await button('SAVE').click()
  if (saved.length === 0) await expect.element(toast).toHaveTextContent('Mobile number is already exists!')
  else {
    await expect.poll(openRoutes).toEqual(['EditProfile', 'OtpVerification'])
    const { params } = NavigationService.getScreen() as { params: RouteParams['OtpVerification'] }
    expect(params.model).toMatchObject({ phone_no: user.phone_number, otpModel })
    expect(sent('auth/user')).toEqual([])
    params.model.onVerified()
  }
  await expect.poll(() => sent('auth/user').map(({ phone_number }) => phone_number)).toEqual(saved)
})

test('a form that a reload has closed comes back, also if the next page starts with a request on top', async () => {
  answerByPath({ 'auth/user': { user }, 'driver/7': { address: 'Here' } })
  await openScreen('EditProfile')
  await field('Last name').fill('Moor')
  await cleanup()
  await restoreForm()
  await mountStack({ EditProfile }, [{ name: 'NewRequestScreen' }])
  NavigationService.reset('Home')
  closeRequest()
  await expect.element(field('Last name')).toHaveValue('Moor')
  expect(openRoutes()).toEqual(['Home', 'EditProfile'])
})

test('a reload brings back both the open form and the one beneath it', async () => {
  changeEdition({ editMobileNumber: true })
  answerByPath({ 'auth/user': { user }, 'driver/7': { address: 'Here' } })
  await openScreen('EditProfile')
  await field('Last name').fill('Moor')
  await button('Update Phone Number').click()
  await field('New Mobile Number').fill('2025550188')
  await reloadPage({ EditProfile, UpdatePhoneNumber })
  await expect.element(field('New Mobile Number')).toHaveValue('2025550188')
  NavigationService.goBack()
  await expect.element(field('Last name')).toHaveValue('Moor')
  await reloadPage({ EditProfile, UpdatePhoneNumber })
  await expect.element(field('Last name')).toHaveValue('Moor')
  expect(openRoutes()).toEqual(['Home', 'EditProfile'])
})

test.each([
  ['EditProfile', 'Last name'],
  ['UpdatePhoneNumber', 'New Mobile Number'],
  ['EditBankAccount', 'Bank Name'],
] as const)('%s does not come back after a reload if nothing was entered in it', async (name, label) => {
  answerByPath({ 'auth/user': { user }, 'driver/7': { address: 'Here' }, account })
  await openScreen(name)
  await expect.element(field(label)).toBeVisible()
  await reloadPage({ EditProfile, UpdatePhoneNumber, EditBankAccount })
  expect(openRoutes()).toEqual(['Home'])
})

test('a profile that is saved after a reload at the camera closes, as it would have without the reload', async () => {
  answerByPath({ 'auth/user': { user }, 'driver/7': { address: 'Here' } })
  vi.spyOn(objectStore, 'delete').mockResolvedValue()
  vi.mocked(pickPhoto).mockImplementationOnce((_, onAway) => onAway?.(true))
  await openScreen('EditProfile', { onSaved: vi.fn() })
  await button(/photo/i).click()
  await reloadPage({ EditProfile })
  await takePhoto()
  await button('SAVE').click()
  await expect.poll(openRoutes).toEqual(['Home'])
  expect(uploadImageOnS3).toHaveBeenCalledOnce()
})

test('a photo shows even if the phone can store nothing', async () => {
  answerByPath({ 'auth/user': { user }, 'driver/7': { address: 'Here' } })
  await openScreen('EditProfile')
  await expect.element(button('Profile photo')).toBeVisible()
  vi.mocked(writeSealed).mockImplementation(() => new Promise(() => {}))
  vi.useFakeTimers({ toFake: ['setInterval', 'clearInterval'] })
  onTestFinished(() => {
    vi.mocked(writeSealed).mockReset()
    vi.useRealTimers()
  })
  await button('Profile photo').click()
  vi.advanceTimersByTime(5000)
  await expect.element(button('Profile photo')).toContainHTML(newPhoto.uri)
})

const account = { bank_name: 'Old Bank', account_name: 'Ada', account_number: '1', ifsc: 'OLD' }

test('the form for the bank account appears only once the present account has loaded', async () => {
  const replies = [refused(1, 'Not now'), account]
  answerByPath({ account: () => replies.shift() })
  await openScreen('EditBankAccount')
  await expect.element(button('RETRY')).toBeVisible()
  await expect.element(button('SAVE')).not.toBeInTheDocument()
  await button('RETRY').click()
  await expect.element(field('Bank Name')).toHaveValue('Old Bank')
})

test.each([
  ['an update', account, {}],
  ['a first account', {}, { user_id: 7, user_type: '2' }],
])('where payouts go by bank code, %s carries that of the picked bank', async (_, stored, naming) => {
  vi.spyOn(BuildSettings, 'COMPANY_ID', 'get').mockReturnValue('311')
  changeEdition({ fixBanksArray: [{ id: 1, bank_name: 'New Bank', bank_code: 'NEW' }] })
  const { sent } = answerByPath({ account: stored })
  await openScreen('EditBankAccount')
  await button(/Bank Name/)
    .first()
    .click()
  await page.getByText('New Bank').click()
  await page.getByRole('dialog').getByRole('button').last().click()
  await field('Account Holder Name').fill('Ada')
  await field('Account Number').fill('2')
  await button('SAVE').click()
  await expect.poll(openRoutes).toEqual(['Home'])
  expect(sent('account').at(-1)).toEqual({
    ...account,
    ...naming,
    bank_name: 'New Bank',
    account_number: '2',
    ifsc: 'NEW',
  })
})

async function fillAccount(number: string) {
  await field('Bank Name').fill('New Bank')
  await field('Account Holder Name').fill('Ada')
  await field('Account Number').fill(number)
  await button('SAVE').click()
}

test('a first bank account whose save got no answer counts as saved if the server has it', async () => {
  const saved = { bank_name: 'New Bank', account_name: 'Ada', account_number: 2 }
  const stored = [{}, {}, saved]
  const { sent } = answerByPath({ 'account/7': () => stored.shift(), account: lost })
  await openScreen('EditBankAccount')
  await fillAccount('2')
  await expect.element(toast).toHaveTextContent('Bank details updated')
  expect(openRoutes()).toEqual(['Home'])
  expect(sent('account').filter(Boolean)).toHaveLength(1)
})

test('a bank account from an earlier save whose reply was lost is updated, not made a second time', async () => {
  const stored = [{}, account]
  const { sent } = answerByPath({ 'account/7?': {}, 'account/7': () => stored.shift() })
  await openScreen('EditBankAccount')
  await fillAccount('2')
  await expect.poll(openRoutes).toEqual(['Home'])
  expect(sent('account').filter(Boolean)).toEqual([
    { bank_name: 'New Bank', account_name: 'Ada', account_number: '2' },
  ])
})

test.each([
  ['in the same form', () => {}],
  [
    'in a form that he has opened anew',
    () => {
      NavigationService.goBack()
      NavigationService.push('EditBankAccount')
    },
  ],
])(
  'a number that is corrected %s while the first save hangs reaches the server last, as a change',
  async (_, turn) => {
    const first = heldAnswers<object>()
    let saved: object = {}
    const { sent } = answerByPath({ 'account/7': () => saved, account: first.ask })
    await openScreen('EditBankAccount')
    store.dispatch(setSessionField('isOnline', true))
    vi.useFakeTimers({ toFake: ['performance', 'setInterval', 'clearInterval'] })
    onTestFinished(() => void vi.useRealTimers())
    await fillAccount('1')
    await expect.element(page.getByRole('progressbar')).toBeVisible()
    vi.advanceTimersByTime(20_000)
    await expect.element(toast).toHaveTextContent('Something went wrong')
    turn()
    await fillAccount('2')
    await expect.element(page.getByRole('progressbar')).toBeVisible()
    saved = { ...account, account_number: '1' }
    await first.give(0, {})
    await expect.poll(openRoutes).toEqual(['Home'])
    expect(sent('account').filter(Boolean)).toMatchObject([
      { user_id: 7, account_number: '1' },
      { account_number: '2' },
    ])
  },
)

const document_list = [1, 2].map(id => ({ document_type_id: id, document_type_title: `Paper ${id}` }))
const documents = [{ document_id: 70, document_type_id: '1', document_path: 'old.jpg', document_status: 2 }]

test('if the server refuses only the replaced documents, only those are sent again', async () => {
  const saves = [refused(1, 'Not now'), {}, {}]
  const { sent } = answerByPath({
    documents_type: { document_list },
    'documents/7': { documents },
    documents: () => saves.shift(),
  })
  await openScreen('ViewEditDocumentsDriver')
  await expect.element(button('SUBMIT')).toBeDisabled()
  await button('EDIT').click()
  await button('UPLOAD').click()
  await expect.element(page.getByText('Not sent yet').nth(1)).toBeVisible()
  await button('SUBMIT').click()
  await expect.element(toast).toHaveTextContent('Not now')
  Snackbar.hide()
  await button('SUBMIT').click()
  await expect.element(toast).toHaveTextContent('Documents successfully uploaded.')
  const ids = sent('documents').flatMap(body => (body ? JSON.parse(body.documents)[0].document_id : []))
  expect(ids).toEqual([70, 2, 70])
  // All photos are sent, so there is nothing to come back to.
  await reloadPage({ ViewEditDocumentsDriver })
  expect(openRoutes()).toEqual(['Home'])
})

test('a new photo of a document is marked as not sent yet, and the driver is asked before he leaves', async () => {
  answerByPath({ documents_type: { document_list }, 'documents/7': { documents } })
  await openScreen('ViewEditDocumentsDriver')
  await button('EDIT').click()
  const row = page.getByRole('group', { name: 'Paper 1' })
  await expect.element(row.getByText('Not sent yet')).toBeVisible()
  await expect.element(row.getByRole('img', { name: 'Rejected' })).not.toBeInTheDocument()
  for (const answer of ['No', 'Yes']) {
    await button('Back').click()
    expect(openRoutes()).toEqual(['Home', 'ViewEditDocumentsDriver'])
    await button(answer).click()
  }
  await expect.poll(openRoutes).toEqual(['Home'])
})

test.each([
  ['is online', { isOnline: true }, {}, /^Your account can be deleted once/],
  [
    'carries an order',
    {},
    { id: 9, type: TRIP_TYPE_FOOD_DELIVERY, status: ORDER_STATUS_APPROACHING },
    /work in hand: Delivery/,
  ],
])('a driver who %s cannot delete his account', async (_, session, currentTrip, reason) => {
  const { sent } = answerByPath({ 'auth/user': { user }, 'driver/7': {}, 'vehicle/': {} })
  await openScreen('PersonalInfo', undefined, session)
  store.dispatch(setTripField('currentTrip', currentTrip))
  await button('DELETE ACCOUNT?').click()
  await expect.element(page.getByText(reason)).toBeVisible()
  await expect.element(button('Yes')).not.toBeInTheDocument()
  expect(sent('auth/user').filter(Boolean)).toEqual([])
})

test('a job that opens while documents are being sent is not covered by their spinner', async () => {
  const real = await vi.importActual<{ uploadImageOnS3: typeof uploadImageOnS3 }>('#/net/uploadImageOnS3')
  vi.mocked(uploadImageOnS3).mockImplementation(real.uploadImageOnS3)
  vi.spyOn(objectStore, 'createBucket').mockResolvedValue()
  const uploads = heldAnswers<string>()
  vi.spyOn(objectStore, 'put').mockImplementation(uploads.ask)
  const saves = heldAnswers<object>()
  answerByPath({ documents_type: { document_list }, 'documents/7': { documents }, documents: saves.ask })
  await openScreen('ViewEditDocumentsDriver')
  await button('EDIT').click()
  await button('UPLOAD').click()
  await expect.element(page.getByText('Not sent yet').nth(1)).toBeVisible()
  await button('SUBMIT').click()
  const dialog = page.getByRole('dialog')
  await expect.element(dialog).toBeVisible()

  NavigationService.reset('OnTrip')
  await expect.element(dialog).not.toBeInTheDocument()
  await uploads.give(0, 'https://store.test/1.jpg')
  await uploads.give(1, 'https://store.test/2.jpg')
  await saves.give(0, {})
  expect(dialog.elements()).toEqual([])
  await saves.give(1, {})
  await expect.element(toast).toHaveTextContent('Documents successfully uploaded.')
  expect(dialog.elements()).toEqual([])
})

test.each([
  ['Driving Licence 2', 'https://store.example.com/5/document_7.jpg', 'DrivingLicence.jpg'],
  ['Permit', 'https://store.example.com/5/document/7', 'Permit'],
  ['Permit', 'https://store.example.com', 'Permit'],
  ['رخصة', 'https://store.example.com/7.pdf?signature=a.b/c', 'Document.pdf'],
])('"%s" at %s is downloaded as %s', (document_type_title, document_path, name) => {
  expect(getFileName({ document_type_id: 1, document_type_title, document_path })).toBe(name)
})

test.each([
  [' ', 'secret#12', 'secret#12', 'Please enter old password'],
  ['old', 'short#1', 'short#1', 'must be 8 to 15 characters long'],
  ['old', 'secret#12', ' ', 'Please enter confirm password'],
  ['old', 'secret#12', 'secret#13', "doesn't match"],
])('the passwords "%s", "%s" and "%s" are not sent', async (old, wanted, confirmed, fault) => {
  const { sent } = answerByPath({})
  await openScreen('ChangePassword')
  await field('Old Password').fill(old)
  await field('New Password').fill(wanted)
  await enter('Confirm Password', confirmed)
  await expect.element(page.getByText(fault)).toBeVisible()
  expect(sent('auth/')).toEqual([])
})

test('a driver is signed out after a new password even when the server does not take him offline', async () => {
  const { sent } = answerByPath({ change_password: {}, change_status: refused(1) })
  await openScreen('ChangePassword', undefined, { isOnline: true, company: { company_id: 9 } })
  await field('Old Password').fill(' old')
  await field('New Password').fill('secret#12')
  await enter('Confirm Password', 'secret#12')
  await expect.element(page.getByRole('dialog', { name: 'Password changed' })).toBeVisible()
  expect(sent('change_password')).toEqual([{ user_id: 7, old_password: ' old', new_password: 'secret#12' }])
  expect(store.getState().session).toMatchObject({ isOnline: false, token: '', company: { company_id: 9 } })
})

test('a driver who accepts a job before the answer to his new password stays signed in and online', async () => {
  const late = heldAnswers<object>()
  answerByPath({ change_password: late.ask })
  await openScreen('ChangePassword', undefined, { isOnline: true })
  await field('Old Password').fill('old')
  await field('New Password').fill('secret#12')
  await enter('Confirm Password', 'secret#12')
  await expect.element(page.getByRole('progressbar')).toBeVisible()
  NavigationService.reset('Home')
  NavigationService.navigate('OnTrip')
  await late.give(0, {})
  await expect.element(toast).toHaveTextContent('Password changed')
  expect(openRoutes()).toEqual(['Home', 'OnTrip'])
  expect(store.getState().session).toMatchObject({ isOnline: true, token: 'Bearer 7' })
})

test.each([
  // The first try went through, but the page was closed before its reply came. The second try is refused.
  ['a refusal, and the new password works', true, refused(-1), { id: 7 }],
  ['a refusal, and the new password does not work', false, refused(-1), refused(-1)],
  ['lost, and the new password works', true, lost, { id: 7 }],
  ['lost, and the new password does not work', false, lost, refused(-1)],
])(
  'the reply to a new password is %s: the driver reads that it is changed: %s',
  async (_, isChanged, change_password, check_password) => {
    const { sent } = answerByPath({ change_password, check_password })
    await openScreen('ChangePassword')
    await field('Old Password').fill('old')
    await field('New Password').fill('secret#12')
    await enter('Confirm Password', 'secret#12')
    const notice = page.getByRole('dialog', { name: 'Password changed' })
    await expect.element(isChanged ? notice : toast).toBeVisible()
    expect(notice.elements()).toHaveLength(Number(isChanged))
    expect(sent('check_password')).toEqual([{ user_id: 7, password: 'secret#12' }])
  },
)

test.each([
  ['refused', refused(1004, 'Not your password')],
  ['answered without data', undefined],
])(
  'when the password check is %s, no code is sent and the screen is free again',
  async (_, check_password) => {
    const { sent } = answerByPath({ check_password })
    await openScreen('UpdatePhoneNumber')
    await field('New Mobile Number').fill('2025550188')
    await enter('Current Password', 'secret')
    await expect.poll(() => sent('check_password')).toHaveLength(1)
    if (check_password) await expect.element(toast).toHaveTextContent('Not your password')
    await expect.element(page.getByRole('dialog')).not.toBeInTheDocument()
    expect(sent('auth/')).toHaveLength(1)
  },
)

test('the tabs show the driver, and his vehicle when that is asked for', async () => {
  answerByPath({
    'auth/user': { user },
    'driver/7': { gender: 'm' },
    'vehicle/': { vehicle_id: 5, vehicle_type_name: 'Comfort' },
  })
  await openScreen('MyProfileMain')
  await expect.element(page.getByText('Male', { exact: true })).toBeVisible()
  await page.getByRole('tab', { name: 'VEHICLE' }).click()
  await expect.element(page.getByText('Comfort')).toBeVisible()
})

test('a driver whose vehicle could not be loaded can retry, and does not read that he has none', async () => {
  const vehicle = { vehicle_type_name: 'Comfort', number_plate: 'AB 12' }
  const answers: Parameters<typeof answerByPath>[0] = {
    'vehicle/assign': { vehicle_id: 5 },
    'vehicle/': vehicle,
    'auth/user': { user },
  }
  answerByPath(answers)
  await openScreen('MyProfileMain')
  await expect.element(page.getByText('AB 12')).toBeVisible()
  answers['vehicle/'] = lost
  await page.getByRole('tab', { name: 'VEHICLE' }).click()
  await expect.element(button('RETRY')).toBeVisible()
  answers['vehicle/'] = vehicle
  await button('RETRY').click()
  await expect.element(page.getByText('Comfort')).toBeVisible()
})

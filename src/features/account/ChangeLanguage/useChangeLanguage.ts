import { useRef, useState } from 'react'
import { I18nManager } from 'react-native'
import { isSameId } from '#/base/ids'
import { holdLayout, isRightToLeft } from '#/core/language'
import { NavigationService } from '#/core/navigation/NavigationService'
import { pStore, setSessionField, store } from '#/core/store/store'
import { ConfigurationService } from '#/net/clients/ConfigurationService'
import { DriverProfileApi } from '#/net/clients/DriverProfileApi'
import { restartApp } from '#/platform/application'
import { Strings } from '#/strings/Strings'
import type { LanguageRecord } from '#/strings/StringTable'
import { AlertDialog } from '#/ui/dialogs/AlertDialog'
import { ProgressDialog } from '#/ui/dialogs/ProgressDialog'
import { showErrorToast } from '#/ui/dialogs/toasts'
import { useSpinner } from '#/ui/dialogs/useSpinner'
import { type Load, useLoaded } from '#/ui/screen/useLoaded'

/** Shown if the company's list cannot be loaded, so that a newcomer can go on at the first start. */
const fallbackList: LanguageRecord[] = [{ id: '1', name: 'English', keyword: 'en' }]

const getLanguages: Load<LanguageRecord[]> = (onSuccess, onError) => {
  const fail = () => {
    onSuccess(fallbackList)
    onError()
  }
  ConfigurationService.getLanguages(list => (list?.length ? onSuccess(list) : fail()), fail)
}

const RESTART_DELAY = 1000

/** Tells the driver that the application restarts. Only the restart turns the layout. */
function announceRestart(): void {
  holdLayout()
  AlertDialog.show({
    screen: 'all',
    title: Strings.changelanguageHeaderTitle,
    message: Strings.languageChangeMsg,
    cancelable: false,
    positiveButton: {
      title: Strings.btnOkay,
      onPress() {
        AlertDialog.hide()
        ProgressDialog.show()
        setTimeout(() => {
          ProgressDialog.hide()
          restartApp()
        }, RESTART_DELAY)
      },
    },
  })
}

function changeTo(language: LanguageRecord): void {
  // The session comes first: each request names the language that it holds.
  store.dispatch(setSessionField('language', language))
  store.dispatch(setSessionField('language_id', String(language.id)))
  // Saved at once: if the page dies now, the next one must not turn its layout for a language that was never stored.
  pStore.flush()
  const isTurned = isRightToLeft(language.keyword)
  I18nManager.forceRTL(isTurned)
  I18nManager.allowRTL(isTurned)
  Strings.setLanguage(language.keyword)

  const { id } = store.getState().session.user ?? {}
  if (id) DriverProfileApi.updateDriverApi({ _path: id, language: language.id })
  if (isTurned || I18nManager.getConstants().isRTL) announceRestart()
  NavigationService.push('Splash')
}

export function useChangeLanguage() {
  const { status, data: languageList = [] } = useLoaded(getLanguages)
  useSpinner(status === 'loading')
  const [touched, setTouched] = useState<LanguageRecord>()
  const latest = useRef<LanguageRecord>(undefined)
  /** The texts of the chosen language are being fetched. */
  const [isFetching, setFetching] = useState(false)

  const chosen = touched ?? (languageList === fallbackList ? undefined : store.getState().session.language)
  const selectedIndex = languageList.findIndex(({ id }) => isSameId(id, chosen?.id))

  /** Fetches the texts as soon as a language is touched, so that the change itself waits for nothing. */
  async function onLanguageClicked(index: number): Promise<void> {
    const language = languageList[index]
    latest.current = language
    setTouched(language)
    setFetching(true)
    const isThere = await Strings.fetchLanguage(language?.keyword ?? '').then(
      () => true,
      () => false,
    )
    if (latest.current !== language) return
    setFetching(false)
    if (isThere) return
    setTouched(undefined)
    showErrorToast(Strings.please_check_internet)
  }

  function onDone(): void {
    const language = languageList[selectedIndex]
    if (!language) return
    if (isSameId(language.id, store.getState().session.language_id)) NavigationService.goBack()
    else changeTo(language)
  }

  return { languageList, selectedIndex, isFetching, onLanguageClicked, onDone }
}

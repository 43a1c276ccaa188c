import { useEffect, useState } from 'react'
import { I18nManager } from 'react-native'
import { isSameId } from '#/base/ids'
import { NavigationService } from '#/core/navigation/NavigationService'
import { setSessionField, store } from '#/core/store/store'
import { ConfigurationService } from '#/net/clients/ConfigurationService'
import { DriverProfileApi } from '#/net/clients/DriverProfileApi'
import { restartApp } from '#/platform/application'
import { Strings } from '#/strings/Strings'
import type { LanguageRecord } from '#/strings/StringTable'
import { AlertDialog } from '#/ui/dialogs/AlertDialog'
import { ProgressDialog } from '#/ui/dialogs/ProgressDialog'

const RightToLeftLanguages = ['ps', 'fa', 'ar', 'he', 'ku']

/** Shown when the company's list cannot be had, so that a first start can go on. */
const fallbackList: LanguageRecord[] = [{ id: '1', name: 'English', keyword: 'en' }]

const RESTART_DELAY = 1000

/** The layout's direction is read once, at the start: a change of it needs a restart. */
function announceRestart(): void {
  AlertDialog.show({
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

async function changeTo(language: LanguageRecord): Promise<void> {
  // The session comes first: each request names the language that it holds.
  store.dispatch(setSessionField('language', language))
  store.dispatch(setSessionField('language_id', String(language.id)))
  const isRightToLeft = RightToLeftLanguages.includes(language.keyword)
  I18nManager.forceRTL(isRightToLeft)
  I18nManager.allowRTL(isRightToLeft)

  // The table is fetched. Until it is there the spinner keeps the driver from choosing another.
  ProgressDialog.show()
  await Strings.setLanguage(language.keyword)
  ProgressDialog.hide()

  const { id } = store.getState().session.user ?? {}
  if (id) DriverProfileApi.updateDriverApi({ _path: id, language: language.id })
  if (isRightToLeft || I18nManager.getConstants().isRTL) announceRestart()
  NavigationService.push('Splash')
}

export function useChangeLanguage() {
  const [languageList, setLanguageList] = useState<LanguageRecord[]>([])
  const [selectedIndex, onLanguageClicked] = useState(-1)

  useEffect(() => {
    const show = (list?: LanguageRecord[]) => {
      ProgressDialog.hide()
      const current = store.getState().session.language
      setLanguageList(list ?? fallbackList)
      onLanguageClicked(list?.findIndex(({ id }) => isSameId(id, current?.id)) ?? -1)
    }
    ProgressDialog.show()
    ConfigurationService.getLanguages(show, () => show())
  }, [])

  function onDone(): void {
    const chosen = languageList[selectedIndex]
    if (!chosen) return
    if (isSameId(chosen.id, store.getState().session.language_id)) NavigationService.goBack()
    else changeTo(chosen)
  }

  return { languageList, selectedIndex, onLanguageClicked, onDone }
}

import { useEffect, useState, useSyncExternalStore } from 'react'
import { canBeSeen, isAt } from '#/features/payments/addresses'
import type { Page } from '#/features/payments/pageGateways'
import { followReturns } from '#/platform/returnPage'
import { openWebWindow, type WebViewEvent } from '#/platform/WebView'
import { Strings } from '#/strings/Strings'
import { createScreenState } from '#/ui/createScreenState'
import { confirm } from '#/ui/dialogs/confirm'
import { showErrorToast } from '#/ui/dialogs/toasts'
import { flowOf, type PageRoute } from './pageFlows'

type State = {
  /** `undefined` until the gateway has named its page. */
  page?: Page
  isLoading: boolean
  /** The driver has returned or left, and the screen waits for the result. */
  isEnding: boolean
  isInWindow: boolean
}

/**
 * Whether the application can never read the address in the frame. A page that begins at the application's own address
 * gets a stricter frame, which stays closed to the application even after the page has returned there.
 */
const isClosed = ({ source }: Page) => !!source && 'uri' in source && canBeSeen(source.uri)

/** Whether the driver may finish on the page without the application seeing it. */
const isBlind = ({ page, isInWindow }: State) =>
  !!page && (isInWindow || isClosed(page) || !canBeSeen(page.returnUrl))

function createPageControl(route: PageRoute) {
  const screen = createScreenState<State>({ isLoading: true, isEnding: false, isInWindow: false })
  const { read, write } = screen
  let isOpen = true
  let withdrawQuestion = () => {}
  let closeWindow: (() => void) | undefined

  function stop(): void {
    isOpen = false
    closeWindow?.()
    withdrawQuestion()
  }

  const flow = flowOf(route, {
    isOpen: () => isOpen,
    finish(end) {
      if (!isOpen) return
      stop()
      end()
    },
  })

  /**
   * Ends the page once. It may return, load a second time, or be left by the driver; only the first of these counts.
   */
  function endBy(step: () => void): void {
    if (read().isEnding || !isOpen) return
    write({ isEnding: true })
    withdrawQuestion()
    closeWindow?.()
    step()
  }

  function reach(url: string): void {
    const { page } = read()
    if (isAt(url, page?.returnUrl) || isAt(url, page?.failureUrl)) endBy(() => flow.returned(url))
  }

  function onLoadEnd({ url }: WebViewEvent): void {
    write({ isLoading: false })
    reach(url)
  }

  const leave = (hasFinished?: boolean) => endBy(() => flow.leave(isBlind(read()), hasFinished))

  const finish = () => leave(true)

  /** The driver was led back, and maybe from an address that the application could not see. */
  function comeBack(from: string): void {
    reach(from)
    finish()
  }

  return {
    screen,
    title: flow.title,
    onLoadEnd,
    onLoadStart: () => write({ isLoading: true }),
    onError: () => write({ isLoading: false }),
    finish,
    goOn: flow.goOn,
    open() {
      let ignoreReturns = () => {}
      const opened = flow.open().then(page => {
        if (page && isOpen) ignoreReturns = followReturns(comeBack)
        write({ page })
      })
      return () => {
        stop()
        ignoreReturns()
        opened.then(() => flow.closed?.())
      }
    },
    askToLeave() {
      withdrawQuestion = confirm({ ...flow.question, onYes: () => leave() })
    },
    openInWindow() {
      closeWindow?.()
      const source = read().page?.source
      closeWindow = source && openWebWindow(source, onLoadEnd)
      if (closeWindow) write({ isInWindow: true, isLoading: false })
      else showErrorToast(Strings.window_blocked)
    },
  }
}

export function usePaymentPage(route: PageRoute) {
  const [{ screen, ...control }] = useState(() => createPageControl(route))
  const state = useSyncExternalStore(screen.subscribe, screen.read)
  useEffect(control.open, [])
  return { ...control, ...state }
}

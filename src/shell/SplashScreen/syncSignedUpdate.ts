import { EventBus } from '#/core/EventBus'
import { scriptUpdater } from '#/platform/scriptUpdater'
import { Strings } from '#/strings/Strings'
import { AlertDialog } from '#/ui/dialogs/AlertDialog'

const ROLLBACK_RETRY = { maxAttempts: 3, delayInHours: 1 }

const postProgress = (percentage: number) => EventBus.post('OTAUpdate', percentage)

function offerRestart(isMandatory: boolean): void {
  const restart = () => {
    AlertDialog.hide()
    scriptUpdater.restart(true)
  }
  AlertDialog.show({
    screen: 'all',
    comesByItself: true,
    title: Strings.update_available,
    message: Strings.update_installed_msg,
    positiveButton: { title: Strings.RestartNow, onPress: restart },
    negativeButton: isMandatory ? undefined : { title: Strings.not_now, onPress: () => AlertDialog.hide() },
  })
}

/** Updates the application in an edition that gets signed updates. */
export async function syncSignedUpdate(deploymentKey: string): Promise<void> {
  const latest = await scriptUpdater.getLatestUpdate()
  if (latest?.pending || latest?.failed) await scriptUpdater.installNow(ROLLBACK_RETRY)
  else if (latest) await scriptUpdater.confirmStart()

  await scriptUpdater.sync({
    deploymentKey,
    rollbackRetry: ROLLBACK_RETRY,
    onProgress: ({ received, total }) => {
      if (total > 0) postProgress(Math.round((received / total) * 100))
    },
    onStatus: status => {
      if (status === 'installed') offerRestart(latest?.mandatory === true)
      if (status !== 'downloading') postProgress(0)
    },
  })
}

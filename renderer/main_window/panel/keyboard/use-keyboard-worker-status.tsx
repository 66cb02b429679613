import { useEffect } from 'react'
import { useAlertsStore } from '#renderer/alerts'
import { macPrivacyPaneNameKey, OpenPrivacySettingsButton } from '#renderer/controls/permissions'
import { invokeFromRenderer, onRendererEvent, pageValues } from '#renderer/messaging'
import { i18n } from '#shared/localization'
import type { KeyboardWorkerStatus } from '#shared/outputs'
import { useDesktopPanelStore } from '../store/index.ts'

const BANNER = 'keyboard-worker-unavailable'

const keyboardPermissionHelpKey = (): string =>
  `common:keyboardService.unavailable.permission${pageValues().processOS === 'Windows' ? 'Windows' : ''}`

interface KeyboardTrouble {
  readonly title: string
  readonly help: string
}

/** Why keys and mouse don't work, and what to do about it. */
export const describeKeyboardTrouble = ({
  reason,
  isRecovering,
}: Pick<KeyboardWorkerStatus, 'reason' | 'isRecovering'>): KeyboardTrouble => {
  if (reason === 'permission')
    return {
      title: i18n.t('common:keyboardService.unavailable.permissionTitle'),
      help: i18n.t(keyboardPermissionHelpKey(), { pane: i18n.t(macPrivacyPaneNameKey('accessibility')) }),
    }
  return {
    title: i18n.t('common:keyboardService.unavailable.title'),
    help: i18n.t(`common:keyboardService.unavailable.${isRecovering ? 'recovering' : 'stalled'}`),
  }
}

const follow = (status: KeyboardWorkerStatus, isLive: boolean) => {
  const { setIsKeyboardError, setKeyboardErrorReason } = useDesktopPanelStore.getState()
  const { addBanner, removeBanner, showError, showSuccess } = useAlertsStore.getState()
  const isReady = status.status === 'ready'
  setIsKeyboardError(!isReady)
  if (isReady) {
    removeBanner(BANNER)
    if (isLive) showSuccess(i18n.t('common:keyboardService.restored'))
    return
  }
  const { title, help } = describeKeyboardTrouble(status)
  setKeyboardErrorReason(status.reason)
  addBanner({
    id: BANNER,
    icon: 'keyboard',
    title,
    subtitle: help,
    subtitleAction: status.reason === 'permission' && <OpenPrivacySettingsButton pane="accessibility" />,
    color: status.isRecovering && status.reason === 'worker' ? 'warning' : 'error',
  })
  if (isLive) showError(title)
}

const followKeyboard = () => {
  let isCurrent = true
  const stop = onRendererEvent('keyboard-status', (status) => {
    isCurrent = false
    follow(status, true)
  })
  invokeFromRenderer('keyboard-status-get').then(
    (status) => {
      if (isCurrent) follow(status, false)
    },
    () => undefined,
  )
  return () => {
    isCurrent = false
    stop()
  }
}

/** Tells when commands can't press keys or move the mouse, and when they can again. */
export const useKeyboardWorkerStatus = (): void => useEffect(followKeyboard, [])

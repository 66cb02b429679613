import { useEffect } from 'react'
import type { PanelMode } from '#renderer/modes'
import { subscribe } from '#shared/events'
import { together } from '#shared/lib'
import { i18n } from '#shared/localization'
import { useDesktopPanelStore } from '../store/index.ts'
import { showNotice, useComposerNotice, withdrawNotice } from './notice.ts'

/**
 * What was said of an earlier text holds no longer once a spoken command has worked, in another language, or when the text
 * is taken for something else.
 */
export const useNoticeEnd = (): void => {
  useEffect(() => {
    /**
     * The notice that stood there when the person began to speak: the command itself may have something to say, too.
     */
    let before: string | null = null
    const begin = () => {
      before = useComposerNotice.getState().notice
    }
    const end = () => {
      if (before !== null) withdrawNotice(before)
    }
    const forget = () => showNotice(null)
    i18n.on('languageChanged', forget)
    const followMode = (now: { panelMode: PanelMode }, before: { panelMode: PanelMode }) => {
      if (now.panelMode !== before.panelMode) forget()
    }
    return together(
      useDesktopPanelStore.subscribe(followMode),
      () => i18n.off('languageChanged', forget),
      subscribe('voiceCommandPartial', begin),
      subscribe('voiceCommandFinal', begin),
      subscribe('voiceCommandHandled', ({ hasResult }) => {
        if (!hasResult) end()
      }),
      subscribe('voiceCommandResult', ({ isSuccess }) => {
        if (isSuccess) end()
      }),
    )
  }, [])
}

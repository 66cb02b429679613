import { useEffect } from 'react'
import { useAccessibilityStore } from '#renderer/controls/accessibility'
import { onUnknownText } from '#renderer/controls/commands'
import { controlIn } from '#renderer/controls/custom-controls'
import { onRendererEvent, sendFromRenderer } from '#renderer/messaging'
import { useWorkflowStore } from '#renderer/workflow/store'
import { publish, subscribe } from '#shared/events'
import type { ControlResult } from '#shared/ipc'
import { together } from '#shared/lib'
import type { CapturedText } from '#shared/outputs'
import { useDesktopPanelStore } from '../store/index.ts'
import { onRefusedTask } from '../text-tasks/index.ts'
import { returnText, showNotice, withdrawNotice } from './notice.ts'
import {
  describeCapturedText,
  describeFailure,
  describePause,
  describeUnknownText,
  isProgramOpen,
} from './reasons.ts'
import { forgetSubmitted, submittedTexts } from './submit-command.ts'

/** The text that had this outcome, when it was written here and not said. */
const textOf = ({ state, commandId, additionalText }: ControlResult): string | undefined =>
  submittedTexts().findLast((text) => {
    const control = controlIn(text)
    // A success names the program by its real name, and not as it was written.
    return control?.id === commandId && (state === 'success' || control.told === (additionalText ?? ''))
  })

/** Why the last spoken command did nothing. Whoever goes on speaking knows it. */
let spokenReason: string | null = null

const followControl = (result: ControlResult, reason: string | null = describeFailure(result)) => {
  publish('voiceCommandResult', { isSuccess: result.state === 'success' })
  const text = textOf(result)
  if (text !== undefined) forgetSubmitted(text)
  if (result.state === 'success') return
  if (text !== undefined) return returnText(text, reason)
  if (reason) showNotice(reason)
  spokenReason = reason
}

const followCapture = (captured: CapturedText) => {
  publish('voiceCommandResult', { isSuccess: false })
  // A lasting notice in the panel already tells why.
  if (useAccessibilityStore.getState().isModuleMissing) return
  const reason = describeCapturedText(captured)
  showNotice(reason)
  // Whoever can't see the panel dictates on, and believes that it stands in their program.
  sendFromRenderer('shell-notify', { title: reason, text: '' })
  // Otherwise nobody would have the keyboard now.
  if (!isProgramOpen()) sendFromRenderer('panel-focus')
}

/** Whoever stops a run may want to ask for it in other words. */
const followStops = () =>
  useWorkflowStore.subscribe(({ status, currentUserInput }, before) => {
    if (status === before.status || !status.stoppedByUser) return
    const { composerText, sentText } = useDesktopPanelStore.getState()
    if (composerText || !sentText || sentText.trim() !== currentUserInput?.goal) return
    // It counts as begun again: the next letter is for it.
    useDesktopPanelStore.setState({ composerText: sentText, sentText: null })
  })

const followOutcomes = () => {
  return together(
    onUnknownText((text) => returnText(text, describeUnknownText())),
    onRendererEvent('control-result', (result) => followControl(result)),
    onRefusedTask(({ commandId, instruction, reason }) =>
      followControl({ state: 'error', commandId, additionalText: instruction }, reason),
    ),
    onRendererEvent('typing-captured', followCapture),
    followStops(),
    onRendererEvent('typing-waits', (isWaiting) =>
      isWaiting ? showNotice(describePause()) : withdrawNotice(describePause()),
    ),
    subscribe('voiceCommandHandled', () => {
      if (spokenReason) withdrawNotice(spokenReason)
      spokenReason = null
    }),
  )
}

/** Says what became of texts that had no effect. None of them gets lost, also when the panel was folded up since. */
export const useTextOutcomes = (): void => useEffect(followOutcomes, [])

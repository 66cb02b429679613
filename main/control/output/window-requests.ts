import type { WebContents } from 'electron'
import { createLogger } from '#main/node'
import { handleIpcInvoke, onIpcEvent } from '#main/shell/ipc'
import type { OutputRequest } from '#shared/outputs'
import type { OutputDeviceService } from './output-device-service.ts'
import { outputRequest } from './output-request.ts'

const logger = createLogger('[OutputRequests]:')

/** Settles when it is done, with its success. */
const perform = async (
  outputs: OutputDeviceService,
  asked: OutputRequest,
  sender: WebContents,
): Promise<boolean> => {
  const { data: request, error } = outputRequest.safeParse(asked)
  if (!request) {
    const places = error.issues.map(({ path }) => path.join('.'))
    logger.warn('A window asked for something impossible:', asked?.type, places.join(', '))
    return false
  }
  switch (request.type) {
    case 'press-keys':
      return outputs.pressKeysAsync(request.keys, request.holdTimeMilliseconds, request.isLatch)
    case 'release-keys':
      return outputs.releaseKeysAsync(request.keys)
    case 'toggle-keys':
      return outputs.toggleKeysAsync(request.keys)
    case 'move-mouse':
      return outputs.moveMouseAsync(request.x, request.y, request.z)
    case 'move-mouse-proportionally':
      return outputs.moveMouseProportionallyAsync(request.movementType, request.x, request.y, request.z)
    case 'click-mouse':
      outputs.clickMouse(request.button)
      return true
    case 'move-joystick':
      return outputs.moveJoystickAsync(request.leftX, request.leftY, request.rightX, request.rightY)
    case 'type-if-focused': {
      const { text, appliesDictationCorrections, capture, endsWithEnter } = request
      const manner = endsWithEnter ? 'Enter at the end' : undefined
      return outputs.typeForWindow(text, appliesDictationCorrections, capture, manner)
    }
    case 'take-back-dictation':
      return outputs.takeBackDictation(request.text)
    case 'keep-text':
      outputs.keepInPanel(request.text)
      return true
    case 'stop-all':
      outputs.stopAllOutputs(request.exceptMacroRun, sender)
      return true
    case 'end-commands':
      outputs.endCommands(sender)
      return true
    case 'command-event':
      outputs.sendCommandEvent(request.command, request.output)
      return true
    case 'custom-command-event': {
      const { controlId, label, isRemote, additionalInput } = request
      outputs.sendCustomCommandEvent(controlId, label, isRemote, additionalInput)
      return true
    }
  }
}

/** Carries out what the engines of the windows ask for. */
export const registerOutputRequests = (outputs: OutputDeviceService): void => {
  const watched = new WeakSet<WebContents>()
  /** The macros of a page end with it, and nobody else would let go of what they hold. */
  const stopWithPage = (page: WebContents) => {
    if (watched.has(page)) return
    watched.add(page)
    const stop = () => outputs.endCommands()
    page.on('did-navigate', stop)
    page.on('render-process-gone', stop)
    page.once('destroyed', stop)
  }

  handleIpcInvoke('output-perform', ({ sender }, request) => {
    stopWithPage(sender)
    return perform(outputs, request, sender)
  })
  handleIpcInvoke('output-copy-selection', () => outputs.copySelection())
  handleIpcInvoke('output-is-underway', () => outputs.isUnderway)
  onIpcEvent('output-send', ({ sender }, request) => {
    stopWithPage(sender)
    void perform(outputs, request, sender)
  })
  onIpcEvent('output-dictation-controls', (_event, phrases) => outputs.updateVoiceDictationControls(phrases))
}

import { useCurrentDeviceStore } from '#renderer/controls'
import { actInProgram } from '#renderer/controls/commands'
import { expressionCommands, IsMouseMoveCommand } from '#shared/commands'
import { isCommandInProfile } from '#shared/devices'
import { publish } from '#shared/events'
import { i18n } from '#shared/localization'
import { deviceRef } from './device-ref.ts'

const titleOf = (command: string): string => {
  const row = expressionCommands.find(({ value }) => value === command)
  return row ? i18n.t(row.title) : command
}

/** Somebody who pressed a button here has left the keyboard in this window, where a command would do nothing. */
const run = async (command: string): Promise<boolean> => {
  const { currentProfile, tryDeviceCommand } = useCurrentDeviceStore.getState()
  const needsProgram = !IsMouseMoveCommand(command) && isCommandInProfile(command, currentProfile)
  if (!needsProgram || !document.hasFocus()) return tryDeviceCommand(command)
  let isTaken = false
  await actInProgram(async () => {
    isTaken = await tryDeviceCommand(command)
  })
  return isTaken
}

/** Brings what a face commands to the device that the panel controls, and tells the person. */
export class CommandDelivery {
  /** A head that moves the pointer does so many times a second, and is told about once. */
  #wasMouseMove = false

  async deliver(command: string, isLocal: boolean): Promise<void> {
    if (!isLocal) {
      publish('remoteDeviceCommand', { command })
      this.#announceDetectedCommand(command)
    } else if ((await run(command)) && deviceRef.current?.id) {
      publish('cameraCommandHandled')
      this.#announceDetectedCommand(command)
    }
  }

  /** The face commands nothing at the moment. */
  rest(): void {
    this.#wasMouseMove = false
  }

  #announceDetectedCommand(command: string): void {
    const isMouseMove = IsMouseMoveCommand(command)
    if (!isMouseMove || !this.#wasMouseMove) {
      const name = isMouseMove ? 'Moving Mouse' : titleOf(command)
      publish('alertSuccess', { message: i18n.t('common:camera.detected.command', { command: name }) })
    }
    this.#wasMouseMove = isMouseMove
  }
}

import { useCurrentDeviceStore } from '#renderer/controls'
import { actInProgram, isClickOnTheSpot, isForPointer, noteClick } from '#renderer/controls/commands'
import { sendFromRenderer } from '#renderer/messaging'
import { ExpressionSmile, expressionCommands, IsMouseMoveCommand } from '#shared/commands'
import { isCommandInProfile, type Macro, type UserDeviceProfile } from '#shared/devices'
import { publish } from '#shared/events'
import { initializeQueue } from '#shared/lib'
import { i18n } from '#shared/localization'
import { deviceRef } from './device-ref.ts'
import { restOf } from './face-watch.ts'

const titleOf = (command: string): string => {
  const row = expressionCommands.find(({ value }) => value === command)
  return row ? i18n.t(row.title) : command
}

const smileThatClicks: Macro = {
  commands: [ExpressionSmile],
  events: [{ eventType: 'KeyPress', keys: ['mouse_left'] }],
}

/**
 * Whoever moves the pointer with their head can always click. Most app controls have no expression for that, and come with
 * the program in front.
 */
const withClick = (profile: UserDeviceProfile): UserDeviceProfile => {
  const movesPointer = (deviceRef.current?.expressionSettings?.mouseMoveMode ?? 'Off') !== 'Off'
  const canClick = expressionCommands.some(({ value }) => isClickOnTheSpot(value, profile))
  if (!movesPointer || canClick || isCommandInProfile(ExpressionSmile, profile)) return profile
  const macros = [...(profile.configuration.macros ?? []), smileThatClicks]
  return { ...profile, configuration: { ...profile.configuration, macros } }
}

/** Somebody who pressed a button here has left the keyboard in this window, where a command would do nothing. */
const run = async (command: string, profile: UserDeviceProfile): Promise<boolean> => {
  const { tryDeviceCommand } = useCurrentDeviceStore.getState()
  if (isClickOnTheSpot(command, profile)) {
    noteClick('face')
    sendFromRenderer('panel-face-pressed')
  }
  const needsProgram = isCommandInProfile(command, profile) && !isForPointer(command, profile)
  if (!needsProgram || !document.hasFocus()) return tryDeviceCommand(command, profile)
  let isTaken = false
  await actInProgram(async () => {
    isTaken = await tryDeviceCommand(command, profile)
  })
  return isTaken
}

/** Brings what a face commands to the device that the panel controls, and tells the person. */
export class CommandDelivery {
  /** A head that moves the pointer does so many times a second, and is told about once. */
  #wasMouseMove = false
  /** What lets go of a key must not overtake what presses it. */
  readonly #order = initializeQueue()
  /**
   * The profiles in which the face has begun something, by the command with which that comes to rest. Only they know
   * how to let go of it, and a click on another program may bring another profile.
   */
  readonly #begunIn = new Map<string, Map<string | null | undefined, UserDeviceProfile>>()

  async deliver(command: string, isLocal: boolean): Promise<void> {
    if (!isLocal) {
      publish('remoteDeviceCommand', { command })
      this.#announceDetectedCommand(command)
    } else if ((await this.#run(command)) && deviceRef.current?.id) {
      publish('cameraCommandHandled')
      this.#announceDetectedCommand(command)
    }
  }

  /** The face commands nothing at the moment. */
  rest(): void {
    this.#wasMouseMove = false
  }

  async #run(command: string): Promise<boolean> {
    const { currentProfile, tryDeviceCommand } = useCurrentDeviceStore.getState()
    if (IsMouseMoveCommand(command)) return tryDeviceCommand(command)
    if (!currentProfile) return false
    const profiles = this.#begunIn.get(command) ?? new Map([[currentProfile.id, withClick(currentProfile)]])
    this.#begunIn.delete(command)
    const [rest] = restOf.find(([, begun]) => begun.includes(command)) ?? []
    if (rest) this.#begunIn.set(rest, new Map([...(this.#begunIn.get(rest) ?? []), ...profiles]))
    return this.#order.run(async () => {
      let isTaken = false
      for (const profile of profiles.values()) isTaken = (await run(command, profile)) || isTaken
      return isTaken
    })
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

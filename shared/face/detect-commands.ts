import { HeadControls } from '#shared/commands'
import type { ExpressionSettings } from '#shared/devices'
import { getMouseMoveCommand } from './head-mouse.ts'
import * as is from './postures.ts'
import type { TrackedFace } from './tracked-face.ts'
import { commandExecutionTimes, commandThrottleMilliseconds } from './trigger-values.ts'

/** Something that the face shows, and since when, in milliseconds. */
export interface FaceCommandEntry {
  readonly command: string
  readonly timestamp: number
  /** It came too soon after the last one, and commands nothing. */
  readonly isThrottled?: true
}

export interface DetectedCommands {
  /** What has just begun, in its order. */
  readonly commands: readonly string[]
  /** For the next picture. */
  readonly previousFaceCommands: readonly FaceCommandEntry[]
}

type Settings = Partial<ExpressionSettings> | null | undefined

const headIds: readonly string[] = HeadControls

/** Everything that the face shows in this picture. */
const findActive = (face: TrackedFace, baseline: TrackedFace, settings: Settings): string[] => {
  const shows = (test: typeof is.isSmiling) => test(face, baseline, settings)
  const isMouthOpen = shows(is.isMouthOpen)
  const states: readonly (readonly [string, boolean])[] = [
    [shows(is.isSmiling) ? 'smile' : 'stop_smile', true],
    ['eyebrows_raised', shows(is.isLeftEyebrowRaised) && shows(is.isRightEyebrowRaised)],
    ['mouth_open', isMouthOpen],
    ['head_tilt_back', shows(is.isTiltUp)],
    ['head_lean_back', shows(is.isLeaningBack)],
    ['head_lean_forward', shows(is.isLeaningForward)],
    ['head_lean_left', shows(is.isLeaningLeft)],
    ['head_lean_right', shows(is.isLeaningRight)],
    ['head_move_up', shows(is.isMovingUp)],
    ['head_move_down', shows(is.isMovingDown)],
    ['head_tilt_left', shows(is.isTiltLeft)],
    ['head_tilt_right', shows(is.isTiltRight)],
    ['head_tilt_forward', shows(is.isTiltDown)],
    ['head_turn_left', shows(is.isTurnLeft)],
    ['head_turn_right', shows(is.isTurnRight)],
    ['mouth_close', !isMouthOpen],
  ]
  const active = states.filter(([, isShown]) => isShown).map(([id]) => id)
  return active.some((id) => headIds.includes(id)) ? active : [...active, 'head_center']
}

/** A smile shows the teeth, and raising the head lifts the eyebrows: nobody means both. */
const isSideEffect = (id: string, active: readonly string[]): boolean => {
  if (id === 'mouth_open') return active.includes('smile')
  return id === 'eyebrows_raised' && (active.includes('head_tilt_back') || active.includes('mouth_open'))
}

const isThrottled = (id: string, now: number): boolean => {
  const [limit, last] = [commandThrottleMilliseconds[id], commandExecutionTimes[id]]
  return limit !== undefined && last !== undefined && now - last <= limit
}

/**
 * Finds the commands that the face has just begun to give. Each comes once, when its expression begins. At
 * the first picture nothing begins: the face may already be smiling.
 */
export const detectCommandsFromFace = (
  face: TrackedFace | null | undefined,
  baseline: TrackedFace | null | undefined,
  settings: Settings,
  previousEntries: readonly FaceCommandEntry[] | null | undefined,
  previousFace: TrackedFace | null | undefined,
): DetectedCommands => {
  const now = Date.now()
  const since = (command: string): FaceCommandEntry => ({ command, timestamp: now })
  if (!face) return { commands: [], previousFaceCommands: [] }
  if (!previousEntries)
    return { commands: [], previousFaceCommands: ['stop_smile', 'head_center', 'mouth_close'].map(since) }

  const atRest = baseline ?? face
  const active = findActive(face, atRest, settings)
  const entryOf = (id: string) => previousEntries.find(({ command }) => command === id)
  const commands: string[] = []
  const entries = active.map((id): FaceCommandEntry => {
    const known = entryOf(id)
    if (known || isSideEffect(id, active)) return known ?? since(id)
    // The end of a smile counts just when its beginning did: what that holds would stay down.
    const isIgnored = id === 'stop_smile' ? entryOf('smile')?.isThrottled : isThrottled(id, now)
    commandExecutionTimes[id] = now
    if (isIgnored) return { ...since(id), isThrottled: true }
    commands.push(id)
    return since(id)
  })
  const move = getMouseMoveCommand(face, atRest, active, settings, entries, previousFace)
  return { commands: move ? [...commands, move] : commands, previousFaceCommands: entries }
}

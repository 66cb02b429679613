import { HeadControls } from '#shared/commands'
import {
  createFromHumanFace,
  type DetectedFace,
  detectCommandsFromFace,
  type FaceCommandEntry,
  type TrackedFace,
} from '#shared/face'
import { deviceRef } from './device-ref.ts'

/** The detector's face that counts as the resting one, for those who tune the detection. */
export const baselineFaceRef: { current: DetectedFace | undefined } = { current: undefined }

/** Each resting command with those that it ends. */
export const restOf: readonly (readonly [string, readonly string[]])[] = [
  ['stop_smile', ['smile']],
  ['mouth_close', ['mouth_open']],
  ['head_center', HeadControls.filter((id) => id !== 'head_center')],
]

/** What one person's face has shown since the camera was started. */
export class FaceWatch {
  #baseline: TrackedFace | undefined
  #lastRaw: DetectedFace | undefined
  #last: TrackedFace | undefined
  #entries: readonly FaceCommandEntry[] | undefined

  constructor() {
    baselineFaceRef.current = undefined
  }

  get lastRaw(): DetectedFace | undefined {
    return this.#lastRaw
  }

  /** Returns what the face has just begun to command. */
  see(raw: DetectedFace): readonly string[] {
    const face = createFromHumanFace(raw)
    const { commands, previousFaceCommands } = detectCommandsFromFace(
      face,
      this.#baseline,
      deviceRef.current?.expressionSettings,
      this.#entries,
      this.#last,
    )
    this.#entries = previousFaceCommands
    this.#lastRaw = raw
    this.#last = face
    if (!this.#baseline) this.#rest(raw, face)
    return commands
  }

  /**
   * Returns what a face commands that comes to rest, as far as it isn't at rest: nobody will see it do so. What it
   * shows when it is seen again begins anew.
   */
  letGo(): readonly string[] {
    const shown = (this.#entries ?? []).map(({ command }) => command)
    this.#entries = undefined
    return restOf.filter(([, begun]) => shown.some((id) => begun.includes(id))).map(([rest]) => rest)
  }

  /** From now on the face that was seen last is the resting one; without one, the next. */
  updateBaseline(isSeenNow: boolean): void {
    this.#baseline = undefined
    if (isSeenNow && this.#lastRaw && this.#last) this.#rest(this.#lastRaw, this.#last)
    // Against the new baseline a head comes to rest without having moved, which is no command.
    this.#entries = undefined
  }

  #rest(raw: DetectedFace, face: TrackedFace): void {
    this.#baseline = face
    baselineFaceRef.current = raw
  }
}

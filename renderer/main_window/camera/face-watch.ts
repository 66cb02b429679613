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

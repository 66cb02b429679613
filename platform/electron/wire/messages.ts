/** What the preload world and the main process say to each other; `args` and `value` are encoded clones. */
export type FromPage =
  | { type: 'ready' }
  | { type: 'send'; channel: string; args: string }
  | { type: 'invoke'; id: number; channel: string; args: string }
  /** Asks where the files lie that the world holds in `norvantaFiles`. */
  | { type: 'find-files'; id: number; count: number }

export type ToPage =
  | { type: 'message'; channel: string; args: string }
  | { type: 'answer'; id: number; value: string }
  | { type: 'failure'; id: number; error: string }

export interface PreloadValues {
  readonly argv: readonly string[]
  readonly platform: string
  readonly arch: string
  readonly versions: Readonly<Record<string, string>>
  /** Whether the preload script runs in frames inside the page too. */
  readonly inSubFrames: boolean
}

import type { CaptureMode, MouseButton } from './outputs.ts'

/** An output that a window asks the main process for. */
export type OutputRequest =
  | {
      readonly type: 'press-keys'
      readonly keys: readonly string[]
      readonly holdTimeMilliseconds: number
      readonly isLatch: boolean
    }
  | { readonly type: 'release-keys' | 'toggle-keys'; readonly keys: readonly string[] }
  | { readonly type: 'move-mouse'; readonly x: number; readonly y: number; readonly z?: number }
  | {
      readonly type: 'move-mouse-proportionally'
      readonly movementType: string
      readonly x: number
      readonly y: number
      readonly z?: number
    }
  | { readonly type: 'click-mouse'; readonly button: MouseButton }
  | {
      readonly type: 'move-joystick'
      readonly leftX: number
      readonly leftY: number
      readonly rightX: number
      readonly rightY: number
    }
  /** The panel keeps a text for which the focus has no place. */
  | {
      readonly type: 'type-if-focused'
      readonly text: string
      readonly appliesDictationCorrections: boolean
      readonly capture?: CaptureMode
      /** A line break at its very end is pressed as Enter, which runs or sends the text. */
      readonly endsWithEnter?: boolean
    }
  /** The panel keeps a text that another device didn't take. */
  | { readonly type: 'keep-text'; readonly text: string }
  /** It was a command that was misheard. */
  | { readonly type: 'take-back-dictation'; readonly text: string }
  | { readonly type: 'stop-all'; readonly exceptMacroRun?: string }
  /** Ends the same, but for texts. */
  | { readonly type: 'end-commands' }
  /** A command that a window's own engine has handled, for the command feed and for the controls' routing. */
  | { readonly type: 'command-event'; readonly command: string; readonly output: string }
  | {
      readonly type: 'custom-command-event'
      readonly controlId: string
      /** The name by which people know the control. */
      readonly label: string
      /** Another device fired it. */
      readonly isRemote: boolean
      /** The words after the control's phrase. */
      readonly additionalInput?: string
    }

/** A text that a program was told to copy. */
export interface CopiedText {
  readonly text: string
  /** False when the program copied nothing, and it is what the person had copied before. */
  readonly isSelected: boolean
}

/** A text that found no place to be typed, for the panel to keep. */
export interface CapturedText {
  readonly text: string
  readonly capture: CaptureMode
  /** Its beginning stands in the person's program. */
  readonly isRest?: boolean
}

/** Such a text, as the panel shows it until somebody uses or removes it. */
export interface KeptText {
  readonly id: string
  readonly text: string
  /** Milliseconds since the epoch. */
  readonly createdAt: number
}

/** Whether keys and mouse can be used now. */
export interface KeyboardWorkerStatus {
  readonly status: 'ready' | 'unavailable'
  /** It comes back by itself. */
  readonly isRecovering: boolean
  /** "permission": the system doesn't let Norvanta control other programs. */
  readonly reason: 'worker' | 'permission'
}

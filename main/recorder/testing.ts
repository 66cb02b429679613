import type { RequestOutcome } from '#main/control/accessibility'
import type { KeyboardAct } from '#main/control/output'
import type { InputListener } from '#main/control/shortcuts'
import type { AccessibilityElement, SnapshotNode } from '#shared/accessibility'
import { publish } from '#shared/events/main'
import type { RecorderStatus } from '#shared/recorder'
import { type RecorderParts, RecorderService } from './recorder-service.ts'

/** The input hook's number of each key that these tests press. */
const codes: Readonly<Record<string, number>> = {
  a: 30,
  b: 48,
  c: 46,
  d: 32,
  e: 18,
  m: 50,
  s: 31,
  v: 47,
  y: 21,
  Tab: 15,
  Enter: 28,
  Backspace: 14,
}
const none = { metaKey: false, ctrlKey: false, altKey: false, shiftKey: false }

export const element = (
  name: string,
  controlType = 'Edit',
  { appName = 'Shop', ...more }: Partial<SnapshotNode> = {},
): SnapshotNode => ({
  name,
  controlType,
  appName,
  processId: 1,
  runtimeIds: [...`${name}${controlType}`].map((letter) => letter.charCodeAt(0)),
  depth: 1,
  state: '',
  isEnabled: true,
  isFocused: false,
  isPassword: false,
  isInteractive: controlType !== 'Text',
  isOffScreen: false,
  headingLevel: 0,
  ...more,
})

type Acts = Parameters<RecorderParts['outputs']['followActs']>[0]

/** A person at their computer, with one window of a program that shows these elements. */
export class Desk {
  readonly recorder: RecorderService
  readonly told: RecorderStatus[] = []
  screen: readonly SnapshotNode[]
  /** Null when nobody can tell. */
  focused: AccessibilityElement | null = null
  pointed: AccessibilityElement | null = null
  /** What the field holds that somebody writes in. */
  written: string | null = null
  /** What the accessibility worker does with a question before it answers. */
  beforeAnswer: () => unknown = () => undefined
  isNorvantaInFront = false
  isTrusted = true
  #hook: InputListener | null = null
  #acts: Acts | null = null
  #shortcut: () => void = () => undefined

  constructor(screen: readonly SnapshotNode[] = [], platform: NodeJS.Platform = 'win32') {
    this.screen = screen
    const answers: Readonly<Record<string, () => unknown>> = {
      getActiveElement: () => this.focused,
      getElementAtPoint: () => this.pointed,
      getElementText: () => this.written,
      getScreenSnapshot: () => [element('Shop', 'Window', { depth: 0 }), ...this.screen],
    }
    this.recorder = new RecorderService({
      accessibility: {
        initializeWorker: () => undefined,
        startInputTracking: () => undefined,
        stopInputTracking: () => undefined,
        request: async (method): Promise<RequestOutcome> => {
          await this.beforeAnswer()
          return { success: true, result: answers[method]?.() ?? null }
        },
      },
      inputHook: {
        acquireGlobalInputHook: () => true,
        releaseGlobalInputHook: () => undefined,
        onInput: (listener) => {
          this.#hook = listener
          return () => {
            this.#hook = null
          }
        },
      },
      outputs: {
        followActs: (follower) => {
          this.#acts = follower
          return () => {
            this.#acts = null
          }
        },
      },
      shortcuts: {
        onShortcutTriggered: (listener) => {
          this.#shortcut = listener
          return () => undefined
        },
      },
      platform,
      systemPreferences: { isTrustedAccessibilityClient: () => this.isTrusted },
      hasKeyboard: () => this.isNorvantaInFront,
      onStatus: (status) => this.told.push(status),
    })
  }

  press(key: string, modifiers: Partial<typeof none> = {}): void {
    this.#hook?.keyDown(codes[key] ?? 0, { ...none, ...modifiers })
  }

  write(letters: string): void {
    for (const letter of letters) this.press(letter)
  }

  click(on: AccessibilityElement | null, button = 1): void {
    this.pointed = on
    this.#hook?.mouseDown({ x: 5, y: 5, button })
  }

  turnWheel(rotation: number, direction = 3): void {
    this.#hook?.wheel?.({ rotation, direction })
  }

  /** The system tells it late, or at once. */
  focus(field: AccessibilityElement): void {
    this.focused = field
    publish('accessibilityFocusChange', { focusedElement: field })
  }

  openApp(appName: string): void {
    const currentApp = { appName, name: appName, processId: 2 }
    publish('accessibilityAppChange', { currentApp, previousApp: null })
  }

  /** Norvanta presses something by its name. */
  pressByName(pressed: AccessibilityElement): void {
    publish('accessibilityPersonPress', { element: pressed })
  }

  /** Norvanta types or presses something, and its keys come back through the hook. */
  async act(act: KeyboardAct, echo: readonly string[] = [], isDone = true): Promise<void> {
    this.#acts?.personActs(act, Promise.resolve(isDone))
    for (const key of echo) this.press(key)
  }

  assistantActs(echo: readonly string[]): void {
    this.#acts?.assistantActs(Promise.resolve())
    for (const key of echo) this.press(key)
  }

  useShortcut(key: string): void {
    this.press(key, { altKey: true })
    this.#shortcut()
  }
}

import type { MouseButton } from '#shared/outputs'
import { openWindows } from './windows.ts'

type Awaitable<Value> = Value | Promise<Value>

/**
 * Keys, text, pointer and windows, as a person would use them: what is used of the automation library's native
 * part. Any call may return a promise.
 */
export interface Automation {
  setKeyboardDelay(milliseconds: number): void
  setMouseDelay(milliseconds: number): void
  /** A key by the library's own name for it. */
  keyToggle(key: string, direction: 'down' | 'up', modifiers: string[]): Awaitable<void>
  /**
   * Types a text into this window, and nothing when another one is in front; false then. A line feed is the
   * Enter key.
   */
  typeIntoWindow(window: number, text: string): Promise<boolean>
  getMousePos(): Awaitable<{ readonly x: number; readonly y: number }>
  moveMouse(x: number, y: number): Awaitable<void>
  mouseToggle(direction: 'down' | 'up', button: MouseButton): Awaitable<void>
  /** A positive `y` scrolls up. */
  scrollMouse(x: number, y: number): Awaitable<void>
  /** The topmost comes first. */
  getWindows(): Awaitable<readonly number[]>
  /** 0 while none is in front. */
  getActiveWindow(): Awaitable<number>
  getWindowTitle(window: number): Awaitable<string>
  focusWindow(window: number): Awaitable<boolean | undefined>
}

type Native = Omit<Automation, 'typeIntoWindow'> & { typeString(text: string): Awaitable<void> }

/** Both packages are CommonJS: what they export is known only once they run. */
const loadNative = async (platform: NodeJS.Platform): Promise<Native> => {
  const module: unknown =
    platform === 'darwin'
      ? await import('@nut-tree-fork/libnut-darwin')
      : await import('@nut-tree-fork/libnut-win32')
  return (module as { default: Native }).default
}

export const openAutomation = async (platform: NodeJS.Platform): Promise<Automation> => {
  const native = await loadNative(platform)
  native.setKeyboardDelay(0)
  native.setMouseDelay(0)
  if (platform === 'win32') return { ...native, ...(await openWindows()) }
  return {
    ...native,
    async typeIntoWindow(window, text) {
      if ((await native.getActiveWindow()) !== window) return false
      if (text === '\n')
        for (const direction of ['down', 'up'] as const) await native.keyToggle('return', direction, [])
      else await native.typeString(text)
      return true
    },
  }
}

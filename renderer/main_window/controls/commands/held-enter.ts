import { invokeFromRenderer } from '#renderer/messaging'

/** A held key repeats itself after a second at the latest. One that is silent for longer was let go elsewhere. */
const REPEAT_DELAY_MS = 1100

let isHeld = false
let silence: ReturnType<typeof setTimeout> | undefined
const waiting: (() => void)[] = []

const letGo = () => {
  clearTimeout(silence)
  isHeld = false
  for (const settle of waiting.splice(0)) settle()
}

const follow = (event: KeyboardEvent) => {
  if (event.key !== 'Enter') return
  clearTimeout(silence)
  isHeld = true
  silence = setTimeout(letGo, REPEAT_DELAY_MS)
  // It was pressed once: what it has sent must not be stopped by it, nor sent again.
  if (!event.repeat || event.shiftKey) return
  event.preventDefault()
  event.stopPropagation()
}

const followRelease = ({ key }: KeyboardEvent) => {
  if (key === 'Enter') letGo()
}

/** Notes in this window whether Enter is held, and has it act only once. Returns the function that ends it. */
export const followEnter = (): (() => void) => {
  window.addEventListener('keydown', follow, true)
  window.addEventListener('keyup', followRelease, true)
  window.addEventListener('blur', letGo)
  return () => {
    window.removeEventListener('keydown', follow, true)
    window.removeEventListener('keyup', followRelease, true)
    window.removeEventListener('blur', letGo)
    letGo()
  }
}

/**
 * Settles once nobody holds Enter in this window. Not everybody lets go of a key at once, and it would go on in
 * the program that gets the keyboard: there it sends messages and runs commands.
 */
export const enterLetGo = async (): Promise<void> => {
  if (isHeld) await new Promise<void>((resolve) => waiting.push(resolve))
}

/**
 * Gives the keyboard to a program. True once no key would end up in a window of ours, but for a text there with which
 * somebody goes on by voice.
 */
export const giveKeyboard = async (appName: string | null, isToSpeak = false): Promise<boolean> => {
  await enterLetGo()
  return invokeFromRenderer('panel-blur', appName, isToSpeak)
}

import { Front } from './front.ts'
import { Keyboard } from './keyboard.ts'
import { Screen } from './screen.ts'

export const screen = await Screen.connect(process.env.DISPLAY ?? '')
export const front = new Front(screen)
export const keyboard = new Keyboard(screen, front)

/** A program of its own that writes down every key that goes down or up on its screen. */
import { UiohookKey, uIOhook } from 'uiohook-napi'

const names = Object.fromEntries(Object.entries(UiohookKey).map(([name, code]) => [code, name]))
const tell = (way) => (event) => console.log(`${way} ${names[event.keycode]} ${event.time}`)
uIOhook.on('keydown', tell('down'))
uIOhook.on('keyup', tell('up'))
uIOhook.start()
console.log('ready')

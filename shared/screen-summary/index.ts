/** Says in short texts what is on the screen. */
export { isBrowserApp } from './browser-app.ts'

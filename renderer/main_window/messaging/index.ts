/**
 * What a window says to the main process, and hears of it.
 *
 * For others:
 * - `useAnswer`: what the main process knows, asked for again whenever that has changed
 * - `keepBeyondPage`: what mustn't be lost with the window's page
 * - `latestList`: a list that may hold thousands of entries, sent only when it has changed
 * - `tellableFailure`: what went wrong there, for people
 */

export { pageValues } from './bridge.ts'
export { failureText, tellableFailure } from './failure-text.ts'
export { keepBeyondPage } from './keep-beyond-page.ts'
export { latestList } from './latest-list.ts'
export { getOS, isWindows } from './operating-system.ts'
export { relayRendererEventsToLocalBus } from './relay.ts'
export { useAnswer } from './use-answer.ts'
export { filePath, invokeFromRenderer, onRendererEvent, requestTo, sendFromRenderer } from './wrappers.ts'

/** Says in short texts what is on the screen. */
export { isBrowserApp } from './browser-app.ts'
export { locateElementContext } from './locate-element.ts'
export { buildScreenOutline, summarizeScreen } from './outline.ts'
export { describeUiChange, describeUiState, type UiState, UiStateTracker } from './ui-state.ts'

/** Says in short texts what is on the screen. */
export { isBrowserApp } from './browser-app.ts'
export { roleWord } from './control-types.ts'
export { locateElementContext } from './locate-element.ts'
export { buildScreenOutline, type ScreenRef, summarizeScreen } from './outline.ts'
export { isPageLoading } from './page.ts'
export { findQuestion } from './question.ts'
export { buildScreenText } from './screen-text.ts'
export { describeUiChange, describeUiState, type UiState, UiStateTracker } from './ui-state.ts'

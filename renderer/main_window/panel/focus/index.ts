/** Where the keyboard is: in the panel, or in the program that the person works in. */
export { collapsePanel, focusField, goToEnd, selectField } from './collapse-panel.ts'
export { followPanelKeys, isLetter } from './panel-keys.ts'

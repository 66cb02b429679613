/** What opens behind a press in the toolbar. A room that is loaded as a whole would bring all that it offers. */
export { AppearanceSettings } from '#renderer/settings'

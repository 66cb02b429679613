/** Whole words: an "Operations Manager" and a "Knowledge Base" are no browsers. */
const browsers = /(?<!\p{L})(?:chrome|chromium|edge|msedge|firefox|safari|brave|opera|vivaldi|arc)(?!\p{L})/iu

export const isBrowserApp = (appName: string): boolean => browsers.test(appName)

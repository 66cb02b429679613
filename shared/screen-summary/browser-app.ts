const browsers = /chrome|chromium|edge|firefox|safari|brave|opera|vivaldi|\barc\b/i

export const isBrowserApp = (appName: string): boolean => browsers.test(appName)

import { Scope } from './native-module.ts'

/** Builds that aren't packaged run under the name of the desktop framework. */
const ownNames = ['norvanta', 'electron']

type AppName = string | null | undefined

export const isNorvanta = (name: AppName): boolean => {
  const text = name?.toLowerCase() ?? ''
  return ownNames.some((own) => text.includes(own))
}

/** The program that holds the person's cursor: the one before, while one of our own windows is in front. */
export const getCursorFocusApp = (current: AppName, previous: AppName): string | null =>
  (isNorvanta(current) ? previous : current) || null

/** Where the person's own work is to be found. */
export const getRelevantScope = (current: AppName, previous: AppName): Scope =>
  (current || previous) && isNorvanta(current) ? Scope.PreviousApp : Scope.CurrentApp

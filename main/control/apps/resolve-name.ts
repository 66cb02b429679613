import {
  closestAppName,
  findAppName,
  looseMatchAppName,
  matchAppName,
  stripAppExtension,
} from '#shared/app-names'
import { fuzzyFind } from './fuzzy-find.ts'
import type { OpenApp } from './system.ts'

/** The installed program that is meant; a name that fits none stays as it is. */
export const resolveAppName = (name: string, installed: readonly string[]): string =>
  findAppName(name, installed) ??
  closestAppName(name, installed) ??
  fuzzyFind(name, installed, (text) => text) ??
  name

const normalised = (name: string): string => stripAppExtension(name).replace(/\s+/g, '').toLowerCase()

/** Whether a program of this name is there, without guessing. */
export const isInstalledName = (name: string, installed: readonly string[]): boolean => {
  const found = findAppName(name, installed)
  return found !== null && normalised(found).includes(normalised(name))
}

/** The process of the open program that is meant, by its description or its own name. */
export const resolveOpenAppProcessName = (name: string, openApps: readonly OpenApp[]): string | null => {
  const ids = openApps.map(({ id }) => id)
  const processes = openApps.map(({ processName }) => processName)
  const processOf = (id: string | null) => openApps.find((app) => app.id === id)?.processName
  return (
    processOf(matchAppName(name, ids)) ??
    matchAppName(name, processes) ??
    processOf(looseMatchAppName(name, ids)) ??
    looseMatchAppName(name, processes) ??
    fuzzyFind(name, openApps, ({ id }) => id)?.processName ??
    fuzzyFind(name, openApps, ({ processName }) => processName)?.processName ??
    null
  )
}

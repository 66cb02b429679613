import { isNorvanta } from '#shared/accessibility'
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

/** Shorter ones are rather words that follow "close", as in "close it". */
const SHORTEST_ABBREVIATION = 3

/** Whether it may be short for the name: "ppt" begins as "PowerPoint" does. */
const mayAbbreviate = (query: string, name: string): boolean => {
  const wanted = normalised(query)
  const words = name.toLowerCase().split(/[^\p{L}\p{M}\p{N}]+/u)
  return wanted.length >= SHORTEST_ABBREVIATION && words.some((word) => word[0] === wanted[0])
}

/**
 * The program that a name may be short for. Whoever closes a wrong one loses work, and with Norvanta itself
 * the way to open anything again, so there is less guessing than for one that is to open.
 */
const guessOpenApp = (name: string, openApps: readonly OpenApp[], textOf: (app: OpenApp) => string) =>
  fuzzyFind(
    name,
    openApps.filter((app) => !isNorvanta(app.processName) && mayAbbreviate(name, textOf(app))),
    textOf,
  )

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
    guessOpenApp(name, openApps, ({ id }) => id)?.processName ??
    guessOpenApp(name, openApps, ({ processName }) => processName)?.processName ??
    null
  )
}

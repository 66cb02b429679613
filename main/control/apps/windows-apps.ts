import { type NativeAccessibility, type NativeResult, ResultType } from '#shared/accessibility'
import { decodeHtmlEntities, sharedPromise } from '#shared/lib'
import type { AppSystem, OpenApp } from './system.ts'
import { cleanInstalledAppName, winAliasOf } from './windows-names.ts'

export interface InstalledWinApp {
  readonly Name: string
  /** The launched thing: a file, an address or the application's id. */
  readonly Path: string
}

interface WindowsParts {
  /** Null when the native module isn't installed. */
  readonly loadNative: () => Promise<NativeAccessibility | null>
  /** Brings a window of the program to the front, if there is one and Windows lets it come. */
  readonly focusAppWindow: (appName: string) => Promise<boolean>
  readonly hasAppWindow: (appName: string) => Promise<boolean>
  /** Starts a program that outlives this one; settles once it runs. */
  readonly launch: (program: string, argument: string) => Promise<void>
}

const dataOf = <Data>(answer: NativeResult<Data>, failure: string): Data => {
  const { resultType, data, errors = [] } = answer
  if (resultType === ResultType.Ok && data !== null && data !== undefined) return data
  throw new Error(errors.join('; ') || `${failure} (result ${resultType})`)
}

const getOpenWinApps = async (native: NativeAccessibility | null): Promise<readonly OpenApp[]> => {
  if (!native?.getOpenApps) return []
  return dataOf(await native.getOpenApps(), 'Listing open apps failed')
    .map(({ description, processName }) => ({ id: description.trim() || processName, processName }))
    .sort((one, other) => one.processName.localeCompare(other.processName))
}

/** Gives how many windows were asked to close. */
const closeWinApp = async (native: NativeAccessibility | null, processName: string): Promise<number> => {
  const answer = await native?.closeAppWindows?.(processName)
  return answer ? dataOf(answer, `Closing ${processName} failed`) : 0
}

export const toInstalledWinApps = (
  entries: readonly { readonly name: string; readonly path: string }[],
): InstalledWinApp[] =>
  entries
    .filter(({ name }) => !name.toLowerCase().includes('uninstall'))
    .map(({ name, path }) => ({ Name: cleanInstalledAppName(name), Path: decodeHtmlEntities(path) }))

/** The entry of just this name, or else the longest name that occurs in what was asked for. */
const entryFor = (
  name: string,
  requested: string,
  apps: readonly InstalledWinApp[],
): InstalledWinApp | undefined => {
  const asked = requested.toLowerCase()
  const named = apps.filter(({ Name }) => Name !== '')
  return (
    named.find(({ Name }) => Name === name) ??
    named
      .filter(({ Name }) => asked.includes(Name.toLowerCase()))
      .sort((one, other) => other.Name.length - one.Name.length)[0]
  )
}

const isFileOrAddress = (path: string): boolean => /^(?:[a-z]:[\\/]|\\\\|[a-z][a-z\d+.-]+:)/i.test(path)

/** Programs of Windows: the native module knows them, and the shell starts them. */
export class WindowsApps implements AppSystem {
  readonly #parts: WindowsParts
  #installedAppList: readonly InstalledWinApp[] = []

  readonly getInstalledWinApps = sharedPromise(async (): Promise<InstalledWinApp[]> => {
    const native = await this.#parts.loadNative()
    if (!native?.getInstalledApps) return []
    return toInstalledWinApps(dataOf(await native.getInstalledApps(), 'Listing installed apps failed'))
  })

  constructor(parts: WindowsParts) {
    this.#parts = parts
  }

  applyAlias(name: string): string {
    return winAliasOf(name)
  }

  async listInstalledNames(): Promise<readonly string[]> {
    this.#installedAppList = await this.getInstalledWinApps()
    return this.#installedAppList.map(({ Name }) => Name)
  }

  async open(name: string, requested: string): Promise<string> {
    const { focusAppWindow, hasAppWindow, launch } = this.#parts
    // A window may be called just as somebody says, and the installed program that comes nearest be another one.
    const isSame = requested.toLowerCase() === name.toLowerCase()
    for (const called of isSame ? [name] : [requested, name]) {
      if (await focusAppWindow(called)) return called
      // Nobody wants the program twice.
      if (await hasAppWindow(called)) throw new Error(`Open App: "${called}" stays behind other windows`)
    }
    const { Path: path } = entryFor(name, requested, this.#installedAppList) ?? {}
    if (!path) throw new Error(`Open App: no launch target for "${name}"`)
    await launch('explorer.exe', isFileOrAddress(path) ? path : `shell:AppsFolder\\${path}`)
    return name
  }

  async listOpenApps(): Promise<readonly OpenApp[]> {
    return getOpenWinApps(await this.#parts.loadNative())
  }

  async close(processName: string): Promise<void> {
    const count = await closeWinApp(await this.#parts.loadNative(), processName)
    if (count === 0) throw new Error(`Close App: no window of "${processName}" could be asked to close`)
  }
}

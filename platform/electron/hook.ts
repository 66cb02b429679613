/**
 * Module hooks of an application's processes: `electron` is this layer, and `process` in the application's
 * own code is that of the system for which it is made. Runs in a thread of its own.
 */
import type { LoadHook, ResolveHook } from 'node:module'

export interface HookData {
  /** The folder of the application, as an address. */
  readonly application: string
  /** Workers have less of the framework than the main process. */
  readonly isWorker?: true
}

let layer = new URL('./index.js', import.meta.url).href
const layerFolder = new URL('.', import.meta.url).href
const accessibility = new URL('../accessibility/index.js', import.meta.url).href
/** What only Windows has. */
const windowsPackages: Readonly<Record<string, string>> = {
  '@nut-tree-fork/libnut-win32': new URL('../automation/index.js', import.meta.url).href,
  koffi: new URL('../automation/user32.js', import.meta.url).href,
}
/** A thread has no view of its own, and only its own kind of `process`. */
const processView = "(globalThis[Symbol.for('norvanta.process')] ?? globalThis.process)"
const processModule = `data:text/javascript,${encodeURIComponent(
  `export default ${processView};export const {argv, env, platform, versions} = ${processView}`,
)}`

let application = ''

export const initialize = (data: HookData): void => {
  application = data.application
  if (data.isWorker) layer = new URL('./worker-index.js', import.meta.url).href
}

const isApplication = (url: string): boolean =>
  url.startsWith(application) && !url.startsWith(layerFolder) && !url.includes('/node_modules/')

export const resolve: ResolveHook = (specifier, context, next) => {
  if (specifier === 'electron' || specifier === 'electron/main')
    return { url: layer, format: 'module', shortCircuit: true }
  // Left out on demand, so that the application can be seen on a computer that lacks the module.
  if (specifier === 'norvanta_accessibility' && !process.env.NORVANTA_WITHOUT_ACCESSIBILITY)
    return { url: accessibility, format: 'module', shortCircuit: true }
  const standIn = windowsPackages[specifier]
  if (standIn && isApplication(context.parentURL ?? ''))
    return { url: standIn, format: 'module', shortCircuit: true }
  if ((specifier === 'node:process' || specifier === 'process') && isApplication(context.parentURL ?? ''))
    return { url: processModule, format: 'module', shortCircuit: true }
  return next(specifier, context)
}

/**
 * A module that has a `process` of its own took it from an import, which `resolve` has led here already. What
 * is indented belongs to a function inside.
 */
const declaresProcess = /^(?:import\s+process\b|(?:const|let|var|function|class)\s+process\b)/m

export const load: LoadHook = async (url, context, next) => {
  const loaded = await next(url, context)
  if (loaded.format !== 'module' || !loaded.source || !isApplication(url)) return loaded
  const source =
    typeof loaded.source === 'string' ? loaded.source : Buffer.from(loaded.source as Uint8Array).toString()
  // On the first line, so that line numbers stay what they are.
  return declaresProcess.test(source)
    ? loaded
    : { ...loaded, source: `const process = ${processView};${source}` }
}

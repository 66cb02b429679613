/** Runs a module of the application in a process of its own, as `utilityProcess.fork` asks for. */
import { register } from 'node:module'
import { pathToFileURL } from 'node:url'
import type { HookData } from './hook.ts'
import { installProcessView } from './start/process-view.ts'
import { ParentPort } from './utility/parent-port.ts'

const [executable = '', , values = '{}', file = '', ...args] = process.argv
const { platform, versions, application } = JSON.parse(values) as {
  platform: string
  versions: Record<string, string>
  application: string
}
process.argv = [executable, file, ...args]
// Nobody is left to work for.
process.on('disconnect', () => process.exit())
installProcessView({ platform, versions, type: 'utility', parentPort: new ParentPort() })
register<HookData>('./hook.js', import.meta.url, { data: { application, isWorker: true } })
await import(pathToFileURL(file).href)

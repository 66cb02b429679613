import { withTimeout } from '#shared/lib'
import type { PathScope } from '#shared/path-scope'
import type { ToolContext } from '../../tools/index.ts'

/** The person answers the system's question, and may read an explanation after that. */
const FS_PERMISSION_TIMEOUT_MS = 5 * 60_000

/** What a run knows of the folders that macOS guards. */
interface Permissions {
  readonly granted: Set<string>
  fullDiskAccess: boolean
  /** Once the person has refused, no file is touched any more until the run ends. */
  denial: string | null
}

const newPermissions = (): Permissions => ({ granted: new Set(), fullDiskAccess: false, denial: null })

/** Files can't be reached since the person, or their system, doesn't allow it. */
export class FilesystemDenied extends Error {
  /** "Desktop", or undefined for files in general. */
  readonly scope: string | undefined

  constructor(message: string, scope?: string) {
    super(message)
    this.scope = scope
  }
}

const isPermissionError = (error: unknown): boolean =>
  error instanceof Error && ['EPERM', 'EACCES'].includes((error as NodeJS.ErrnoException).code ?? '')

/** Asks for the folders that macOS guards before a tool touches them. Elsewhere everything passes. */
export class FilePermission {
  readonly #paths: PathScope
  readonly #context: Pick<ToolContext, 'callHost' | 'forRun'>
  readonly #platform: string
  readonly #run: Permissions

  constructor(paths: PathScope, context: Pick<ToolContext, 'callHost' | 'forRun'>, platform: string) {
    this.#paths = paths
    this.#context = context
    this.#platform = platform
    this.#run = context.forRun(newPermissions)
  }

  /** Throws `FilesystemDenied` for a path that may not be read. */
  async ensure(path: string): Promise<void> {
    if (this.#platform !== 'darwin') return
    if (this.#run.denial !== null) throw new FilesystemDenied(this.#run.denial)
    const place = this.#paths.getMacProtectedScope(path)
    if (!place || this.#run.fullDiskAccess || this.#run.granted.has(place.label)) return
    const question = this.#context.callHost('ask-file-access', place.root, place.label)
    // Nobody who answers, or only after hours: that is a refusal too.
    const access = await withTimeout(question, FS_PERMISSION_TIMEOUT_MS).catch(() => null)
    if (access?.fullDiskAccess) this.#run.fullDiskAccess = true
    if (!access?.granted && !access?.fullDiskAccess) throw this.#denial(place.label)
    this.#run.granted.add(place.label)
  }

  /** Turns a refusal of the system that came without a question into the same. */
  explain(error: unknown): unknown {
    if (this.#platform !== 'darwin' || this.#run.fullDiskAccess || !isPermissionError(error)) return error
    const { path } = error as NodeJS.ErrnoException
    return this.#denial(path && this.#paths.getMacProtectedScope(path)?.label)
  }

  #denial(label: string | undefined): FilesystemDenied {
    const files = label ? `${label} folder` : 'files'
    this.#run.denial = `I can't continue because Norvanta was not granted access to your ${files}. To use file actions, either allow Norvanta under System Settings → Privacy & Security → Files & Folders, or turn on Full Disk Access for Norvanta, then start the workflow again.`
    return new FilesystemDenied(`${this.#run.denial} Do not retry file tools.`, label)
  }
}

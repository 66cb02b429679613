import { stat } from 'node:fs/promises'
import { dirname, resolve } from 'node:path'
import { localComputer } from '#main/node'
import { PathScope, type ScopeContext, scopeOfSettings } from '#shared/path-scope'
import type { ToolContext } from '../../tools/index.ts'
import { FilePermission } from './file-permission.ts'
import { PrivatePlaces } from './private-places.ts'
import { realEntryOf, realPathOf } from './real-path.ts'

type AccessMode = 'read' | 'write'

/** The file's status, or null for one that isn't there or can't be read. */
export const statSafe = (path: string) => stat(path).catch(() => null)

/** The person's files, as far as one call of a tool may reach them. */
export class UserFiles {
  readonly paths: PathScope
  readonly scope: ScopeContext
  readonly permission: FilePermission
  /** The same scope once all links are followed. */
  readonly #realScope: ScopeContext
  readonly #privatePlaces: readonly PrivatePlaces[]

  private constructor(parts: {
    readonly paths: PathScope
    readonly scope: ScopeContext
    readonly permission: FilePermission
    readonly realScope: ScopeContext
    readonly privatePlaces: readonly PrivatePlaces[]
  }) {
    this.paths = parts.paths
    this.scope = parts.scope
    this.permission = parts.permission
    this.#realScope = parts.realScope
    this.#privatePlaces = parts.privatePlaces
  }

  static async open(context: Pick<ToolContext, 'settings' | 'callHost' | 'forRun'>): Promise<UserFiles> {
    const computer = localComputer()
    const { folders, dataFolder } = context.settings
    const paths = new PathScope(computer)
    const scope = scopeOfSettings(folders)
    const { workspaceFolderPath: folder } = scope
    const [home, realData, workspaceFolderPath] = await Promise.all([
      realPathOf(computer.home),
      realPathOf(dataFolder),
      folder && realPathOf(resolve(folder)),
    ])
    return new UserFiles({
      paths,
      scope,
      permission: new FilePermission(paths, context, computer.platform),
      realScope: { ...scope, workspaceFolderPath },
      privatePlaces: [
        new PrivatePlaces(computer, dataFolder),
        new PrivatePlaces({ ...computer, home }, realData),
      ],
    })
  }

  /** The path itself, wherever it leads. */
  isPrivate(path: string): boolean {
    return this.#privatePlaces.some((places) => places.has(path))
  }

  /** Throws a text for the model when its tools must not touch the path, nor what a link there leads to. */
  async assertAllowed(path: string, mode: AccessMode): Promise<void> {
    this.#assertPlace(path, this.#scopeAsWritten, mode)
    await this.permission.ensure(path)
    this.#assertPlace(await realPathOf(path), this.#realScope, mode)
  }

  /** The same for an entry that is moved or deleted: a link goes, and what it leads to stays. */
  async assertEntryAllowed(path: string): Promise<void> {
    this.#assertPlace(path, this.#scopeAsWritten, 'write')
    await this.permission.ensure(path)
    const real = await realEntryOf(path)
    this.#assertPlace(real, this.#realScope, 'write')
    // The workspace folder itself belongs to the one around it.
    this.paths.assertPathAllowed(dirname(real), this.#realScope, 'read')
    if (this.#privatePlaces.some((places) => places.areIn(real)))
      throw new Error(`Access denied: "${path}" holds private settings and programs, and has to stay.`)
  }

  /**
   * Whether a path lies in the workspace folder is told by where it really leads: the folder may be known by two
   * names, and a link in it may lead out.
   */
  get #scopeAsWritten(): ScopeContext {
    return { ...this.scope, restrictToFolder: false }
  }

  #assertPlace(path: string, scope: ScopeContext, mode: AccessMode): void {
    this.paths.assertPathAllowed(path, scope, mode)
    if (this.isPrivate(path))
      throw new Error(
        `Access denied: "${path}" can hold keys or start programs, so file tools never touch it. Tell the user.`,
      )
  }
}

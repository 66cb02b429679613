import { orderBy } from 'es-toolkit'
import type { UserId } from '#main/node'
import { EncryptedUserList, type KeyParts } from '#main/shell/encrypted-file'
import { createUUID } from '#shared/lib'
import {
  emptyProject,
  normalizeProjectFields,
  type Project,
  type ProjectCreateInput,
  type ProjectUpdate,
} from '#shared/projects'

const checkName = (name: string | undefined): void => {
  if (!name) throw new Error('A project needs a name.')
}

const withBoundary = (project: Project): Project => ({
  ...project,
  // Without a folder there is nothing to stay in.
  restrictToWorkingDirectory: project.restrictToWorkingDirectory && project.workingDirectory !== null,
})

/** The projects of the person who is signed in. */
export class ProjectsService {
  readonly #projects: EncryptedUserList<Project>

  constructor(parts: Omit<KeyParts, 'namespace'>) {
    this.#projects = new EncryptedUserList({ ...parts, namespace: 'projects' })
  }

  get userId(): UserId {
    return this.#projects.userId
  }

  /** Answers whether it is another user than before. */
  setUser(userId: UserId): boolean {
    return this.#projects.setUser(userId)
  }

  /** Those that were used last come first. */
  async list(): Promise<readonly Project[]> {
    return orderBy(
      await this.#projects.read(),
      [({ lastUsedAt, updatedAt }) => lastUsedAt ?? updatedAt],
      ['desc'],
    )
  }

  async get(id: string): Promise<Project | null> {
    return (await this.#projects.read()).find((project) => project.id === id) ?? null
  }

  async create(input: ProjectCreateInput & Pick<Project, 'isImported'>, now = Date.now()): Promise<Project> {
    const fields = normalizeProjectFields(input)
    checkName(fields.name)
    const id = createUUID()
    const create = (userId: UserId): Project =>
      withBoundary({
        ...emptyProject,
        ...fields,
        id,
        ...(userId !== null && { userId }),
        createdAt: now,
        updatedAt: now,
      })
    return this.#projects.change(id, (_none, userId) => create(userId))
  }

  /** Null when there is no such project. */
  async update(update: ProjectUpdate, now = Date.now()): Promise<Project | null> {
    const fields = normalizeProjectFields(update)
    if (fields.name !== undefined) checkName(fields.name)
    return this.#projects.change(
      update.id,
      (project) => project && withBoundary({ ...project, ...fields, updatedAt: now }),
    )
  }

  async remove(id: string): Promise<void> {
    await this.#projects.change(id, () => null)
  }

  /** A run starts in it. */
  async markUsed(id: string, now = Date.now()): Promise<void> {
    await this.#projects.note((project) => (project.id === id ? { ...project, lastUsedAt: now } : project))
  }
}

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
    return this.#change((projects, userId) => {
      const project = withBoundary({
        ...emptyProject,
        ...fields,
        id: createUUID(),
        ...(userId !== null && { userId }),
        createdAt: now,
        updatedAt: now,
      })
      return [[project, ...projects], project]
    })
  }

  /** Null when there is no such project. */
  async update(update: ProjectUpdate, now = Date.now()): Promise<Project | null> {
    const fields = normalizeProjectFields(update)
    if (fields.name !== undefined) checkName(fields.name)
    return this.#replace(update.id, (project) => withBoundary({ ...project, ...fields, updatedAt: now }))
  }

  remove(id: string): Promise<void> {
    return this.#change((projects) => [projects.filter((project) => project.id !== id), undefined])
  }

  /** A run starts in it. */
  async markUsed(id: string, now = Date.now()): Promise<void> {
    await this.#replace(id, (project) => ({ ...project, lastUsedAt: now }))
  }

  /** Whoever is told that something could not be stored must not find it there. */
  async #change<Result>(
    change: (projects: readonly Project[], userId: UserId) => readonly [readonly Project[], Result],
  ): Promise<Result> {
    try {
      return await this.#projects.change(change)
    } catch (error) {
      this.#projects.reload()
      throw error
    }
  }

  #replace(id: string, change: (project: Project) => Project): Promise<Project | null> {
    return this.#change((projects) => {
      const project = projects.find((one) => one.id === id)
      if (!project) return [projects, null]
      const changed = change(project)
      return [projects.map((one) => (one === project ? changed : one)), changed]
    })
  }
}

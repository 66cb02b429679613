import { createLogger, type UserId } from '#main/node'
import type { EncryptedUserRecords } from '#main/shell/encrypted-file'
import {
  type AiHistoryPage,
  type AiHistoryQuery,
  type AiHistorySession,
  isAiHistorySessionUnread,
  type ProjectChatStats,
} from '#shared/ai-history'
import { type Clock, initializeQueue, isRecord, systemClock } from '#shared/lib'
import { DEFAULT_HISTORY_RETENTION_LIMIT } from '#shared/settings'
import { compareTimes, findPage, projectStatsOf } from './listing.ts'

const logger = createLogger('[AiHistoryService]:')

type Sessions = readonly AiHistorySession[]

/** The tasks that one user gave the assistant, newest first. Each task keeps to its own, whoever signs in meanwhile. */
interface UserHistory {
  readonly userId: UserId
  /** Never changed in place: a list is written while the next one is made. */
  sessions: Sessions
  storedSessions: Sessions
  /** The last change could not be stored. */
  hasFailed: boolean
  isLoaded: boolean
  loading: Promise<void> | null
  /** Tasks that still need it. */
  tasks: number
}

interface AiHistoryParts {
  readonly records: Pick<EncryptedUserRecords, 'read' | 'write' | 'remove' | 'clear' | 'forgetKey'>
  readonly retentionLimit: number
  /** Called whenever the history of the current user is another one than before. */
  readonly onChange: () => void
  readonly clock?: Clock
}

/** After a change could not be stored, as on a full disk. */
const NEXT_TRY_MS = 60_000

/** Something else among the sessions would fail everybody who reads them. */
const isSession = (record: object): record is AiHistorySession => {
  const { title, messages, metadata } = record as Partial<AiHistorySession>
  return typeof title === 'string' && Array.isArray(messages) && isRecord(metadata)
}

const isUnsaved = ({ sessions, storedSessions }: UserHistory): boolean => sessions !== storedSessions

const now = () => new Date().toISOString()
const newestFirst = (one: AiHistorySession, other: AiHistorySession) =>
  compareTimes(other.createdAt, one.createdAt)

function* jsonLinesOf(sessions: Sessions): Generator<string> {
  for (const [index, session] of sessions.entries())
    yield (index > 0 ? '\n' : '') + AiHistoryService.sessionToJsonlLine(session)
}

/** Keeps what the assistant did, for each user apart and encrypted. */
export class AiHistoryService {
  readonly #parts: AiHistoryParts
  readonly #writes = initializeQueue()
  /** The current user's, and those of others with a task that hasn't ended. */
  readonly #histories = new Map<UserId, UserHistory>()
  #currentUserId: UserId = null
  #retentionLimit = DEFAULT_HISTORY_RETENTION_LIMIT
  #pendingWrites = 0
  #cancelNextTry = () => {}
  /** Ids of sessions that a full history has let go of. Nobody wanted them deleted. */
  readonly #dropped = new Set<string>()

  constructor(parts: AiHistoryParts) {
    this.#parts = parts
    this.#retentionLimit = this.#usableLimit(parts.retentionLimit)
  }

  /** A change is on its way to the disk, or could not get there yet. */
  get isSaving(): boolean {
    return this.#pendingWrites > 0 || this.#unsaved.length > 0
  }

  /** Sessions of the current user that could not get to the disk. They would be lost if the application ended now. */
  get unstoredSessionIds(): readonly string[] {
    const history = this.#histories.get(this.#currentUserId)
    if (!history?.hasFailed) return []
    const stored = new Set(history.storedSessions)
    return history.sessions.filter((session) => !stored.has(session)).map(({ id }) => id)
  }

  /** Resolves when everything so far is on disk, or has failed to get there once more. */
  async saved(): Promise<void> {
    await Promise.all(this.#unsaved.map((history) => this.#save(history)))
    await this.#writes.run(async () => {})
  }

  getCurrentUserId(): string | undefined {
    return this.#currentUserId ?? undefined
  }

  /** Loads nothing yet: whoever asks first does. */
  setUser(userId: UserId): void {
    const previous = this.#currentUserId
    if (userId === previous) return
    this.#currentUserId = userId
    this.#letGo(previous)
    void this.#parts.records.forgetKey()
    this.#parts.onChange()
  }

  async setRetentionLimit(limit: number): Promise<Sessions> {
    const usable = this.#usableLimit(limit)
    const history = this.#historyOf(this.#currentUserId)
    const isOther = usable !== this.#retentionLimit
    this.#retentionLimit = usable
    if (!isOther || !history.isLoaded) return history.sessions
    return this.#change(history.userId, (sessions) => this.#retain(sessions))
  }

  ensureLoaded(): Promise<Sessions> {
    return this.#change(this.#currentUserId, (sessions) => sessions)
  }

  addSession(session: AiHistorySession): Promise<Sessions> {
    return this.#change(this.#ownerOf(session), (sessions) => this.#add(sessions, session))
  }

  /** A session that the person has deleted stays away. One that was only dropped comes back when it goes on. */
  updateSession(session: AiHistorySession): Promise<Sessions> {
    const updated = { ...session, updatedAt: now() }
    return this.#change(this.#ownerOf(session), (sessions) =>
      this.#dropped.has(session.id)
        ? this.#add(sessions, updated)
        : this.#replace(sessions, session.id, () => updated),
    )
  }

  /** Puts a session in the place of its former state, or first when it is new. */
  upsertSession(session: AiHistorySession): Promise<Sessions> {
    return this.#change(this.#ownerOf(session), (sessions) => {
      if (!sessions.some(({ id }) => id === session.id)) return this.#add(sessions, session)
      return this.#replace(sessions, session.id, ({ favorite, lastViewedAt = '' }) => {
        const viewed = [lastViewedAt, session.lastViewedAt ?? ''].sort().at(-1)
        return {
          ...session,
          favorite: session.favorite ?? favorite,
          lastViewedAt: viewed || undefined,
          updatedAt: now(),
        }
      })
    })
  }

  /** Whether there was something new to see. */
  markViewed(id: string, time = now()): Promise<boolean> {
    return this.#markViewed((session) => session.id === id, time)
  }

  markProjectViewed(projectId: string, time = now()): Promise<boolean> {
    return this.#markViewed((session) => session.metadata.projectId === projectId, time)
  }

  deleteSession(id: string): Promise<Sessions> {
    return this.deleteSessions([id])
  }

  /** Fails when something of them is left on the disk; then they also stay in the list. */
  deleteSessions(ids: readonly string[]): Promise<Sessions> {
    const { records } = this.#parts
    return this.#erase(
      (userId) => records.remove(userId, ids),
      ({ id }) => !ids.includes(id),
    )
  }

  async renameSession(id: string, newTitle: string): Promise<Sessions> {
    const title = newTitle.trim()
    return this.#change(this.#currentUserId, (sessions) =>
      title ? this.#replace(sessions, id, (session) => ({ ...session, title, updatedAt: now() })) : sessions,
    )
  }

  setFavorite(id: string, favorite: boolean): Promise<Sessions> {
    return this.#change(this.#currentUserId, (sessions) =>
      this.#replace(sessions, id, (session) => ({ ...session, favorite })),
    )
  }

  /** Fails as `deleteSessions` does. */
  async clearAll(): Promise<void> {
    await this.#erase(
      (userId) => this.#parts.records.clear(userId),
      () => false,
    )
    this.#dropped.clear()
  }

  // What follows reads the list as it is loaded.

  getSession(id: string): AiHistorySession | undefined {
    return this.#loaded.find((session) => session.id === id)
  }

  /** Picks from these ids those whose sessions are still there. */
  existingSessionIds(ids: readonly string[]): readonly string[] {
    return ids.filter((id) => this.getSession(id))
  }

  getPage(query: AiHistoryQuery): AiHistoryPage {
    return findPage(this.#loaded, query)
  }

  getProjectStats(): Readonly<Record<string, ProjectChatStats>> {
    return projectStatsOf(this.#loaded)
  }

  /** The whole list as it is now in lines of JSON, piece by piece: the text may be long. */
  toJsonl(): Iterable<string> {
    return jsonLinesOf(this.#loaded)
  }

  static sessionToJsonlLine(session: AiHistorySession): string {
    return JSON.stringify(session)
  }

  get #loaded(): Sessions {
    return this.#histories.get(this.#currentUserId)?.sessions ?? []
  }

  /** A text may be finished only after its user has left. */
  #ownerOf({ metadata }: AiHistorySession): UserId {
    return metadata.userId ?? this.#currentUserId
  }

  #historyOf(userId: UserId): UserHistory {
    const known = this.#histories.get(userId)
    if (known) return known
    const none: Sessions = []
    const history = {
      userId,
      sessions: none,
      storedSessions: none,
      hasFailed: false,
      isLoaded: false,
      loading: null,
      tasks: 0,
    }
    this.#histories.set(userId, history)
    return history
  }

  get #unsaved(): readonly UserHistory[] {
    return [...this.#histories.values()].filter(isUnsaved)
  }

  #letGo(userId: UserId): void {
    const history = this.#histories.get(userId)
    const isNeeded = history && (history.tasks > 0 || isUnsaved(history))
    if (userId !== this.#currentUserId && !isNeeded) this.#histories.delete(userId)
  }

  #change(userId: UserId, change: (sessions: Sessions) => Sessions): Promise<Sessions> {
    return this.#use(userId, async (history) => {
      const sessions = change(history.sessions)
      if (sessions === history.sessions) return
      history.sessions = sessions
      if (userId === this.#currentUserId) this.#parts.onChange()
      await this.#save(history)
    })
  }

  /** Takes sessions from the disk, and only then from the list: the person has to see what is still there. */
  #erase(
    erase: (userId: UserId) => Promise<void>,
    isLeft: (session: AiHistorySession) => boolean,
  ): Promise<Sessions> {
    return this.#use(this.#currentUserId, async (history) => {
      await this.#queueWrite(async () => {
        await erase(history.userId)
        const stored = history.storedSessions.filter(isLeft)
        history.sessions = isUnsaved(history) ? history.sessions.filter(isLeft) : stored
        history.storedSessions = stored
      })
      if (history.userId === this.#currentUserId) this.#parts.onChange()
    })
  }

  /** Does something with a user's history, which stays in memory until then. */
  async #use(userId: UserId, work: (history: UserHistory) => Promise<void>): Promise<Sessions> {
    const history = this.#historyOf(userId)
    history.tasks++
    try {
      await this.#load(history)
      await work(history)
      return history.sessions
    } finally {
      history.tasks--
      this.#letGo(userId)
    }
  }

  async #markViewed(isMeant: (session: AiHistorySession) => boolean, time: string): Promise<boolean> {
    let isNews = false
    await this.#change(this.#currentUserId, (sessions) => {
      const isNew = (session: AiHistorySession) => isMeant(session) && isAiHistorySessionUnread(session)
      isNews = sessions.some(isNew)
      if (!isNews) return sessions
      return sessions.map((session) => (isNew(session) ? { ...session, lastViewedAt: time } : session))
    })
    return isNews
  }

  #replace(
    sessions: Sessions,
    id: string,
    change: (session: AiHistorySession) => AiHistorySession,
  ): Sessions {
    if (!sessions.some((session) => session.id === id)) return sessions
    return sessions.map((session) => (session.id === id ? change(session) : session))
  }

  #usableLimit(limit: number): number {
    return Number.isFinite(limit) && limit >= 1 ? Math.floor(limit) : DEFAULT_HISTORY_RETENTION_LIMIT
  }

  #add(sessions: Sessions, session: AiHistorySession): Sessions {
    this.#dropped.delete(session.id)
    return this.#retain([session, ...sessions], session)
  }

  /** Drops what was used longest ago when there are too many; favourites and what has just come are no part of that. */
  #retain(sessions: Sessions, added?: AiHistorySession): Sessions {
    const limit = this.#retentionLimit - (added && !added.favorite ? 1 : 0)
    const dropped = sessions
      .filter((session) => !session.favorite && session !== added)
      .sort((one, other) => compareTimes(other.updatedAt, one.updatedAt))
      .slice(limit)
    if (dropped.length === 0) return sessions
    for (const { id } of dropped) this.#dropped.add(id)
    return sessions.filter((session) => !dropped.includes(session))
  }

  async #load(history: UserHistory): Promise<void> {
    if (history.isLoaded) return
    history.loading ??= this.#read(history).finally(() => {
      history.loading = null
    })
    await history.loading
  }

  async #read(history: UserHistory): Promise<void> {
    const { userId } = history
    const stored = await this.#readSessions(userId)
    history.sessions = stored
    history.storedSessions = stored
    history.isLoaded = true
    if (userId !== null) await this.#adoptAnonymousSessions(history)
  }

  async #readSessions(userId: UserId): Promise<Sessions> {
    try {
      return (await this.#parts.records.read(userId)).filter(isSession).sort(newestFirst)
    } catch (error) {
      logger.error('The sessions can’t be read now:', error)
      return []
    }
  }

  /** Gives a user what was made here before anybody signed in. */
  async #adoptAnonymousSessions(history: UserHistory): Promise<void> {
    const userId = history.userId ?? undefined
    const anonymous = this.#historyOf(null)
    anonymous.tasks++
    try {
      if (!anonymous.isLoaded) {
        const stored = await this.#readSessions(null)
        if (!anonymous.isLoaded)
          Object.assign(anonymous, { sessions: stored, storedSessions: stored, isLoaded: true })
      }
      const before = anonymous.sessions
      const known = new Set(history.sessions.map(({ id }) => id))
      const ownerless = before.filter(({ metadata }) => metadata.userId === undefined)
      const adopted = ownerless
        .filter(({ id }) => !known.has(id))
        .map((session) => ({ ...session, metadata: { ...session.metadata, userId } }))
      if (ownerless.length === 0) return

      // Nobody else may ever get them, so they leave both memory and disk.
      anonymous.sessions = before.filter((session) => !ownerless.includes(session))
      if (adopted.length > 0) {
        history.sessions = this.#retain([...history.sessions, ...adopted].sort(newestFirst))
        try {
          await this.#write(history)
        } catch (error) {
          anonymous.sessions = [...anonymous.sessions, ...ownerless]
          throw error
        }
        logger.info(`Adopted ${adopted.length} anonymous session(s) into the signed-in user`)
      }
      await this.#write(anonymous)
    } catch (error) {
      logger.warn('Could not adopt the anonymous history bucket:', error)
    } finally {
      anonymous.tasks--
      this.#letGo(null)
    }
  }

  async #save(history: UserHistory): Promise<void> {
    try {
      await this.#write(history)
      this.#noteFailure(history, false)
      this.#letGo(history.userId)
    } catch (error) {
      logger.error('Failed to save AI history:', error)
      this.#noteFailure(history, true)
      this.#cancelNextTry()
      this.#cancelNextTry = (this.#parts.clock ?? systemClock).after(NEXT_TRY_MS, () => void this.saved())
    }
  }

  /** People are told below their chat as long as it isn't stored. */
  #noteFailure(history: UserHistory, hasFailed: boolean): void {
    const isNews = hasFailed || history.hasFailed
    history.hasFailed = hasFailed
    if (isNews && history.userId === this.#currentUserId) this.#parts.onChange()
  }

  /** Writes what has changed when its turn has come, so that one write does for several changes. */
  #write(history: UserHistory): Promise<void> {
    return this.#queueWrite(async () => {
      const { userId, sessions, storedSessions } = history
      if (sessions === storedSessions) return
      const { records } = this.#parts
      const stored = new Set(storedSessions)
      for (const session of sessions) if (!stored.has(session)) await records.write(userId, session)
      const ids = new Set(sessions.map(({ id }) => id))
      const dropped = storedSessions.filter(({ id }) => !ids.has(id))
      if (userId === null && sessions.length === 0) await records.clear(null)
      else if (dropped.length > 0)
        await records.remove(
          userId,
          dropped.map(({ id }) => id),
        )
      history.storedSessions = sessions
    })
  }

  async #queueWrite(write: () => Promise<void>): Promise<void> {
    this.#pendingWrites++
    try {
      await this.#writes.run(write)
    } finally {
      this.#pendingWrites--
    }
  }
}

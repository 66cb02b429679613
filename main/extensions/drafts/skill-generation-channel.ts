import type { AiHistoryService } from '#main/ai-history'
import { createLogger } from '#main/node'
import { handleIpcInvoke } from '#main/shell/ipc'
import type { SkillDraft } from '#shared/extensions'
import { createUUID } from '#shared/lib'
import type { SkillsService } from '../skills/index.ts'
import { askModel, type DraftModel } from './ask-model.ts'
import { SkillGenerationService } from './skill-generation-service.ts'

const logger = createLogger('[SkillGenerationChannel]')

const LONGEST_KEPT_MS = 3_600_000

interface ChannelParts {
  readonly skills: Pick<SkillsService, 'list'>
  readonly history: Pick<AiHistoryService, 'ensureLoaded' | 'getSession'>
  readonly model: DraftModel & {
    /** Somebody waits for the model until they call what this returns. */
    readonly holdInteractive: () => () => void
  }
}

/** Makes skills out of sessions of the AI history, and keeps them until the person has reviewed them. */
export class SkillGenerationChannel {
  readonly #parts: ChannelParts
  readonly #drafts = new Map<string, SkillDraft>()
  /** Changes when another person goes on: what was begun for the last one comes to nothing. */
  #person = {}

  constructor(parts: ChannelParts) {
    this.#parts = parts
  }

  initializeListeners(): void {
    handleIpcInvoke('skill-drafts-start', (_event, sessionId) => this.start(sessionId))
    handleIpcInvoke('skill-drafts-get', (_event, draftId) => this.get(draftId))
    handleIpcInvoke('skill-drafts-discard', (_event, draftId) => this.discard(draftId))
  }

  get(draftId: string): SkillDraft | null {
    return this.#drafts.get(draftId) ?? null
  }

  discard(draftId: string): void {
    this.#drafts.delete(draftId)
  }

  /** The next person finds no draft of this one. */
  forgetPerson(): void {
    this.#person = {}
    this.#drafts.clear()
  }

  /** Null when no skill came of it. */
  async start(sessionId: string): Promise<{ readonly draftId: string } | null> {
    const { skills, history, model } = this.#parts
    const person = this.#person
    await history.ensureLoaded()
    const session = history.getSession(sessionId)
    if (session?.source !== 'workflow') {
      logger.error(`session ${sessionId} ${session ? 'is not a workflow run' : 'not found'}`)
      return null
    }
    const draftId = createUUID()
    const release = model.holdInteractive()
    try {
      const service = new SkillGenerationService({
        askModel: (question) => askModel(model, question),
        existingSkillNames: (await skills.list()).map(({ name }) => name),
      })
      const draft = await service.generateFromSession(session, draftId)
      if (person !== this.#person) return null
      this.#pruneExpired()
      this.#drafts.set(draftId, draft)
      return { draftId }
    } catch (error) {
      logger.error('generation failed:', error)
      return null
    } finally {
      release()
    }
  }

  #pruneExpired(): void {
    for (const [id, { createdAt }] of this.#drafts)
      if (Date.now() - createdAt > LONGEST_KEPT_MS) this.#drafts.delete(id)
  }
}

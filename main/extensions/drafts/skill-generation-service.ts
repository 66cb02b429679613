import { createLogger } from '#main/node'
import type { AiHistorySession } from '#shared/ai-history'
import {
  DEFAULT_SKILL_ACTIVATION,
  findFreeName,
  type SkillDraft,
  type SkillDraftReference,
} from '#shared/extensions'
import { withoutControlMarks } from '#shared/text-tasks'
import type { ModelQuestion } from './ask-model.ts'
import { type CandidateReferenceFile, enumerateCandidateFiles } from './candidate-files.ts'
import { defaultReference, parseDraft, parseReferenceSelection } from './draft-answers.ts'
import { hideSecrets } from './hide-secrets.ts'
import {
  buildReferenceSelectionUserPrompt,
  buildSkillDraftUserPrompt,
  REFERENCE_SELECTION_SYSTEM_PROMPT,
  SKILL_DRAFT_SYSTEM_PROMPT,
} from './prompts.ts'
import { buildRunDigest } from './run-digest.ts'
import { buildStepsJson } from './steps-document.ts'
import { buildStepsMarkdown } from './steps-section.ts'

const logger = createLogger('[SkillGenerationService]')

const DRAFT_TOKENS = 1200
const SELECTION_TOKENS = 600

export interface SkillGenerationDeps {
  readonly askModel: (question: ModelQuestion) => Promise<string>
  readonly existingSkillNames: readonly string[]
}

/** Characters without a shape, some of which can spell a text. Joiners and such belong to emojis and some languages. */
const unseen = /(?!\u200c|\u200d|\ufe0e|\ufe0f)[\p{Cf}\p{Default_Ignorable_Code_Point}]/gu

/**
 * A skill is made of what stood on screens and in files of others. The person reviews it, so nothing in it may be
 * out of their sight, and nothing may pass for a message of its own when a model reads it.
 */
const inPlainSight = (text: string): string => withoutControlMarks(text.replace(unseen, ''))

/** Turns one session of the AI history into a skill that the person can review. */
export class SkillGenerationService {
  readonly #deps: SkillGenerationDeps

  constructor(deps: SkillGenerationDeps) {
    this.#deps = deps
  }

  async generateFromSession(recorded: AiHistorySession, draftId: string): Promise<SkillDraft> {
    const session = hideSecrets(recorded)
    const { askModel } = this.#deps
    const digest = inPlainSight(buildRunDigest(session))
    const candidates = await enumerateCandidateFiles(session)

    const answer = await askModel({
      system: SKILL_DRAFT_SYSTEM_PROMPT,
      record: digest,
      promptOf: buildSkillDraftUserPrompt,
      maxNewTokens: DRAFT_TOKENS,
    })
    const { name, description, keywords, body } = parseDraft(inPlainSight(answer), session.title)

    const references = await this.#selectReferences(description, candidates)

    const steps = buildStepsMarkdown(session)
    const stepsJson = buildStepsJson(session)
    return {
      draftId,
      sourceSessionId: recorded.id,
      sourceTitle: session.title,
      name: await this.#uniqueName(name),
      description,
      keywords,
      activation: DEFAULT_SKILL_ACTIVATION,
      body: steps === null ? body : `${body}\n\n${inPlainSight(steps)}`,
      references,
      ...(stepsJson !== null && { stepsJson: inPlainSight(stepsJson) }),
      ...(recorded.metadata.isCut && { isCut: true }),
      createdAt: Date.now(),
    }
  }

  /** Without an answer the person chooses by themselves. */
  async #selectReferences(
    description: string,
    candidates: readonly CandidateReferenceFile[],
  ): Promise<readonly SkillDraftReference[]> {
    if (candidates.length === 0) return []
    const items = candidates.map(({ id, name, origin, label: usage }) => ({ id, name, origin, usage }))
    try {
      const answer = await this.#deps.askModel({
        system: REFERENCE_SELECTION_SYSTEM_PROMPT,
        record: inPlainSight(buildReferenceSelectionUserPrompt(description, items)),
        promptOf: (record) => record,
        maxNewTokens: SELECTION_TOKENS,
      })
      return parseReferenceSelection(answer, candidates)
    } catch (error) {
      logger.warn('reference selection failed; defaulting all to excluded', error)
      return candidates.map(defaultReference)
    }
  }

  #uniqueName(name: string): Promise<string> {
    const taken = new Set(this.#deps.existingSkillNames.map((one) => one.toLowerCase()))
    return findFreeName(name, (candidate) => !taken.has(candidate.toLowerCase()))
  }
}

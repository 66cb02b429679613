import { basename } from 'node:path'
import { type BaseMessage, HumanMessage } from '@langchain/core/messages'
import type { Marks } from '#shared/consent'
import { isImageFilePath } from '#shared/files'
import { isRecord, messageOf } from '#shared/lib'
import { type ImageContentBlock, textBlock } from '#shared/text-tasks'
import type { WorkflowRunParams } from '../protocol.ts'
import type { ToldSkills } from './describe-skills.ts'

type Goal = Pick<WorkflowRunParams, 'goal' | 'attachments'>

interface KeptWithGoal {
  readonly marks: readonly Marks[]
  /** Skills that the model has read with this goal or before it. */
  readonly skills: ToldSkills
}
/** Null for a model that can't see. */
type ImageLoader = ((path: string) => Promise<{ readonly block: ImageContentBlock }>) | null

/** The day on which something was asked, as its message keeps it; null for messages that don't. */
export const dayOf = (message: BaseMessage | undefined): string | null => {
  const { day } = message?.additional_kwargs ?? {}
  return typeof day === 'string' ? day : null
}

/** The skills that the model has read by then, as the message of a goal keeps them. */
export const toldSkillsOf = ({ additional_kwargs: { skills } }: BaseMessage): ToldSkills =>
  isRecord(skills) ? (skills as ToldSkills) : {}

/**
 * What the person asks for, with the pictures that they attached. The instructions keep the day on which the
 * conversation began, as the model server would else have to read all of it again on the next one.
 */
export const buildGoalMessage = async (
  { goal, attachments }: Goal,
  loadImage: ImageLoader,
  before: readonly BaseMessage[],
  kept: KeptWithGoal,
): Promise<HumanMessage> => {
  const day = new Date().toDateString()
  const lastDay = dayOf(before.findLast((message) => dayOf(message) !== null))
  const text = lastDay === null || lastDay === day ? goal : `${goal}\n\n[Today is ${day}.]`
  const content = await contentOf({ goal: text, attachments }, loadImage)
  return new HumanMessage({ content, additional_kwargs: { day, ...kept } })
}

/** A model that can't see pictures is told so. */
const contentOf = async (
  { goal, attachments = [] }: Goal,
  loadImage: ImageLoader,
): Promise<HumanMessage['content']> => {
  const paths = attachments.flatMap(({ kind, path }) =>
    kind === 'file' && isImageFilePath(path) ? [path] : [],
  )
  if (paths.length === 0) return goal
  if (!loadImage) {
    const what = paths.length === 1 ? 'an image' : 'images'
    const names = paths.map((path) => basename(path)).join(', ')
    return `${goal}\n\nNote: the user attached ${what} (${names}), but the AI model currently selected cannot read images. Do not guess at their contents. Tell the user that reading images needs a model that supports image input, and carry on with any part of the request that does not depend on seeing them.`
  }
  const images: ImageContentBlock[] = []
  const problems: string[] = []
  for (const path of paths) {
    try {
      images.push((await loadImage(path)).block)
    } catch (error) {
      const problem = messageOf(error)
      problems.push(`Could not read the attached image: ${problem}`)
    }
  }
  const text = [goal, ...(problems.length > 0 ? [problems.join('\n')] : [])].join('\n\n')
  return images.length > 0 ? [{ ...textBlock(text) }, ...images.map((image) => ({ ...image }))] : text
}

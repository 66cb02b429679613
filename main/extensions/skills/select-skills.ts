import type { ChosenSkill, SkillSummary } from '#shared/extensions'
import { goalTerms, LEAST_RELEVANCE, relevanceTo } from '#shared/relevance'

/** More would take the room in which the assistant works. */
const MOST_SKILLS = 4

/** The wishes by which skills are chosen for a run. */
export interface SkillWish {
  /** The person's own words: what they selected or pasted calls for nothing. */
  readonly words: string
  readonly chosenIds: readonly string[]
  /** Skills that the conversation has taken up before. */
  readonly earlier: readonly ChosenSkill[]
}

type Candidate = Pick<SkillSummary, 'id' | 'name' | 'description' | 'keywords' | 'enabled' | 'activation'>

/**
 * The skills of a run. Whatever the person chose is always among them, and so is what the conversation goes on with;
 * others join by themselves when they fit, the best first.
 */
export const selectSkillsForGoal = (
  skills: readonly Candidate[],
  { words, chosenIds, earlier }: SkillWish,
): readonly ChosenSkill[] => {
  const enabled = skills.filter((skill) => skill.enabled)
  const taken = new Map([
    ...earlier.map(({ id, isChosen }) => [id, isChosen] as const),
    ...chosenIds.map((id) => [id, true] as const),
  ])
  const kept = [...taken]
    .map(([id, isChosen]) => ({ id, isChosen }))
    .filter(({ id }) => enabled.some((skill) => skill.id === id))
  const goal = goalTerms(words)
  const fitting = enabled
    .filter(({ id, activation }) => activation === 'auto' && !taken.has(id))
    .map((skill) => ({ ...skill, relevance: relevanceTo(goal, skill) }))
    .filter(({ relevance }) => relevance >= LEAST_RELEVANCE)
    .sort((one, other) => other.relevance - one.relevance || one.name.localeCompare(other.name))
    .slice(0, Math.max(0, MOST_SKILLS - kept.length))
  return [...kept, ...fitting.map(({ id }) => ({ id, isChosen: false }))]
}

import type { ChosenSkill, RunSkill, SkillSummary } from '#shared/extensions'
import { goalTerms, LEAST_RELEVANCE, relevanceTo } from '#shared/relevance'

/** More would take the room in which the assistant works. */
const MOST_SKILLS = 4

/** The wishes by which skills are chosen for a run. */
export interface SkillWish {
  /** The person's own words: what they selected or pasted calls for nothing. */
  readonly words: string
  readonly chosenIds: readonly string[]
  /** Skills that the conversation has taken up before, the last ones first. */
  readonly earlier: readonly ChosenSkill[]
}

type Candidate = Pick<SkillSummary, 'id' | 'name' | 'description' | 'keywords' | 'enabled' | 'activation'>

/**
 * Picks the skills of a run: those that the person chose, those that fit the goal by themselves, and those that the
 * conversation goes on with. The last ones take no place from a new goal, as the assistant has read them already.
 */
export const selectSkillsForGoal = (
  skills: readonly Candidate[],
  { words, chosenIds, earlier }: SkillWish,
): readonly Pick<RunSkill, 'id' | 'isChosen' | 'isForGoal'>[] => {
  const enabled = skills.filter((skill) => skill.enabled)
  const isThere = (id: string) => enabled.some((skill) => skill.id === id)
  const chosen = [...new Set(chosenIds)].filter(isThere)
  const goal = goalTerms(words)
  const fitting = enabled
    .filter(({ id, activation }) => activation === 'auto' && !chosen.includes(id))
    .map((skill) => ({ ...skill, relevance: relevanceTo(goal, skill) }))
    .filter(({ relevance }) => relevance >= LEAST_RELEVANCE)
    .sort((one, other) => other.relevance - one.relevance || one.name.localeCompare(other.name))
    .slice(0, Math.max(0, MOST_SKILLS - chosen.length))
    .map(({ id }) => id)
  const wasChosen = new Map(earlier.map(({ id, isChosen }) => [id, isChosen]))
  const forGoal = [...chosen, ...fitting]
  const others = [...wasChosen.keys()].filter((id) => isThere(id) && !forGoal.includes(id))
  const lastFitting = others.filter((id) => !wasChosen.get(id)).slice(0, MOST_SKILLS)
  const kept = others.filter((id) => wasChosen.get(id) || lastFitting.includes(id))
  return [
    ...forGoal.map((id) => ({
      id,
      isChosen: chosen.includes(id) || wasChosen.get(id) === true,
      isForGoal: true,
    })),
    ...kept.map((id) => ({ id, isChosen: wasChosen.get(id) === true, isForGoal: false })),
  ]
}

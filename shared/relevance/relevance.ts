import { type GoalTerms, nameScore, significantWords, termScore } from './goal-terms.ts'

/**
 * What is less fitting isn't used by itself. A single word that a description shares with the goal is chance: most
 * descriptions would fit most goals.
 */
export const LEAST_RELEVANCE = 3

interface Described {
  readonly name: string
  readonly keywords?: readonly string[] | undefined
  readonly description: string
}

/** How well a skill or a connector fits a goal. Its name and keywords were chosen for that, and count more. */
export const relevanceTo = (goal: GoalTerms, { name, keywords = [], description }: Described): number =>
  3 * [name, ...keywords].reduce((sum, words) => sum + nameScore(words, goal), 0) +
  significantWords(description).reduce((sum, word) => sum + termScore(word, goal), 0)

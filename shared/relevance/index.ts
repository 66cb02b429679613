/** Finds out what fits a goal by its words: skills, connectors and their tools. */
export { type GoalTerms, goalTerms, isUnspaced, significantWords, termScore, tokenize } from './goal-terms.ts'
export { LEAST_RELEVANCE, relevanceTo } from './relevance.ts'
export { stopWordsBesideEnglish } from './stop-words.ts'

import { generateText } from './generate-text.ts'
import { summarizeText, translateText } from './rework-text.ts'

/** Has the model write texts of any length, and work on those that there are. */
export const textTools = [generateText, summarizeText, translateText]

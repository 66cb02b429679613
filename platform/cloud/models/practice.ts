import { mkdirSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { type PracticeRule, practiceModel } from '../../llama-server/practice-model.ts'

/** The assistant knows how to talk to a model by the family in its name. */
const NAME = 'Practice (Gemma)'

const says = '{request}\n\n(This is practice: no language model wrote it.)'
const answer = { withTools: true, calls: [{ name: 'respond_to_user', arguments: { message: says } }] }

/** For a goal that speaks of files the assistant looks for some, and tells what it has found. */
const rules: readonly PracticeRule[] = [
  { ...answer, when: 'Contents of ' },
  { withTools: true, when: 'files', calls: [{ name: 'list_directory', arguments: {} }] },
  answer,
  { says, wordDelayMs: 20 },
]

/**
 * Offers a model that gives people their own words back, so that developers see texts being written without
 * a download of gigabytes. Only the model server of this project's layer can load it.
 */
export const offerPracticeModel = (dataFolder: string): void => {
  const folder = join(dataFolder, 'models')
  mkdirSync(folder, { recursive: true })
  writeFileSync(join(folder, `${NAME}.gguf`), practiceModel({ name: NAME, rules }))
}

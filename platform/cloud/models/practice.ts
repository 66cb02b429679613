import { mkdirSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { practiceModel } from '../../llama-server/practice-model.ts'

/** The assistant knows how to talk to a model by the family in its name. */
const NAME = 'Practice (Gemma)'

/**
 * Offers a model that gives people their own words back, so that developers see texts being written without
 * a download of gigabytes. Only the model server of this project's layer can load it.
 */
export const offerPracticeModel = (dataFolder: string): void => {
  const folder = join(dataFolder, 'models')
  mkdirSync(folder, { recursive: true })
  const says = '{request}\n\n(This is practice: no language model wrote it.)'
  writeFileSync(
    join(folder, `${NAME}.gguf`),
    practiceModel({ name: NAME, rules: [{ says, wordDelayMs: 20 }] }),
  )
}

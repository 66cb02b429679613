/// <reference path="./nlpjs.d.ts" />
import { containerBootstrap } from '@nlpjs/core'
import { LangEn } from '@nlpjs/lang-en'
import { Nlp } from '@nlpjs/nlp'
import type { DetectedIntents } from '#shared/command-engine'
import type { Corpus } from './corpus.ts'

export interface IntentRequest {
  readonly id: number
  readonly text: string
  /** To learn first; without one, what was learnt last counts. */
  readonly corpus?: Corpus
}

export interface IntentAnswer {
  readonly id: number
  readonly intents?: DetectedIntents
  readonly error?: string
}

const learn = async ({ locale, data, entities }: Corpus) => {
  const container = await containerBootstrap()
  container.use(LangEn)
  const nlp = new Nlp({
    container,
    languages: [locale],
    autoSave: false,
    autoLoad: false,
    forceNER: false,
    nlu: { log: false },
  })
  for (const { intent, utterances } of data)
    for (const utterance of utterances) nlp.addDocument(locale, utterance, intent)
  for (const [entity, options] of Object.entries(entities))
    for (const [option, names] of Object.entries(options))
      nlp.addNerRuleOptionTexts(locale, entity, option, names)
  await nlp.train()
  return { nlp, locale }
}

let learnt: ReturnType<typeof learn> | undefined

const detect = async ({ text, corpus }: IntentRequest): Promise<DetectedIntents> => {
  if (corpus) learnt = learn(corpus)
  if (!learnt) throw new Error('Nothing was learnt yet')
  const { nlp, locale } = await learnt
  const { classifications, entities } = await nlp.process(locale, text)
  return {
    classifications: classifications.map(({ intent, score }) => ({ intent, score })),
    entities: entities.map(({ entity, option, sourceText }) => ({ entity, option, sourceText })),
  }
}

self.onmessage = async ({ data }: MessageEvent<IntentRequest>) => {
  const answer = (rest: Omit<IntentAnswer, 'id'>) => self.postMessage({ id: data.id, ...rest })
  try {
    answer({ intents: await detect(data) })
  } catch (error) {
    answer({ error: String(error) })
  }
}

/** What we use of the classifier's packages, which bring no types. */
declare module '@nlpjs/core' {
  export const containerBootstrap: () => Promise<{ use(plugin: unknown): void }>
}
declare module '@nlpjs/lang-en' {
  export const LangEn: unknown
}
declare module '@nlpjs/nlp' {
  interface Processed {
    readonly classifications: readonly { readonly intent: string; readonly score: number }[]
    readonly entities: readonly {
      readonly entity: string
      readonly option?: string
      readonly sourceText?: string
    }[]
  }
  export class Nlp {
    constructor(settings: object)
    addDocument(locale: string, utterance: string, intent: string): void
    addNerRuleOptionTexts(locale: string, entity: string, option: string, texts: readonly string[]): void
    train(): Promise<void>
    process(locale: string, text: string): Promise<Processed>
  }
}

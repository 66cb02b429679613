import { i18n } from './i18n.ts'

/** A sentence in the person's language, and beside it what a program or a server says itself. */
export const withDetail = (sentence: string, detail: string): string =>
  detail ? i18n.t('common:failureDetail', { sentence, detail }) : sentence

import { describe, expect, it } from 'vitest'
import {
  defaultNS,
  getClosestDisplayLocale,
  getDefaultDictationCommands,
  getLocaleTranslationKey,
  getSupportedLocale,
  getSystemLocales,
  getWhisperInitialPrompt,
  i18n,
  resolutionOrder,
} from './index.ts'

describe('locales', () => {
  it.each([
    ['en-US', 'en', 'en-us'],
    ['en-AU', 'en', 'en-us'],
    ['en-GB', 'en', 'en-gb'],
    ['english', null, 'en-us'],
    ['en_US', null, 'en-us'],
    ['fr-CA', 'fr', 'fr'],
    ['ja-JP', 'ja', 'ja'],
    ['pt-BR', null, null],
    ['zh', 'zh-hans', 'zh-hans'],
    ['zh-CN', 'zh-hans', 'zh-hans'],
    ['zh_SG', 'zh-hans', 'zh-hans'],
    ['zh-TW', null, null],
    ['zh-Hant', null, null],
    ['zh-HK', null, null],
    ['zh-Hans-HK', 'zh-hans', null],
    ['zh-US', null, null],
    ['', null, null],
    [undefined, null, null],
  ])('%s is supported as %s on screen and %s in speech', (locale, display, voice) => {
    expect(getSupportedLocale(locale, 'display')).toBe(display)
    expect(getSupportedLocale(locale, 'voice')).toBe(voice)
  })

  it.each([
    ['fr-CA', 'fr'],
    ['es-419', 'es'],
    ['en-GB', 'en'],
    ['zh-CN', 'zh-hans'],
    ['zh-SG', 'zh-hans'],
    ['zh-TW', null],
    ['zh-HK', null],
    ['pt-BR', null],
    ['', null],
  ])('the closest display language of %s is %s', (locale, closest) => {
    expect(getClosestDisplayLocale(locale)).toBe(closest)
  })

  it('reads both languages out of the system’s own', () => {
    expect(getSystemLocales('de-CH')).toEqual({ displayLocale: 'de', voiceLocale: 'de' })
    expect(getSystemLocales('zh-TW')).toEqual({ displayLocale: null, voiceLocale: null })
  })

  it.each(['en-US', 'zh', 'zh-SG', 'zh-TW', 'pt-BR', 'zh-Hans-CN', 'zh-Hant-HK', 'de', 'zh-hans'])(
    'texts for %s are looked up in the order that the locales promise',
    (locale) => {
      expect(i18n.services.languageUtils.toResolveHierarchy(locale)).toEqual(resolutionOrder(locale))
    },
  )
})

describe('dictation', () => {
  it.each([
    ['en-GB', 'type'],
    ['zh-CN', '输入'],
    ['de-AT', 'schreiben'],
    ['pt-BR', 'type'],
    [undefined, 'type'],
  ])('begins in %s with "%s"', (locale, word) => {
    expect(getDefaultDictationCommands(locale)).toEqual([word])
  })

  it.each([
    ['zh-hans', 'zh', true],
    ['zh-CN', 'zh', true],
    ['zh-hans', 'en', false],
    ['en', 'en', false],
    ['zh-TW', 'zh', false],
  ])(
    'for somebody who reads %s and speaks %s asks for simplified characters: %s',
    (display, spoken, asks) => {
      expect(getWhisperInitialPrompt(display, spoken)).toBe(
        asks ? '以下是普通话句子。请使用简体中文。' : undefined,
      )
    },
  )
})

await i18n.loadLanguages(['de', 'fr', 'ja'])

describe('translations', () => {
  const instance = i18n.cloneInstance({ forkResourceStore: true })
  const inLanguage = (language: string) => instance.getFixedT(language)
  instance.addResourceBundle('en', 'common', {
    onlyEnglish: 'Only English',
    list: ['one', 'two'],
    minutesAgo: '{{count}} minute ago',
    minutesAgo_plural: '{{count}} minutes ago',
    step_one: '{{count}} step',
    step_other: '{{count}} steps',
    search: 'Searching {{params.text}}',
  })
  instance.addResourceBundle('ja', 'common', { step_one: 'wrong', step_other: '{{count}}ステップ' })
  instance.addResourceBundle('fr', 'common', { step_one: '{{count}} étape', step_other: '{{count}} étapes' })

  it.each([
    ['zh-hans', 'common:onlyEnglish', {}, 'Only English'],
    ['zh-TW', 'common:reload', {}, 'Reload'],
    ['de-AT', 'reload', {}, 'Neu laden'],
    ['de-AT', `${defaultNS}:reload`, {}, 'Neu laden'],
    ['en', 'tour:reload', {}, 'Reload'],
    ['de', 'tour:nothing.here', { defaultValue: 'Default {{x}}', x: 1 }, 'Default 1'],
    ['en', getLocaleTranslationKey('en'), {}, 'Unsupported Language {{locale}}'],
    ['de', getLocaleTranslationKey('fr'), {}, 'Français — Französisch'],
    [
      'en',
      'search',
      { params: { text: '<b>$t(reload) $& {{count}}</b>' } },
      'Searching <b>$t(reload) $& {{count}}</b>',
    ],
    ['en', 'minutesAgo', { count: 1 }, '1 minute ago'],
    ['en', 'minutesAgo', { count: 5 }, '5 minutes ago'],
    ['en', 'step', { count: 1 }, '1 step'],
    ['en', 'step', { count: 0 }, '0 steps'],
    ['ja', 'step', { count: 1 }, '1ステップ'],
    ['fr', 'step', { count: 2_000_000 }, '2000000 étapes'],
  ])('in %s, %s with %j reads "%s"', (language, key, values, text) => {
    expect(inLanguage(language)(key, values)).toBe(text)
  })

  it('answers a list as its texts', () => {
    expect(inLanguage('ja')('list', { returnObjects: true })).toEqual(['one', 'two'])
  })
})

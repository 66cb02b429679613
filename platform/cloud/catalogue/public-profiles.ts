import type { PublicProfileQuery } from '#shared/cloud'
import type { DevicePlatform, InterestId, UserDeviceProfile } from '#shared/devices'
import {
  type DisplayLocale,
  getLanguageOnly,
  getSupportedLocale,
  type VoiceLocale,
} from '#shared/localization'
import { macroFor, type PlainAction } from './actions.ts'
import { programRecipes } from './programs.ts'
import { stableId } from './stable-id.ts'
import { type CatalogueTexts, textsIn } from './texts.ts'

/** Devices ask only for what is newer than their copy: set it to the day on which a profile changes. */
const CHANGED = '2026-01-05T00:00:00.000Z'
const DEFAULT_PAGE = 25

interface Recipe {
  /** The program that the profile is for and called by, where it is for just one. */
  readonly program?: string
  readonly name: keyof CatalogueTexts['profiles']
  readonly platforms: readonly DevicePlatform[]
  readonly interests: readonly InterestId[]
  readonly programs: readonly string[]
  readonly actions: readonly PlainAction[]
  /** Face and head movements that do the same as the phrases. */
  readonly movements?: Partial<Readonly<Record<PlainAction, string>>>
}

const systems = ['Windows', 'MacOS'] as const

export const recipes: readonly Recipe[] = [
  {
    name: 'everyday',
    platforms: systems,
    interests: ['everything', 'adapt_access'],
    programs: [],
    actions: [
      'copy',
      'cut',
      'paste',
      'undo',
      'redo',
      'selectAll',
      'save',
      'find',
      'newLine',
      'nextField',
      'deleteWord',
      'scrollDown',
      'scrollUp',
      'switchWindow',
      'stopAll',
    ],
  },
  {
    name: 'browser',
    platforms: systems,
    interests: ['everything', 'learn_teach'],
    programs: ['Google Chrome', 'Chrome', 'Microsoft Edge', 'Firefox', 'Safari', 'Brave', 'Opera'],
    actions: [
      'newTab',
      'closeTab',
      'reopenTab',
      'nextTab',
      'previousTab',
      'back',
      'forward',
      'refresh',
      'addressBar',
      'find',
      'scrollDown',
      'scrollUp',
      'copy',
      'paste',
    ],
  },
  {
    name: 'writing',
    platforms: systems,
    interests: ['create_design', 'communicate_collaborate'],
    programs: ['Word', 'Pages', 'LibreOffice Writer', 'OneNote', 'Notion'],
    actions: [
      'bold',
      'italic',
      'underline',
      'newLine',
      'deleteWord',
      'undo',
      'redo',
      'copy',
      'paste',
      'selectAll',
      'toStart',
      'toEnd',
      'save',
      'print',
    ],
  },
  {
    name: 'email',
    platforms: systems,
    interests: ['communicate_collaborate', 'manage_organize'],
    programs: ['Outlook', 'Mail', 'Thunderbird'],
    actions: [
      'newMessage',
      'reply',
      'replyAll',
      'nextField',
      'newLine',
      'undo',
      'print',
      'scrollDown',
      'scrollUp',
    ],
  },
  {
    name: 'media',
    platforms: ['generic'],
    interests: ['game_play'],
    programs: ['Spotify', 'VLC media player', 'VLC', 'Netflix', 'Music'],
    actions: ['playPause', 'skipForward', 'skipBack', 'louder', 'quieter'],
  },
  {
    name: 'reading',
    platforms: ['generic'],
    interests: ['learn_teach', 'adapt_access'],
    programs: ['Kindle', 'Adobe Acrobat', 'Preview', 'Books'],
    actions: ['pageDown', 'pageUp', 'scrollDown', 'scrollUp'],
    movements: { pageDown: 'head_tilt_right', pageUp: 'head_tilt_left' },
  },
]

const forPrograms: readonly Recipe[] = programRecipes.flatMap(({ program, like, interests }) => {
  const recipe = recipes.find(({ name }) => name === like)
  return recipe ? [{ ...recipe, program, interests, programs: [program] }] : []
})

const voiceLocaleOf = (language: DisplayLocale): VoiceLocale =>
  getSupportedLocale(language, 'voice') ?? 'en-us'
const languages = Object.keys(textsIn) as DisplayLocale[]

const profileFrom = (
  recipe: Recipe,
  platform: DevicePlatform,
  language: DisplayLocale,
): UserDeviceProfile => {
  const texts = textsIn[language]
  const { program } = recipe
  const key = program ?? recipe.name
  const words = program
    ? { name: program, description: texts.programDescription.replace('{program}', program) }
    : texts.profiles[recipe.name]
  return {
    id: stableId('profile', key, platform, language),
    ...words,
    profileType: 'Default',
    isPublic: true,
    platform,
    defaultLocale: voiceLocaleOf(language),
    interests: [...recipe.interests],
    createdDate: CHANGED,
    modifiedDate: CHANGED,
    deviceProfileGroupId: stableId('group', key, platform),
    isDefaultInGroup: language === 'en',
    deviceProfileGroup: languages.map((other) => ({ locale: voiceLocaleOf(other) })),
    configuration: {
      macros: recipe.actions.map((action) => {
        const movement = recipe.movements?.[action]
        return macroFor(action, texts, platform, movement ? [movement] : [])
      }),
      commandKeyMappings: [],
      audioEvents: [],
      dictationCommands: [texts.first.dictation],
      hotkeys: [],
      associatedPrograms: [...recipe.programs],
      suggestedGeneratePrompts: [],
      suggestedRewritePrompts: [],
    },
  }
}

/** The profiles that everybody can use and copy, in every language. */
export class PublicProfiles {
  readonly #profiles = new Map<string, UserDeviceProfile>()

  constructor() {
    for (const recipe of [...recipes, ...forPrograms])
      for (const platform of recipe.platforms)
        for (const language of languages) {
          const profile = profileFrom(recipe, platform, language)
          this.#profiles.set(profile.id ?? '', profile)
        }
  }

  get(id: string | null | undefined): UserDeviceProfile | undefined {
    return id ? this.#profiles.get(id) : undefined
  }

  /** One page; those of another language or system are left out. */
  find({ locale, platform, modifiedDate, searchText, isHidden, skip, take }: PublicProfileQuery) {
    const since = modifiedDate ? Date.parse(modifiedDate) : 0
    const text = searchText?.trim().toLowerCase() ?? ''
    const found = [...this.#profiles.values()].filter((profile) => {
      const { name, description, configuration, defaultLocale } = profile
      const words = [name, description, ...(configuration.associatedPrograms ?? [])]
      return (
        !isHidden &&
        getLanguageOnly(defaultLocale ?? '') === getLanguageOnly(locale ?? 'en-us') &&
        isFor(profile.platform, platform) &&
        Date.parse(profile.modifiedDate ?? '') > since &&
        words.some((word) => word?.toLowerCase().includes(text))
      )
    })
    return found.slice(skip, skip + (take ?? DEFAULT_PAGE))
  }
}

/** A computer of neither system gets the shortcuts that most programs there share with Windows. */
const isFor = (own: DevicePlatform | null | undefined, wanted: DevicePlatform): boolean =>
  own === 'generic' || own === (wanted === 'generic' ? 'Windows' : wanted)

import type { ProfileGenerationRequest } from '#shared/cloud'
import type { ProfileUpdateModel } from '#shared/devices'
import { macroFor, type PlainAction } from './actions.ts'
import { recipes } from './public-profiles.ts'
import { type CatalogueTexts, textsFor } from './texts.ts'

/**
 * Controls for an application: those that programs of its kind have in common, and whatever else the
 * person's own words name.
 */
export const generatedProfile = (request: ProfileGenerationRequest): ProfileUpdateModel => {
  const { appName, description = '', defaultLocale, platform } = request
  const texts = textsFor(defaultLocale)
  const wanted = appName.trim().toLowerCase()
  const isSame = (program: string) => program.toLowerCase() === wanted
  const recipe = recipes.find(({ programs }) => programs.some(isSame)) ?? recipes[0]
  const actions = new Set([...(recipe?.actions ?? []), ...actionsNamedIn(description, texts)])
  return {
    name: appName.trim(),
    description,
    profileType: 'Default',
    defaultLocale,
    platform,
    interests: [...(recipe?.interests ?? [])],
    configuration: {
      macros: [...actions].map((action) => macroFor(action, texts, platform)),
      commandKeyMappings: [],
      audioEvents: [],
      dictationCommands: [texts.first.dictation],
      hotkeys: [],
      associatedPrograms: [appName.trim()],
      suggestedGeneratePrompts: [],
      suggestedRewritePrompts: [],
    },
  }
}

const actionsNamedIn = (description: string, texts: CatalogueTexts): PlainAction[] => {
  const said = description.toLowerCase()
  const { sayHello: _hello, thankYou: _thanks, ...plain } = texts.actions
  return (Object.keys(plain) as PlainAction[]).filter((action) =>
    plain[action].commands.some((phrase) => said.includes(phrase)),
  )
}

import type { ProfileGenerationRequest } from '#shared/cloud'
import { FaceControlDescription, HeadControlDescription, hotkeyPrefix, TiltControls } from '#shared/commands'
import {
  getDefaultKeyMapping,
  type Macro,
  type ProfileInputKind,
  type ProfileUpdateModel,
} from '#shared/devices'
import { macroFor, type PlainAction } from './actions.ts'
import { recipes } from './public-profiles.ts'
import { stableId } from './stable-id.ts'
import { type CatalogueTexts, textsFor } from './texts.ts'

/**
 * Controls for an application: those that programs of its kind have in common, and whatever else the
 * person's own words name.
 */
export const generatedProfile = (request: ProfileGenerationRequest): ProfileUpdateModel => {
  const { appName, description = '', inputKinds, defaultLocale, platform } = request
  const texts = textsFor(defaultLocale)
  const wanted = appName.trim().toLowerCase()
  const isSame = (program: string) => program.toLowerCase() === wanted
  const recipe = recipes.find(({ programs }) => programs.some(isSame)) ?? recipes[0]
  const actions = new Set([...(recipe?.actions ?? []), ...actionsNamedIn(description, texts)])
  const macros = [...actions]
    .map((action, index) => withInputs(macroFor(action, texts, platform), inputKinds, index))
    .filter(({ commands }) => commands.length > 0)
  const bindings = request.isDefaultBindingsIncluded ? getDefaultKeyMapping(defaultLocale, platform) : []
  return {
    name: appName.trim(),
    description,
    profileType: 'Default',
    defaultLocale,
    platform,
    interests: [...(recipe?.interests ?? [])],
    configuration: {
      macros,
      commandKeyMappings: bindings.map(({ key, commands }) => ({
        key,
        commands: commands.map(({ command }) => command),
      })),
      audioEvents: inputKinds.includes('spoken')
        ? [{ commands: [texts.first.question], outputSpeech: texts.first.answer }]
        : [],
      dictationCommands: [texts.first.dictation],
      hotkeys: macros.flatMap(buttonsOf),
      associatedPrograms: [appName.trim()],
      suggestedGeneratePrompts: [],
      suggestedRewritePrompts: [],
    },
  }
}

/** Movements that do something by themselves when nobody means them are left out. */
const restingMovements = ['head_center', 'stop_smile', 'mouth_close']
const movements: Readonly<Partial<Record<ProfileInputKind, readonly string[]>>> = {
  head: HeadControlDescription.map(({ value }) => value),
  expression: FaceControlDescription.map(({ value }) => value),
  tilt: TiltControls,
}

/** The macro with inputs of the chosen kinds. There are few movements: the first macros get one each. */
const withInputs = (macro: Macro, kinds: readonly ProfileInputKind[], index: number): Macro => {
  const movementOf = (kind: ProfileInputKind) =>
    movements[kind]?.filter((movement) => !restingMovements.includes(movement))[index]
  const commands = kinds.flatMap((kind) => {
    if (kind === 'voice') return macro.commands
    if (kind === 'hotkey') return [hotkeyPrefix + macro.name]
    return movementOf(kind) ?? []
  })
  return { ...macro, commands }
}

const buttonsOf = ({ id, name, commands }: Macro) =>
  commands
    .filter((command) => command.startsWith(hotkeyPrefix))
    .map((command) => ({
      command,
      displayName: name,
      localId: stableId('hotkey', id ?? ''),
      macroLocalId: id,
    }))

const actionsNamedIn = (description: string, texts: CatalogueTexts): PlainAction[] => {
  const said = description.toLowerCase()
  const { sayHello: _hello, thankYou: _thanks, ...plain } = texts.actions
  return (Object.keys(plain) as PlainAction[]).filter((action) =>
    plain[action].commands.some((phrase) => said.includes(phrase)),
  )
}

import type { ConflictIndicator, ProfileConflictGroup, RuleInput } from '../records.ts'
import {
  getConflictingKeybindingsVoiceCommandsWithDictation,
  getConflictingMacroVoiceCommandsWithDictation,
  getDuplicateKeybindingCommands,
  getDuplicateMacroCommands,
  getEmptyKeybindingCommands,
  getEmptyMacroCommands,
  getEmptyTalkbackCommands,
} from './inputs.ts'
import { getDuplicateMacroNames, getEmptyEvents, getUnreleasedLatchedKeys } from './macros.ts'
import { getDuplicateAssociatedPrograms } from './programs.ts'

/** A rule with the names of its title and its advice. */
type Rule = readonly [rule: (input: RuleInput) => ConflictIndicator[], title: string, description?: string]

const errorRules: readonly Rule[] = [
  [getEmptyMacroCommands, 'emptyMacroInputs'],
  [getDuplicateMacroCommands, 'duplicateMacroInputs', 'duplicateInputsDescription'],
  [getUnreleasedLatchedKeys, 'unreleasedKeys'],
  [getConflictingMacroVoiceCommandsWithDictation, 'macroDictation'],
  [getEmptyKeybindingCommands, 'emptyKeybindingInputs'],
  [getDuplicateKeybindingCommands, 'duplicateKeybindingInputs', 'duplicateInputsDescription'],
  [getConflictingKeybindingsVoiceCommandsWithDictation, 'keybindingDictation'],
  [getEmptyTalkbackCommands, 'emptyTalkbackInputs'],
  [getDuplicateAssociatedPrograms, 'duplicateAssociatedPrograms'],
]

const warningRules: readonly Rule[] = [
  [getDuplicateMacroNames, 'duplicateMacroNames'],
  [getEmptyEvents, 'missingSteps'],
]

const text = (name: string) => `common:profile.conflictIndicators.${name}`

const groupsOf = (rules: readonly Rule[], input: RuleInput): ProfileConflictGroup[] =>
  rules.flatMap(([rule, title, description = `${title}Description`]) => {
    const items = rule(input)
    return items.length > 0
      ? [{ title: input.t(text(title)), subtitle: input.t(text(description)), items }]
      : []
  })

/** Finds mistakes that have to be mended before a profile can be saved. */
export const profileErrors = (input: RuleInput) => groupsOf(errorRules, input)

interface CustomControlConflicts {
  globalCommandConflictDisplay: readonly ConflictIndicator[]
  deviceCommandConflictDisplay: readonly ConflictIndicator[]
}

/** Finds things that may not work as people expect, although the profile can be saved. */
export const profileWarnings = (
  input: RuleInput,
  conflicts: CustomControlConflicts,
): ProfileConflictGroup[] => {
  const found = [
    ['globalControls', conflicts.globalCommandConflictDisplay],
    ['deviceControls', conflicts.deviceCommandConflictDisplay],
  ] as const
  const subtitle = input.t(text('customControlsDescription'))
  return [
    ...found.flatMap(([title, items]) =>
      items.length > 0 ? [{ title: input.t(text(title)), subtitle, items }] : [],
    ),
    ...groupsOf(warningRules, input),
  ]
}

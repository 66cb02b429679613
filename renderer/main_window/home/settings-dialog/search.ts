import type { Translate } from '#shared/localization'
import type { SettingDefinition } from './registry.ts'
import { type SectionPart, sectionRegistry } from './registry.ts'
import { subSectionRegistry } from './subjects/index.ts'

const holds = (keys: readonly (string | undefined)[], query: string, t: Translate): boolean => {
  const words = query.toLowerCase().split(/\s+/).filter(Boolean)
  const text = keys
    .flatMap((key) => (key ? [t(key)] : []))
    .join('\n')
    .toLowerCase()
  return words.every((word) => text.includes(word))
}

/** Whether a setting is meant: by its own words, or by those of the group and section that it stands in. */
export const settingMatches = (setting: SettingDefinition, query: string, t: Translate): boolean => {
  const { labelKey, descriptionKey, tagKeys = [], section, subSection, isFound } = setting
  const group = subSection ? subSectionRegistry[subSection] : undefined
  const keys = [labelKey, descriptionKey, ...tagKeys, sectionRegistry[section].labelKey, group?.labelKey]
  return holds(keys, query, t) || (isFound?.(query) ?? false)
}

export const partMatches = ({ section, searchKeys }: SectionPart, query: string, t: Translate): boolean =>
  holds([sectionRegistry[section].labelKey, ...searchKeys], query, t)

import type { TFunction } from 'i18next'
import { type SkillMode, skillModeOptions } from './skill-modes.ts'

/** When a connector is used: as with skills, in words of its own. */
export const mcpModeOptions = (t: TFunction): { value: SkillMode; label: string; description: string }[] =>
  skillModeOptions(t).map((option) => ({ ...option, description: t(`common:mcp.mode.${option.value}`) }))

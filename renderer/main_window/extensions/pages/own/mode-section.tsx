import { useTranslation } from 'react-i18next'
import { OptionCards } from '#renderer/design-system/fields'
import { DetailSection, extensionKinds } from '#renderer/extensions/entries'
import { GovernanceBlockedDialog, type GovernanceGate } from '#renderer/extensions/governance'
import { skillModeFor } from '#renderer/extensions/stores'
import type { ExtensionKind } from '#shared/cloud'
import type { McpServer, SkillSummary } from '#shared/extensions'
import { tellFailure } from '../tell-failure.ts'
import { ownKinds } from './kinds.ts'

interface ModeSectionProps {
  kind: ExtensionKind
  item: SkillSummary | McpServer
  gate: GovernanceGate
}

/** Lets the person choose when the assistant uses a skill or a connector. */
export const ModeSection = ({ kind, item, gate }: ModeSectionProps) => {
  const { t } = useTranslation()
  const { modeLabelKey, modeOptions } = ownKinds[kind]
  const label = t(modeLabelKey)
  return (
    <DetailSection title={label}>
      <OptionCards
        label={label}
        options={modeOptions(t)}
        value={skillModeFor(item)}
        onChange={(mode) => void gate.setMode(item, mode).catch(tellFailure)}
      />
      <GovernanceBlockedDialog gate={gate} extensionType={extensionKinds[kind].type} />
    </DetailSection>
  )
}

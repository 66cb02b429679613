import type { ReactNode } from 'react'
import { useTranslation } from 'react-i18next'
import { useNavigate } from 'react-router'
import { useTheme } from 'styled-components'
import { TinyLabel } from '#renderer/design-system/tiny'
import {
  EntryCard,
  entryPath,
  extensionKinds,
  provenanceLabel,
  publishedIconUrl,
} from '#renderer/extensions/entries'
import { type Outcome, usePublication } from '#renderer/extensions/registry'
import { skillModeFor, skillModeTagVariant } from '#renderer/extensions/stores'
import type { ExtensionKind } from '#shared/cloud'
import {
  classifyExtensionProvenance,
  extensionTitle,
  type McpServer,
  type SkillSummary,
} from '#shared/extensions'
import { PublicationState } from '../sharing/publication-state.tsx'
import { ownKinds } from './kinds.ts'

interface OwnCardProps {
  kind: ExtensionKind
  item: SkillSummary | McpServer
  actions: ReactNode
  /** Takes over the newer version. */
  sync(): Promise<Outcome>
  /** What else is told of its kind. */
  children?: ReactNode
}

/** One skill or connector of the person. It opens wherever it is pressed. */
export const OwnCard = ({ kind, item, actions, sync, children }: OwnCardProps) => {
  const { t } = useTranslation()
  const navigate = useNavigate()
  const theme = useTheme()
  const publication = usePublication(kind, item)
  const mode = skillModeFor(item)
  const label = ownKinds[kind].modeOptions(t).find(({ value }) => value === mode)?.label ?? ''
  return (
    <EntryCard
      type={extensionKinds[kind].type}
      title={extensionTitle(item)}
      src={publishedIconUrl(publication.entry, theme.mode)}
      description={item.description}
      descriptionPrefix={provenanceLabel(classifyExtensionProvenance(item), t)}
      tags={<TinyLabel title={label} variant={skillModeTagVariant(mode)} />}
      actions={actions}
      onClick={() => void navigate(entryPath(kind, 'open', item.id))}
    >
      {children}
      <PublicationState publication={publication} sync={sync} />
    </EntryCard>
  )
}

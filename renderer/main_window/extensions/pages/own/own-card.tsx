import { type ReactNode, useEffect, useId } from 'react'
import { useTranslation } from 'react-i18next'
import { useLocation, useNavigate } from 'react-router'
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

/** A dialog needs so long to give the focus back to what opened it. */
const SETTLE_MS = 100

/**
 * Has the keyboard go on from the entry once its dialog is closed. What opened it may be gone: the offer that somebody
 * installed, or a button of another page. Gives the id for the button that opens the entry.
 */
const useKeyboardBack = (kind: ExtensionKind, id: string): string => {
  const { pathname } = useLocation()
  const isOpen = (['open', 'edit', 'share'] as const).some((page) => entryPath(kind, page, id) === pathname)
  const pressId = useId()
  useEffect(() => {
    if (!isOpen) return
    return () => {
      setTimeout(() => {
        if (document.activeElement === document.body) document.getElementById(pressId)?.focus()
      }, SETTLE_MS)
    }
  }, [isOpen, pressId])
  return pressId
}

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
      pressId={useKeyboardBack(kind, item.id)}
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

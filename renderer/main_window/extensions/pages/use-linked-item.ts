import { useEffect, useState } from 'react'
import { useNavigate, useSearchParams } from 'react-router'
import { useReducedMotion } from '#renderer/design-system/hooks'
import { EXTENSION_DEEP_LINK_ITEM_PARAM } from '#renderer/extensions/entries'
import { offerKinds } from '#renderer/extensions/offers'
import type { ExtensionKind, ExtensionRegistration } from '#shared/cloud'
import { publish } from '#shared/events'
import type { McpServer, SkillSummary } from '#shared/extensions'
import { i18n } from '#shared/localization'

interface LinkedItemParts {
  readonly kind: ExtensionKind
  readonly installed: readonly (SkillSummary | McpServer)[]
  /** The page of something that is installed. */
  pathOf(id: string): string
  /** The element that shows an entry of the registry. */
  idOf(id: string): string
}

/**
 * Follows a link to one skill or connector: what is installed opens, anything else is brought into view. Gives the
 * entry to which it leads, as no list may have it.
 */
export const useLinkedItem = ({
  kind,
  installed,
  pathOf,
  idOf,
}: LinkedItemParts): readonly ExtensionRegistration[] => {
  const navigate = useNavigate()
  const isReduced = useReducedMotion()
  const [query, setQuery] = useSearchParams()
  const [linked, setLinked] = useState<readonly ExtensionRegistration[]>([])
  const itemId = query.get(EXTENSION_DEEP_LINK_ITEM_PARAM)
  const copy =
    itemId && installed.find(({ id, remoteId, sharedId }) => [id, remoteId, sharedId].includes(itemId))
  const path = copy && pathOf(copy.id)

  useEffect(() => {
    if (path) void navigate(path, { replace: true })
  }, [path, navigate])
  useEffect(() => {
    if (!itemId || path) return
    let isWanted = true
    void offerKinds[kind].find(itemId).then(({ data }) => {
      if (!isWanted) return
      if (data) setLinked([data])
      else publish('alertError', { message: i18n.t('common:extensions.notFound') })
    })
    return () => {
      isWanted = false
    }
  }, [kind, itemId, path])
  // Its card is there only after the page was drawn with it.
  useEffect(() => {
    const card = itemId && linked.some(({ id }) => id === itemId) && document.getElementById(idOf(itemId))
    if (!card) return
    card.scrollIntoView({ behavior: isReduced ? 'instant' : 'smooth', block: 'center' })
    card.querySelector<HTMLElement>('button, a')?.focus({ preventScroll: true })
    setQuery(
      (now) => {
        now.delete(EXTENSION_DEEP_LINK_ITEM_PARAM)
        return now
      },
      { replace: true },
    )
  })
  return linked
}

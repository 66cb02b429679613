import type { TFunction } from 'i18next'
import { useEffect } from 'react'
import { useTranslation } from 'react-i18next'
import type { ExtensionRegistration } from '#shared/cloud'
import { publish } from '#shared/events'
import { extensionTitle } from '#shared/extensions'
import { isRecord } from '#shared/lib'

type Status = ExtensionRegistration['publicationStatus']

const looks = {
  PendingReview: { key: 'pending', variant: 'diminished_accent', icon: 'timer' },
  Published: { key: 'published', variant: 'diminished', icon: 'globe' },
  Rejected: { key: 'rejected', variant: 'diminished_error', icon: 'warningTriangle' },
  Removed: { key: 'removed', variant: 'diminished', icon: 'close' },
} as const

/** How far the review of one's own entry has come, for a tag; nothing without a review. */
export const reviewStatusChip = (t: TFunction, status: Status) => {
  const look = looks[status as keyof typeof looks]
  if (!look) return undefined
  const { key, variant, icon } = look
  return {
    variant,
    icon,
    label: t(`common:extensions.reviewStatus.${key}`),
    title: t(`common:extensions.reviewStatus.${key}Title`),
  }
}

const news = {
  Published: { topic: 'alertSuccess', key: 'published' },
  Rejected: { topic: 'alertWarning', key: 'rejected' },
  Removed: { topic: 'alertWarning', key: 'removed' },
} as const

const readSeen = (storageKey: string): Record<string, unknown> => {
  try {
    const seen: unknown = JSON.parse(localStorage.getItem(storageKey) ?? '')
    return isRecord(seen) ? seen : {}
  } catch {
    return {}
  }
}

/**
 * Tells authors what became of their own entries since they last saw them, also on an earlier day. The kinds of
 * entries are remembered apart.
 */
export const useReviewStatusNotifications = (
  entries: readonly ExtensionRegistration[],
  kind: 'mcp' | 'skill',
): void => {
  const { t } = useTranslation()
  useEffect(() => {
    if (entries.length === 0) return
    const storageKey = `norvanta.reviewNotify.${kind}`
    const seen = readSeen(storageKey)
    const changed = entries.filter(
      ({ id, publicationStatus }) => seen[id] !== (publicationStatus ?? 'NotSubmitted'),
    )
    if (changed.length === 0) return
    for (const entry of changed) {
      const { id, publicationStatus } = entry
      const told = Object.hasOwn(seen, id) && news[publicationStatus as keyof typeof news]
      if (told)
        publish(told.topic, {
          message: t(`common:extensions.reviewStatus.notify.${told.key}`, { name: extensionTitle(entry) }),
        })
      seen[id] = publicationStatus ?? 'NotSubmitted'
    }
    try {
      localStorage.setItem(storageKey, JSON.stringify(seen))
    } catch {
      // They are told once more the next time.
    }
  }, [entries, kind, t])
}

import { useMemo } from 'react'
import { useTranslation } from 'react-i18next'
import type { SidebarItem } from '#renderer/design-system/sidebar'
import { extensionsNavigation, sidebarIdOf } from '#renderer/extensions/pages'
import { useIsRouteRegistered } from '#renderer/navigation'
import { useOrganizationStore } from '#renderer/session'
import type { Organization } from '#shared/cloud'
import type { Translate } from '#shared/localization'

interface Membership {
  readonly organization: Pick<Organization, 'maxMembers' | 'originatedByOrganizationId'>
}

/** Somebody whose only organization is just for one has no use for its pages. */
export const hasOrganizationPages = ([first, ...others]: readonly Membership[]): boolean =>
  first !== undefined &&
  (others.length > 0 ||
    first.organization.maxMembers > 1 ||
    Boolean(first.organization.originatedByOrganizationId))

const topItems = (t: Translate, memberships: readonly Membership[]): SidebarItem[] => [
  {
    icon: 'squaredMenu',
    label: t('common:dashboard.title'),
    href: '/',
    submenu: [
      { id: 'projects', label: t('common:projects.title'), href: '/projects' },
      { id: 'scheduledTasks', label: t('common:scheduledTasks.title'), href: '/scheduled-tasks' },
      { id: 'history', label: t('common:aiHistory.title'), href: '/ai-history' },
    ],
  },
  { icon: 'idea', id: 'useCases', label: t('common:explore'), href: '/use-cases' },
  {
    icon: 'hub',
    id: 'extensions',
    label: t('common:extensions.title'),
    href: '/extensions',
    submenu: extensionsNavigation.map(({ id, labelKey, path, isExact }) => ({
      id: sidebarIdOf(id),
      label: t(labelKey),
      href: path,
      ...(isExact && { activeStateMatchCriteria: 'exact' as const }),
    })),
  },
  { icon: 'deviceManager', label: t('common:device.titlePlural'), href: '/devices' },
  { icon: 'purchaseOrder', label: t('common:profile.title'), href: '/profiles' },
  { icon: 'settings', label: t('common:settings.title'), href: '/settings' },
  ...(hasOrganizationPages(memberships)
    ? [{ icon: 'orgCompany', label: t('common:organization.titlePlural'), href: '/org' } as const]
    : []),
]

const bottomItems = (t: Translate): SidebarItem[] => [
  { icon: 'help', id: 'support', label: t('common:support.title'), href: '/support' },
]

/** Without the entries that lead nowhere yet, and without groups that are empty for it. */
const reachable = (items: SidebarItem[], isRegistered: (href: string) => boolean): SidebarItem[] =>
  items
    .filter(({ href = '' }) => isRegistered(href))
    .map(({ submenu, ...item }) => {
      const entries = submenu?.filter(({ href }) => isRegistered(href)) ?? []
      return entries.length > 0 ? { ...item, submenu: entries } : item
    })

/** The main window's sections, in the order of its navigation. */
export const useSidebarItems = (): { topItems: SidebarItem[]; bottomItems: SidebarItem[] } => {
  const { t } = useTranslation()
  const isRegistered = useIsRouteRegistered()
  const memberships = useOrganizationStore((state) => state.memberships)
  return useMemo(
    () => ({
      topItems: reachable(topItems(t, memberships), isRegistered),
      bottomItems: reachable(bottomItems(t), isRegistered),
    }),
    [t, isRegistered, memberships],
  )
}

import type { RouteObject } from 'react-router'
import { editorRoutes } from '#renderer/controls/profile-pages'
import type { RouteHandle } from '#renderer/design-system/navigation'
import { useOrganizationStore } from '#renderer/session'
import { INVITATION_PATH } from '#shared/cloud'

/** On the way to its pages an organization is called by its name. */
const nameCrumb = (parameter: 'organizationId' | 'managedOrgId'): RouteHandle => ({
  crumbKey: `:${parameter}`,
  crumbNames: [
    {
      placeholder: `:${parameter}`,
      subscribe: useOrganizationStore.subscribe,
      read: ({ [parameter]: id }) =>
        useOrganizationStore.getState().memberships.find((membership) => membership.organizationId === id)
          ?.organization.name,
    },
  ],
})

const crumb = (crumbKey: string): RouteHandle => ({ crumbKey })

/** The pages that an organization has under its own address, and under that of whoever manages it. */
const organizationPages: RouteObject[] = [
  {
    index: true,
    lazy: async () => ({ Component: (await import('./home/org-home-page.tsx')).OrgHomePage }),
  },
  {
    path: 'members',
    handle: crumb('common:organization.member.titlePlural'),
    children: [
      {
        index: true,
        lazy: async () => ({
          Component: (await import('./members/org-members-page.tsx')).OrgMembersPage,
        }),
      },
      {
        path: 'invites',
        handle: crumb('common:organization.invite.titlePlural'),
        lazy: async () => ({
          Component: (await import('./invites/org-invites-page.tsx')).OrgInvitesPage,
        }),
      },
    ],
  },
  {
    path: 'settings',
    handle: crumb('common:settings.title'),
    lazy: async () => ({
      Component: (await import('./settings/org-settings-page.tsx')).OrgSettingsPage,
    }),
  },
  {
    path: 'documentation',
    handle: crumb('common:resources.title'),
    lazy: async () => ({
      Component: (await import('./settings/org-resources-page.tsx')).OrgResourcesPage,
    }),
  },
  {
    path: '*',
    lazy: async () => ({
      Component: (await import('./home/org-coming-soon-page.tsx')).OrgComingSoonPage,
    }),
  },
]

export const organizationRoutes: RouteObject[] = [
  {
    path: '/org',
    handle: crumb('common:organization.titlePlural'),
    lazy: async () => ({ Component: (await import('./frame/members-only.tsx')).MembersOnly }),
    children: [
      {
        index: true,
        lazy: async () => ({
          Component: (await import('./home/organizations-page.tsx')).OrganizationsPage,
        }),
      },
      {
        path: ':organizationId',
        handle: nameCrumb('organizationId'),
        children: [
          ...organizationPages,
          {
            path: 'profiles',
            handle: crumb('common:organization.profiles.title'),
            children: [
              {
                index: true,
                lazy: async () => ({
                  Component: (await import('./profiles/org-profiles-page.tsx')).OrgProfilesPage,
                }),
              },
              editorRoutes('new'),
            ],
          },
          {
            path: 'managed/:managedOrgId',
            handle: nameCrumb('managedOrgId'),
            lazy: async () => ({
              Component: (await import('./frame/managed-organization.tsx')).ManagedOrganization,
            }),
            children: organizationPages,
          },
        ],
      },
    ],
  },
]

/** Without the navigation: whoever comes here has just begun. */
export const invitationRoutes: RouteObject[] = [
  {
    path: INVITATION_PATH,
    lazy: async () => ({
      Component: (await import('./invites/org-invite-accept-page.tsx')).OrgInviteAcceptPage,
    }),
  },
]

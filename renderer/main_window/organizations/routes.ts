import type { RouteObject } from 'react-router'
import { editorRoutes } from '#renderer/controls/profile-pages'
import type { RouteHandle } from '#renderer/design-system/navigation'
import { useOrganizationStore } from '#renderer/session'
import { INVITATION_PATH } from '#shared/cloud'

/** On the way to its pages an organization is called by its name. */
const nameCrumb: RouteHandle = {
  crumbKey: ':organizationId',
  crumbNames: [
    {
      placeholder: ':organizationId',
      subscribe: useOrganizationStore.subscribe,
      read: ({ organizationId }) =>
        useOrganizationStore
          .getState()
          .memberships.find((membership) => membership.organizationId === organizationId)?.organization.name,
    },
  ],
}

const crumb = (crumbKey: string): RouteHandle => ({ crumbKey })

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
        handle: nameCrumb,
        children: [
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

import type { RouteObject } from 'react-router'
import type { CrumbName, RouteHandle } from '#renderer/design-system/navigation'
import { useProjectsStore } from '#renderer/projects/store'
import { i18n } from '#shared/localization'

const PROJECT = '{project}'

/** A project's own name, once the projects are known. */
const projectName: CrumbName = {
  placeholder: PROJECT,
  read: ({ projectId }) =>
    useProjectsStore.getState().projects.find(({ id }) => id === projectId)?.name ??
    i18n.t('common:projects.detail.crumb'),
  subscribe: (changed) => useProjectsStore.subscribe(changed),
}

const handle = (crumbKey: string): RouteHandle => ({ crumbKey, crumbNames: [projectName] })

/** Ongoing work: the list of projects, each with its chats, and how they are set up. */
export const projectRoutes: RouteObject[] = [
  {
    path: '/projects',
    handle: handle('common:projects.title'),
    children: [
      {
        index: true,
        lazy: async () => ({ Component: (await import('./list/projects-page.tsx')).ProjectsPage }),
      },
      {
        path: 'new',
        handle: handle('common:projects.create.title'),
        lazy: async () => ({
          Component: (await import('./wizard/project-wizard-page.tsx')).NewProjectPage,
        }),
      },
      {
        path: ':projectId',
        handle: handle(PROJECT),
        children: [
          {
            index: true,
            lazy: async () => ({ Component: (await import('./project/project-page.tsx')).ProjectPage }),
          },
          {
            path: 'edit',
            handle: handle('common:projects.edit.title'),
            lazy: async () => ({
              Component: (await import('./wizard/project-wizard-page.tsx')).EditProjectPage,
            }),
          },
          {
            path: 'chats/:sessionId',
            lazy: async () => ({
              Component: (await import('./project/project-chat-page.tsx')).ProjectChatPage,
            }),
          },
        ],
      },
    ],
  },
]

import type { RouteObject } from 'react-router'

/** What people have scheduled, as a list and one by one. */
export const scheduleRoutes: RouteObject[] = [
  {
    path: '/scheduled-tasks',
    lazy: async () => ({ Component: (await import('./tasks/tasks-page.tsx')).ScheduledTasksPage }),
  },
  {
    path: '/scheduled-tasks/new',
    lazy: async () => ({ Component: (await import('./tasks/task-page.tsx')).NewScheduledTaskPage }),
  },
  {
    path: '/scheduled-tasks/:taskId',
    lazy: async () => ({ Component: (await import('./tasks/task-page.tsx')).ScheduledTaskPage }),
  },
]

import type { RouteObject } from 'react-router'

export const deviceRoutes: RouteObject[] = [
  {
    path: '/devices',
    handle: { crumbKey: 'common:device.titlePlural' },
    children: [
      {
        index: true,
        lazy: async () => ({ Component: (await import('./connections-page.tsx')).ConnectionsPage }),
      },
      {
        path: 'new',
        handle: { crumbKey: 'common:device.add.title' },
        children: [
          {
            index: true,
            lazy: async () => ({ Component: (await import('./new-connection-page.tsx')).NewConnectionPage }),
          },
          {
            path: ':deviceTypeId',
            lazy: async () => {
              const { DeviceTypePage, deviceTypeHandle } = await import('./device-type-page.tsx')
              return { Component: DeviceTypePage, handle: deviceTypeHandle }
            },
          },
        ],
      },
    ],
  },
]

import { expect, it } from 'vitest'
import { Marks } from './marks.ts'

it.each([
  ['win32', 'left:140px;top:70px'],
  ['darwin', 'left:290px;top:145px'],
] as const)(
  'puts its numbers where the elements are on a screen of %s with large pixels',
  (platform, place) => {
    const pages: string[] = []
    const window = {
      isDestroyed: () => false,
      destroy: () => undefined,
      setAlwaysOnTop: () => undefined,
      setIgnoreMouseEvents: () => undefined,
      getBounds: () => ({ x: 10, y: 5 }),
      once: () => undefined,
      loadURL: async (url: string) => void pages.push(decodeURIComponent(url)),
    }
    const marks = new Marks({
      platform,
      screen: {
        getDisplayNearestPoint: () => ({ id: 1, bounds: {} }),
        screenToDipPoint: ({ x, y }: { x: number; y: number }) => ({ x: x / 2, y: y / 2 }),
      },
      windows: { marks: () => window },
    } as unknown as ConstructorParameters<typeof Marks>[0])
    marks.show([null, { x: 300, y: 150 }])
    expect(pages).toHaveLength(1)
    expect(pages[0]).toContain(place)
    expect(pages[0]).toContain('>2<')
  },
)

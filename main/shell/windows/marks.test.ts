import { expect, it } from 'vitest'
import { Marks } from './marks.ts'

const openMarks = (platform: 'win32' | 'darwin') => {
  const pages: string[] = []
  let opened = 0
  let isShown = false
  const window = {
    isDestroyed: () => false,
    destroy: () => undefined,
    setAlwaysOnTop: () => undefined,
    setIgnoreMouseEvents: () => undefined,
    setBounds: () => undefined,
    getBounds: () => ({ x: 10, y: 5 }),
    hide: () => {
      isShown = false
    },
    showInactive: () => {
      isShown = true
    },
    loadURL: async (url: string) => void pages.push(decodeURIComponent(url)),
  }
  const marks = new Marks({
    platform,
    screen: {
      getDisplayNearestPoint: () => ({ id: 1, bounds: {} }),
      screenToDipPoint: ({ x, y }: { x: number; y: number }) => ({ x: x / 2, y: y / 2 }),
    },
    windows: { marks: () => ++opened && window },
  } as unknown as ConstructorParameters<typeof Marks>[0])
  return { marks, pages, state: () => ({ opened, isShown }) }
}

it.each([
  ['win32', 'left:140px;top:70px'],
  ['darwin', 'left:290px;top:145px'],
] as const)(
  'puts its numbers where the elements are on a screen of %s with large pixels',
  (platform, place) => {
    const { marks, pages } = openMarks(platform)
    marks.show([null, { x: 300, y: 150 }])
    expect(pages).toHaveLength(1)
    expect(pages[0]).toContain(place)
    expect(pages[0]).toContain('>2<')
  },
)

it('shows the next numbers in the window that is there, and none of the last ones', async () => {
  const { marks, pages, state } = openMarks('darwin')
  marks.show([{ x: 300, y: 150 }])
  await expect.poll(state).toEqual({ opened: 1, isShown: true })
  marks.show([])
  expect([state(), pages.at(-1)?.includes('<b ')]).toEqual([{ opened: 1, isShown: false }, false])
  marks.show([{ x: 30, y: 15 }])
  await expect.poll(state).toEqual({ opened: 1, isShown: true })
})

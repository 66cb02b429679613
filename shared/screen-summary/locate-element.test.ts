import { expect, it } from 'vitest'
import { locateElementContext } from './index.ts'
import { screenOf } from './testing/screen-of.ts'

const screen = screenOf(`
Window "Shop"
  Document "Cart"
    Text "Your cart" h1
    List "Goods"
      Group "Tea"
        Text "Tea" h2
        Button "Remove" at=100,100
      Group "Milk"
        Text "Milk" h2
        Button "Remove" at=100,200
        Button id=info at=300,200
`)
const goods = 'List "Goods" › Group "Milk"'

it.each([
  ['its numbers, before its name', { runtimeId: '1.9', name: 'Your cart' }, 'Remove', 'Milk'],
  ['its name, nearest to the click', { name: ' Remove ', point: { x: 90, y: 190 } }, 'Remove', 'Milk'],
  ['the nearest control, up to 40 away', { point: { x: 340, y: 200 } }, '#info', 'Milk'],
])('finds an element by %s', (_, target, label, heading) => {
  expect(locateElementContext(screen, target)).toEqual({ section: goods, heading, label })
})

it.each([
  ['too far away', { point: { x: 341, y: 200 } }],
  ['in another letter case', { name: 'remove' }],
  ['without a name', { name: ' ' }],
])('finds nothing %s', (_, target) => {
  expect(locateElementContext(screen, target)).toBeNull()
  expect(locateElementContext([], target)).toBeNull()
})

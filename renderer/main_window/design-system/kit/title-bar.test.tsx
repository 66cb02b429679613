// @vitest-environment happy-dom
import { cleanup, fireEvent, screen } from '@testing-library/react'
import { createPortal } from 'react-dom'
import { afterEach, expect, test } from 'vitest'
import { FakeBridge } from '#renderer/testing'
import { show } from '../testing/show.tsx'
import { TitleBar } from './title-bar.tsx'

afterEach(cleanup)

test('two presses on the bar resize the window, and on what it holds they do not', () => {
  const bridge = new FakeBridge()
  Object.assign(window, { norvanta: bridge })
  show(
    <TitleBar>
      <p>Bar</p>
      <button type="button">Menu</button>
      {createPortal(<p>Inside the menu</p>, document.body)}
    </TitleBar>,
  )
  const isResizedBy = (text: string) => {
    const before = bridge.sent.length
    fireEvent.doubleClick(screen.getByText(text))
    return bridge.sent.length > before
  }
  expect(['Bar', 'Menu', 'Inside the menu'].filter(isResizedBy)).toEqual(['Bar'])
})

// @vitest-environment happy-dom
import { act, screen } from '@testing-library/react'
import { expect, it, vi } from 'vitest'
import { show } from '#renderer/design-system/testing'
import { FakeBridge } from '#renderer/testing'
import { UseCaseSlider } from './use-case-slider.tsx'

it('changes what people use and for which program in turns, unless somebody wants it to rest', () => {
  vi.useFakeTimers()
  Object.assign(window, { norvanta: new FakeBridge() })
  const { container } = show(<UseCaseSlider />)
  const seen = () => [...container.querySelectorAll('p')].map(({ textContent }) => textContent).join(' ')
  const changes = Array.from({ length: 3 }, () => {
    act(() => vi.advanceTimersByTime(1500))
    return seen()
  })
  expect(changes).toEqual([
    expect.stringMatching(/Intelligent Tasks.*YouTube/),
    expect.stringMatching(/Intelligent Tasks.*Gmail/),
    expect.stringMatching(/Voice.*Gmail/),
  ])
  act(() => screen.getByRole('button', { name: 'Pause' }).click())
  act(() => vi.advanceTimersByTime(6000))
  expect(seen()).toBe(changes[2])
})

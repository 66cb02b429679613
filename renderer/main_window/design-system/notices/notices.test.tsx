// @vitest-environment happy-dom
import { cleanup, screen } from '@testing-library/react'
import { afterEach, expect, test } from 'vitest'
import { show } from '../testing/show.tsx'
import { BannerCard, InfoBanner } from './index.ts'

afterEach(cleanup)

test('banners without the words that they need show nothing', () => {
  show(
    <>
      <BannerCard subtitle="No title" />
      <BannerCard title="Title" subtitleAction="No subtitle" />
      <InfoBanner title="Alone" />
    </>,
  )
  expect(screen.getAllByText(/./).map(({ textContent }) => textContent)).toEqual(['Title'])
})

import type { Session } from 'electron'
import { expect, test } from 'vitest'
import { setVideoReferer } from './video-referer.ts'

test('only frames of the video site are told where they are, and keep their other headers', () => {
  type Listen = (
    filter: { urls: string[] },
    listener: (details: object, answer: (response: { requestHeaders: object }) => void) => void,
  ) => void
  const answers: object[] = []
  const onBeforeSendHeaders: Listen = ({ urls }, listener) => {
    expect(urls).toEqual(['*://*.youtube-nocookie.com/*', '*://*.youtube.com/*'])
    for (const resourceType of ['subFrame', 'mainFrame', 'image'])
      listener({ resourceType, requestHeaders: { Accept: '*/*' } }, ({ requestHeaders }) =>
        answers.push(requestHeaders),
      )
  }
  const session = { webRequest: { onBeforeSendHeaders } } as unknown as Session
  setVideoReferer(session, 'https://norvanta.example')
  const framed = { Accept: '*/*', Referer: 'https://norvanta.example' }
  expect(answers).toEqual([framed, framed, { Accept: '*/*' }])
})

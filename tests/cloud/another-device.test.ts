import { mkdtempSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import type { HubConnection } from '@microsoft/signalr'
import axe from 'axe-core'
import { type Browser, chromium, type Page } from 'playwright-core'
import { afterEach, beforeEach, expect, test } from 'vitest'
import { RTCPeerConnection } from 'werift'
import { initializeQueue } from '#shared/lib'
import { removeFolder } from '#shared/lib/testing'
import { type Cloud, startCloud } from '../../platform/cloud/index.ts'
import { type Person, signUp } from '../../platform/cloud/testing/index.ts'

const account = { email: 'ada@example.com', password: 'correct horse' }

let dataFolder: string
let cloud: Cloud
let browser: Browser
let page: Page
let ada: Person
/** A computer of Ada's, as far as its connections go. */
let computer: HubConnection
let received: unknown[][]

beforeEach(async () => {
  dataFolder = mkdtempSync(join(tmpdir(), 'another-device-'))
  cloud = await startCloud({ port: 0, dataFolder })
  ada = await signUp(cloud, account.email)
  const { data } = await ada.devices.registerDesktop({ hardwareId: '1', name: 'Desk', platform: 'Windows' })
  computer = ada.connection(data?.token.token ?? '')
  received = []
  for (const event of ['Command', 'CommandMacro', 'Type', 'UserAppInterfaceCommand', 'WorkflowStart'])
    computer.on(event, (...args) => received.push([event, ...args]))
  await computer.start()

  browser = await chromium.launch({ executablePath: '/usr/bin/chromium', args: ['--no-sandbox'] })
  page = await browser.newPage({ locale: 'en-US' })
  page.setDefaultTimeout(120_000)
  await page.goto(`${cloud.url}/remote`)
  await page.getByRole('button', { name: 'Sign in' }).click()
  await page.getByLabel('Email').fill(account.email)
  await page.getByLabel('Password', { exact: true }).fill(account.password)
  await page.getByRole('button', { name: 'Sign in' }).click()
  await page.getByRole('radio', { name: /Desk/ }).waitFor()
})

afterEach(async () => {
  await browser.close()
  await computer.stop()
  await cloud.close()
  removeFolder(dataFolder)
})

const press = (name: string) => page.getByRole('button', { name, exact: true }).click()
const write = (field: string, text: string) =>
  page.getByRole('textbox', { name: field, exact: true }).fill(text)

test('A person sends a computer whatever it can do, and sees what comes back', async () => {
  await page.getByText('Connected to the cloud').waitFor()
  await write('Command', 'scroll down')
  await press('Send command')
  await write('Text to type', 'Dear Robin,')
  await press('Type text')
  await press('Write a greeting')
  await write('Value', 'Notes')
  await press('Run control')
  await write('What shall it do?', 'Tidy up')
  await press('Start workflow')
  await expect
    .poll(() => received)
    .toMatchObject([
      ['Command', 'scroll down'],
      ['Type', 'Dear Robin,'],
      ['CommandMacro', 'say hello', { events: [{ eventType: 'Type' }] }],
      [
        'UserAppInterfaceCommand',
        { appInterfaceControlId: 'norvanta-open-app', additionalCommandValue: 'Notes' },
      ],
      ['WorkflowStart', { prompt: 'Tidy up' }],
    ])
  await computer.invoke('SendWorkflowStatus', { isRunning: true, steps: [{ id: '1', title: 'Sorting' }] })
  await page.getByText('Sorting').waitFor()

  await computer.stop()
  await page.getByText('Desk is not connected any more').waitFor()
  await press('Send command')
  await page.getByText('scroll down – This device is not connected.').waitFor()
})

test('What a person teaches a profile there reaches the computer', async () => {
  const profiles: { configuration: { macros: { commands: string[] }[] } }[] = []
  computer.on('ProfileUpdated', (profile) => profiles.push(profile))
  await write('When I say', 'My Address')
  await write('Norvanta types', '1 Main Street')
  await press('Add to these app controls')
  await expect
    .poll(() => profiles[0]?.configuration.macros.at(-1))
    .toMatchObject({ commands: ['my address'], events: [{ typedPhrase: '1 Main Street' }] })

  await page.getByRole('combobox', { name: 'App controls' }).selectOption({ label: 'Web browser' })
  await press('Use on this device')
  await page.getByRole('radio', { name: /Desk.*Web browser/ }).waitFor()
})

test('A direct connection carries commands without the cloud', async () => {
  const peer = new RTCPeerConnection({ iceServers: [] })
  const messages: string[] = []
  peer.onDataChannel.subscribe((channel) => {
    expect(channel.label).toBe('norvantaDataChannel')
    channel.onMessage.subscribe((message) => messages.push(String(message)))
  })
  const signals = initializeQueue()
  const answer = async (person: string, offer: string) => {
    peer.onIceCandidate.subscribe((candidate) => {
      if (candidate)
        void computer.send('SendPeerConnectionIceCandidateToUser', person, JSON.stringify(candidate))
    })
    await peer.setRemoteDescription(JSON.parse(offer).sdp)
    const answer = await peer.createAnswer()
    await computer.send('SendPeerConnectionDeviceAnswerToUser', person, JSON.stringify(answer))
    await peer.setLocalDescription(answer)
  }
  computer.on('PeerConnectionOffer', (person: string, offer: string) =>
    signals.run(() => answer(person, offer)),
  )
  computer.on('PeerConnectionIceCandidate', (_person: string, text: string) =>
    signals.run(() => peer.addIceCandidate(JSON.parse(text).candidate)),
  )
  await page.getByRole('radio', { name: 'Direct' }).check()
  await page.getByText('Connected to the device.', { exact: true }).waitFor()

  cloud.setHubReachable(false)
  await write('Command', 'jump')
  await press('Send command')
  await write('Text to type', 'wörld 😀')
  await press('Type text')
  await expect
    .poll(() => messages.map((message) => JSON.parse(message)))
    .toMatchObject([
      { type: 'command', command: 'jump' },
      { type: 'macro', macro: { events: [{ eventType: 'Type', typedPhrase: 'wörld 😀' }] } },
    ])
  expect(received).toEqual([])
  await peer.close()
})

const expectRoomForEverybody = async () => {
  await page.evaluate(axe.source)
  const { violations } = await page.evaluate(() => (globalThis as unknown as { axe: typeof axe }).axe.run())
  expect(violations.map(({ id, nodes }) => [id, nodes.map(({ html }) => html)])).toEqual([])
  await page.setViewportSize({ width: 360, height: 640 })
  expect(await page.evaluate(() => document.documentElement.scrollWidth)).toBeLessThanOrEqual(360)
}

test.each(['light', 'dark'] as const)('The %s pages can be used by everybody', async (colorScheme) => {
  await page.emulateMedia({ colorScheme })
  await expectRoomForEverybody()
  await page.goto(`${cloud.url}/game`)
  await press('Add to my account')
  await page.getByText('Connected', { exact: true }).waitFor()
  const game = (await ada.devices.getDevices()).data?.find(({ device }) => device.name === 'Practice game')
  const { data } = await ada.devices.getDeviceToken(game?.id ?? '')
  const jump = {
    eventType: 'DeviceTypeCustomAction',
    deviceTypeCustomActionId: 'practice-game-jump',
  } as const
  const macro = { commands: ['up'], events: [jump, jump] }
  await ada.devices.sendDeviceCommand(game?.id ?? '', 'up', data?.token ?? '', macro)
  await page.getByText('Jump').first().waitFor()
  await expectRoomForEverybody()
})

import { mkdtempSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterEach, beforeEach, expect, test } from 'vitest'
import { removeFolder } from '#shared/lib/testing'
import { type Cloud, startCloud } from '../index.ts'
import { signUp } from '../testing/index.ts'

let dataFolder: string
let cloud: Cloud

beforeEach(async () => {
  dataFolder = mkdtempSync(join(tmpdir(), 'notifications-'))
  cloud = await startCloud({ port: 0, dataFolder })
})
afterEach(async () => {
  await cloud.close()
  removeFolder(dataFolder)
})

test('people find what was posted to them, and only they mark it as read', async () => {
  const ada = await signUp(cloud)
  const bob = await signUp(cloud, 'bob@example.com')
  const content = { title: 'New voices', notificationType: 'Info', priority: 'URGENT' }
  const { data: posted } = await ada.account.generateNotification(content)
  expect(posted).toMatchObject({ ...content, isRead: false })
  expect((await ada.account.getUserNotificationsUnread()).data).toEqual([posted])
  expect((await bob.account.getUserNotificationsAll()).data).toEqual([])

  const id = posted?.id ?? ''
  expect((await bob.account.markNotificationRead(id)).resultType).toBe('NotFound')
  expect((await ada.account.markNotificationRead(id)).data).toEqual({ ...posted, isRead: true })
  expect((await ada.account.getUserNotificationsUnread()).data).toEqual([])
})

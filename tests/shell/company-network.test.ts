import { existsSync } from 'node:fs'
import { join } from 'node:path'
import { expect, test } from 'vitest'
import { localClient } from '#shared/config'
import { startReferenceServer } from '../../main/mcp-client/testing/index.ts'
import { connectedComputer, eventually, installSignedIn, serveModels } from '../harness/index.ts'
import { startCompanyNetwork } from './company-network.ts'

const cloudHost = 'cloud.hospital.example'
const toolsHost = 'tools.hospital.example'

test('Behind a company’s proxy and certificates windows, hub, connectors and downloads all find their way', async () => {
  const env: NodeJS.ProcessEnv = {
    NORVANTA_API_URL: `https://${cloudHost}`,
    NORVANTA_HUB_URL: `https://${cloudHost}/hub`,
    NORVANTA_CLIENT_ID: localClient.clientId,
    NORVANTA_CLIENT_SECRET: localClient.clientSecret,
  }
  const { norvanta, person } = await installSignedIn({ env })
  const tools = await startReferenceServer('http')
  const network = await startCompanyNetwork(norvanta.folder, {
    [cloudHost]: norvanta.cloud.url,
    [toolsHost]: tools.url,
  })
  norvanta.atEnd(() => {
    network.close()
    tools.stop()
  })
  Object.assign(env, network.env)
  try {
    serveModels(norvanta, [{ name: 'owl', rules: [] }])
    await norvanta.start(network.browserSwitch)
    const page = await norvanta.window()
    await page.getByRole('heading', { name: 'Workspace' }).waitFor()

    const device = await connectedComputer(person)
    const phone = person.connection(person.accessToken)
    await phone.start()
    await phone.invoke('SendCommandToDevice', device.id, 'jump')
    await eventually('A command over the hub', () => norvanta.output.includes('[CommandRoad]: command 1'))
    await phone.stop()

    const invoke = (channel: string, ...args: unknown[]) =>
      page.evaluate(`norvanta.invoke('${channel}', ${args.map((arg) => JSON.stringify(arg)).join()})`)
    const connector = {
      name: 'tools',
      description: 'Plans beds',
      transport: 'http',
      url: `https://${toolsHost}/mcp`,
    }
    await invoke('connectors-create', connector)
    expect(await invoke('connectors-test', 'tools')).toMatchObject({ status: 'ok' })

    await page.evaluate(`norvanta.send('models-download-for-texts')`)
    const model = join(norvanta.userData, 'storage/models/owl/owl.gguf')
    await eventually('A model', () => existsSync(model))

    // What runs on this computer is never asked for over the proxy.
    expect([...network.asked].filter((host) => /^(?:127\.|localhost|.*\.localhost|\[)/.test(host))).toEqual(
      [],
    )
  } finally {
    await norvanta.uninstall()
  }
})

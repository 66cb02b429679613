import { expect, test } from 'vitest'
import { referenceProgram } from '../../main/mcp-client/testing/index.ts'
import { usersOf } from '../../platform/electron/fixture/processes.ts'
import { eventually, installSignedIn, startObedientAssistant, use } from '../harness/index.ts'

test('The assistant uses a service of the person when they agree, and its program ends with the run', async () => {
  const { norvanta } = await installSignedIn()
  try {
    const { panel, model, run, ask } = await startObedientAssistant(norvanta)
    const card = panel.getByRole('group', { name: 'Your input is needed to continue.' })
    const other = await norvanta.window()
    const invoke = (channel: string, ...args: unknown[]) =>
      other.evaluate(`norvanta.invoke('${channel}', ${args.map((arg) => JSON.stringify(arg)).join()})`)
    const offered = () => JSON.stringify(model.requests.at(-1)?.tools)
    const { command, args } = referenceProgram
    // The folder tells its program from those of other tests.
    const program = { command, args: [...args, norvanta.folder] }
    await invoke('connectors-create', {
      name: 'sums',
      description: 'Adds numbers',
      transport: 'stdio',
      activation: 'auto',
      ...program,
    })
    expect(await invoke('connectors-test', 'sums')).toMatchObject({ status: 'ok' })

    const add = use('mcp__sums__get-sum', { a: 2, b: 40 })
    await ask('Have sums add two numbers', add)
    await card.getByText('Use sums (connector) for this?').waitFor()
    await card.getByText('sums: Get sum').waitFor()
    await card.getByRole('button', { name: 'Approve' }).click()
    await panel.getByText(/^Have sums add two numbers done: .*42/).waitFor()
    const programs = () => usersOf(norvanta.folder).filter((one) => one.includes('server-everything'))
    await eventually('The end of its program', () => programs().length === 0)

    await ask('Have sums add them once more', add)
    await card.getByRole('button', { name: 'Reject' }).click()
    await panel.getByText(/^Have sums add them once more done: The user rejected/).waitFor()
    expect(offered()).toContain('mcp__sums__')

    await invoke('connectors-update', { id: 'sums', enabled: false })
    const [refused] = await run('Have sums add them again', add)
    expect(refused).toContain('is not available')
    expect(offered()).not.toContain('mcp__sums__')
  } finally {
    await norvanta.uninstall()
  }
})

import { join } from 'node:path'
import { Client } from '@modelcontextprotocol/client'
import { StdioClientTransport } from '@modelcontextprotocol/client/stdio'
import type { ResolvedMcpConnection } from '#shared/extensions'
import { type Measurement, medianTimes } from './measurement.ts'

const RUNS = 10

const program = join(process.cwd(), 'node_modules/@modelcontextprotocol/server-everything/dist/index.js')
const args = [program, 'stdio']

/** The protocol's reference server, as a program of this computer. */
export const referenceServer: ResolvedMcpConnection = {
  serverId: 'everything',
  serverKey: 'everything',
  serverName: 'everything',
  transport: 'stdio',
  requireApproval: true,
  command: process.execPath,
  args,
  secrets: [],
}

const listTools = async (): Promise<void> => {
  // As the assistant does, so that the bundler can part them.
  const { McpConnection } = await import('#main/mcp-client')
  const connection = await McpConnection.open(referenceServer)
  try {
    await connection.listTools()
  } finally {
    await connection.close()
  }
}

const listToolsBare = async (): Promise<void> => {
  const client = new Client({ name: 'bench', version: '1' }, { capabilities: {} })
  await client.connect(new StdioClientTransport({ command: process.execPath, args, stderr: 'ignore' }))
  await client.listTools()
  await client.close()
}

export const connectorTools: Measurement = {
  name: 'connector-tools',
  about: 'Start a service on this computer, list its tools and end it, beside a bare client',
  unit: 'times as long',
  goal: 1.2,
  async run() {
    const [own, bare] = await medianTimes(RUNS, listTools, listToolsBare)
    return { value: own / bare, baseline: `${own.toFixed(0)} ms beside ${bare.toFixed(0)} ms` }
  },
}

import { McpServer } from '@modelcontextprotocol/sdk/server/mcp.js'
import { WebStandardStreamableHTTPServerTransport } from '@modelcontextprotocol/sdk/server/webStandardStreamableHttp.js'
import { z } from 'zod'
import type { Router } from '../http/index.ts'
import { dateAfter, daysBetween, units, weekOf } from './dates.ts'

export const DATE_SERVICE_PATH = '/mcp/dates'

const isDate = (text: string): boolean => {
  const time = Date.parse(text)
  return !Number.isNaN(time) && new Date(time).toISOString().startsWith(text)
}

/** Its schema is short, since models have to read it. */
const date = z
  .string()
  .refine((text) => /^\d{4}-\d\d-\d\d$/.test(text) && isDate(text), 'There is no such date.')
  .describe('Year-month-day, such as 2026-03-09')
/** Some centuries are enough, and are counted at once. */
const amount = z.number().int().min(-100_000).max(100_000)

const written = (day: Date): string =>
  `${new Intl.DateTimeFormat('en', { dateStyle: 'full', timeZone: 'UTC' }).format(day)} (${day.toISOString().slice(0, 10)}, week ${weekOf(day)})`

const text = (answer: string) => ({ content: [{ type: 'text' as const, text: answer }] })

const newService = (): McpServer => {
  const service = new McpServer({ name: 'dates', version: '1.0.0' })
  const annotations = { readOnlyHint: true, openWorldHint: false }
  service.registerTool(
    'date-after',
    {
      description: 'Finds the date that lies some days, working days, weeks, months or years after another.',
      inputSchema: {
        start: date,
        amount: amount.describe('Negative for a date before'),
        unit: z.enum(units),
      },
      annotations,
    },
    ({ start, amount, unit }) => text(written(dateAfter(new Date(start), amount, unit))),
  )
  service.registerTool(
    'days-between',
    {
      description: 'Counts the days and working days from one date to another.',
      inputSchema: { from: date, to: date },
      annotations,
    },
    ({ from, to }) => {
      const { days, workingDays } = daysBetween(new Date(from), new Date(to))
      return text(`${days} days, ${workingDays} of them from Monday to Friday`)
    },
  )
  service.registerTool(
    'look-up-date',
    { description: 'Tells the weekday and week number of a date.', inputSchema: { date }, annotations },
    ({ date }) => text(written(new Date(date))),
  )
  return service
}

/** A service for connectors that needs no program: it counts with dates, which language models do badly. */
export const addDateService = (router: Router): void =>
  router.on('POST', DATE_SERVICE_PATH, async ({ origin, path, headers, body }) => {
    // It remembers nothing from one call to the next.
    const transport = new WebStandardStreamableHTTPServerTransport({ enableJsonResponse: true })
    const service = newService()
    await service.connect(transport)
    const sent = Object.entries(headers).map(([name, value]) => [name, String(value)] as [string, string])
    const request = new Request(`${origin}${path}`, {
      method: 'POST',
      headers: sent,
      body: new Uint8Array(body),
    })
    const answer = await transport.handleRequest(request)
    const reply = {
      status: answer.status,
      headers: Object.fromEntries(answer.headers),
      body: Buffer.from(await answer.arrayBuffer()),
    }
    await service.close()
    return reply
  })

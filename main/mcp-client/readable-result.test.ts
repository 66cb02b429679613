import type { CallToolResult } from '@modelcontextprotocol/client'
import { expect, test } from 'vitest'
import { readableResult } from './readable-result.ts'

const text = (words: string) => ({ type: 'text', text: words }) as const
const link = { type: 'resource_link', uri: 'https://a.example/1', name: 'one' } as const

test.each<[Partial<CallToolResult>, string]>([
  [{ content: [text('One'), text(' '), text('Two')] }, 'One\nTwo'],
  [{ content: [text('  '), link] }, '[resource: https://a.example/1]'],
  [{ content: [text(''), link], structuredContent: { a: 1 } }, '{"a":1}\n[resource: https://a.example/1]'],
  [{ content: [text(' ')] }, ''],
])('%j reads “%s”', (result, expected) => {
  expect(readableResult(result as CallToolResult).text).toBe(expected)
})

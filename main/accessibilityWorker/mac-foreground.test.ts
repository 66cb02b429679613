import { expect, it } from 'vitest'
import { readFrontProcess } from './mac-foreground.ts'

it.each([
  ['"Safari" ASN:0x0-0x4b04b:\n    pid = 812 type="Foreground"', { processId: 812, name: 'Safari' }],
  ['"pid"=812\n"LSDisplayName"="Text Edit "', { processId: 812, name: 'Text Edit' }],
  ['"name"="Safari"', null],
  ['[ NULL ]', null],
])('reads the program in front from %j', (output, front) => {
  expect(readFrontProcess(output)).toEqual(front)
})

import { expect, test } from 'vitest'
import { findBlockRule } from './index.ts'

test.each([
  ['mail', ['Mail'], true],
  ['Mail', ['Google Chrome', 'webmail.example'], true],
  ['mail', ['AI'], true],
  ['mail', ['Notes', undefined], false],
  ['müller.example', ['xn--mller-kva.example'], true],
  ['https://www.till.example/pay', ['shop.till.example'], true],
  ['*.till.example.', ['till.example'], true],
  ['www.', ['Notes'], false],
  ['', ['Notes'], true],
  ['', [undefined, ' '], false],
])('a rule for "%s" blocks %j: %s', (appOrDomainName, names, isBlocked) => {
  expect(findBlockRule([{ ruleType: 'Block', appOrDomainName }], names) !== null).toBe(isBlocked)
  expect(findBlockRule([{ ruleType: 'Allow', appOrDomainName }], names)).toBeNull()
})

test.each([
  ['mail', 'open -a Mail.app', true],
  ['mail', 'start MAIL.exe /new', true],
  ['excel', 'New-Object -ComObject Excel.Application', true],
  ['google chrome', 'open -a "Google Chrome" https://norvanta.com', true],
  ['mail.example', 'curl -s https://app.mail.example/inbox?all=1', true],
  ['https://www.müller.example', 'curl müller.example', true],
  ['mail.example', 'curl mail.example.org', false],
  ['mail', 'cat mail.txt "e-mail.csv" mailing', false],
  ['tools', 'ls', false],
  ['', 'ls', false],
])('a rule for "%s" blocks the command `%s`: %s', (appOrDomainName, command, isBlocked) => {
  expect(findBlockRule([{ ruleType: 'Block', appOrDomainName }], [], command) !== null).toBe(isBlocked)
})

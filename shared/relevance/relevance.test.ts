import { expect, test } from 'vitest'
import { goalTerms, LEAST_RELEVANCE, relevanceTo, significantWords, termScore, tokenize } from './index.ts'

test('a goal is what remains without the words that every goal has', () => {
  expect(goalTerms('Open the Q3 sales-report.xlsx please').tokens).toEqual(['q3', 'sales', 'report', 'xlsx'])
  expect(tokenize('帮我写周报')).toContain('周报')
  expect(significantWords('Use it when I ask for reports, REPORTS and mail')).toEqual(['reports', 'mail'])
})

test.each([
  ['email', 'my emails', 1],
  ['email', 'an email', 2],
  ['bericht', 'Der Wochenbericht', 1],
  ['recieve', 'receive parcels', 1],
  ['form', 'information', 0],
  ['art', 'article', 0],
  ['q3', 'q3', 0],
])('"%s" fits "%s" with %d', (term, goal, score) => {
  expect(termScore(term, goalTerms(goal))).toBe(score)
})

const report = {
  name: 'weekly-report',
  keywords: ['monday'],
  description:
    'Collects what was done this week from notes and calendar, and writes the report for Monday. Use it when I ask for it.',
}
const wochenbericht = {
  name: 'montag',
  description:
    'Sammelt aus Notizen und Kalender, was diese Woche erledigt wurde, und schreibt den Bericht. Nutze das, wenn ich danach frage.',
}
const physio = {
  name: 'physio-booking',
  description:
    'Books the next physiotherapy appointment on the practice’s page and enters it into the calendar.',
}

test.each([
  [report, 'Write my weekly report', true],
  [report, 'I need the reports for Monday', true],
  [report, 'Write an email to Jonas about the trip', false],
  [report, 'What is on my calendar?', false],
  [report, 'Open the calculator', false],
  [wochenbericht, 'Schreib mir den Wochenbericht aus meinen Notizen', true],
  [wochenbericht, 'Schreib eine Nachricht, was diese Datei kostet', false],
  [physio, 'Get me a physio appointment for next week', true],
  [physio, 'Open the next page and read it to me', false],
  [{ name: 'zhoubao', description: '根据笔记写周报，总结本周工作。' }, '请帮我写这周工作的周报', true],
])('%j fits “%s”: %s', (described, goal, isFitting) => {
  expect(relevanceTo(goalTerms(goal), described) >= LEAST_RELEVANCE).toBe(isFitting)
})

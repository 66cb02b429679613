import { expect, it } from 'vitest'
import { FakeClock } from '#main/shell/testing'
import { wait } from '#shared/lib'
import { InputOrder } from './input-order.ts'

it('does what was said in one breath in its order, also in a slow program', async () => {
  const clock = new FakeClock()
  const order = new InputOrder(clock)
  const done: string[] = []
  const slowly = (name: string) => async () => {
    await wait(clock, 3000)
    return done.push(name) > 0
  }
  const acts = [
    order.runPress(slowly('the name’s field')),
    order.runText(slowly('the name')),
    order.runPress(slowly('the letter')),
    order.runText(slowly('its text')),
    order.run(slowly('enter')),
  ]
  for (let second = 0; second < 20; second++) await clock.pass(1000)
  await Promise.all(acts)
  expect(done).toEqual(['the name’s field', 'the name', 'the letter', 'its text', 'enter'])
})

it('does nothing for people before their window is back, and lets the assistant work until then', async () => {
  const order = new InputOrder(new FakeClock())
  const done: string[] = []
  const act = (name: string) => async () => done.push(name) > 0
  let settle = () => {}
  const isBack = new Promise<void>((resolve) => {
    settle = resolve
  })
  const end = order.bringBackFirst(() => isBack)
  const theirs = [order.runText(act('a text')), order.run(act('a key'))]
  await order.asAssistant(() => order.runText(act('the assistant’s')))
  expect(done).toEqual(['the assistant’s'])
  end()
  settle()
  await Promise.all(theirs)
  expect(done).toEqual(['the assistant’s', 'a text', 'a key'])
})

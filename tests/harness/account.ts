import { randomUUID } from 'node:crypto'
import type { Norvanta } from './norvanta.ts'

export interface Account {
  readonly name: string
  readonly email: string
  readonly password: string
}

/** Makes an account on the cloud's page, as a newcomer does from the landing page. */
export const createAccount = async (
  norvanta: Norvanta,
  name = 'Robin',
  email = `${randomUUID()}@example.com`,
): Promise<Account> => {
  const account = { name, email, password: `${randomUUID()} ${name}` }
  const window = await norvanta.window()
  await window.getByRole('link', { name: 'Create Account' }).click()
  await window.getByLabel('First name').fill(account.name)
  await window.getByLabel('Email').fill(account.email)
  await window.getByLabel('Password', { exact: true }).fill(account.password)
  await window.getByRole('button', { name: 'Create account' }).click()
  return account
}

/** Makes an account, and goes through the introduction as fast as it lets people. */
export const signUp = async (...account: Parameters<typeof createAccount>): Promise<Account> => {
  const made = await createAccount(...account)
  const ways = (await account[0].window()).getByRole('navigation').getByRole('button')
  for (const name of [/get started/, /Continue/, /See Me/, /Complete Setup/])
    await ways.filter({ hasText: name }).click()
  return made
}

/** Signs in to an account that exists already, from the landing page. */
export const signIn = async (
  norvanta: Norvanta,
  { email, password }: Pick<Account, 'email' | 'password'>,
): Promise<void> => {
  const window = await norvanta.window()
  await window.getByRole('link', { name: 'Sign In' }).click()
  await window.getByLabel('Email').fill(email)
  await window.getByLabel('Password', { exact: true }).fill(password)
  await window.getByRole('button', { name: 'Sign in' }).click()
}

/** Signs out over the account menu, and waits for the landing page. Who is heard or seen then is asked first. */
export const signOut = async (norvanta: Norvanta): Promise<void> => {
  const window = await norvanta.window()
  await window.getByRole('button', { name: 'User Menu' }).click()
  await window.getByRole('menuitem', { name: 'Sign Out' }).click()
  const agree = window.getByRole('button', { name: 'Yes, sign out' })
  const landing = window.getByRole('link', { name: 'Create Account' })
  await agree.or(landing).waitFor()
  if (await agree.isVisible()) await agree.click()
  await landing.waitFor()
}

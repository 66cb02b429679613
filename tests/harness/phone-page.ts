import { type Browser, chromium, type Page } from 'playwright-core'
import type { Norvanta } from './norvanta.ts'

/** Another device of the same person, with the cloud's page from which it steers this computer. */
export class PhonePage {
  readonly page: Page
  readonly #browser: Browser

  private constructor(browser: Browser, page: Page) {
    this.#browser = browser
    this.page = page
  }

  static async connect(
    { cloud }: Norvanta,
    { email, password }: { readonly email: string; readonly password: string },
  ): Promise<PhonePage> {
    const browser = await chromium.launch({ executablePath: '/usr/bin/chromium', args: ['--no-sandbox'] })
    const phone = new PhonePage(browser, await browser.newPage({ locale: 'en-US' }))
    const { page } = phone
    await page.goto(`${cloud.url}/remote`)
    await phone.press('Sign in')
    await page.getByLabel('Email').fill(email)
    await page.getByLabel('Password', { exact: true }).fill(password)
    await phone.press('Sign in')
    await page.getByText('Connected to the cloud').waitFor()
    return phone
  }

  press(button: string): Promise<void> {
    return this.page.getByRole('button', { name: button, exact: true }).click()
  }

  async command(text: string): Promise<void> {
    await this.#write('Command', text)
    await this.press('Send command')
  }

  async type(text: string): Promise<void> {
    await this.#write('Text to type', text)
    await this.press('Type text')
  }

  async switchOff(): Promise<void> {
    await this.#browser.close()
  }

  #write(field: string, text: string): Promise<void> {
    return this.page.getByRole('textbox', { name: field, exact: true }).fill(text)
  }
}

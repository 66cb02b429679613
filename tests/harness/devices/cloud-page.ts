import { type Browser, chromium, type Page } from 'playwright-core'
import { type Norvanta, PATIENCE_MS } from '../norvanta.ts'

/** A page of the cloud on another device of the same person, who is signed in there. */
export class CloudPage {
  readonly #browser: Browser

  private constructor(
    browser: Browser,
    readonly page: Page,
  ) {
    this.#browser = browser
  }

  static async open(
    { cloud }: Norvanta,
    path: string,
    { email, password }: { readonly email: string; readonly password: string },
  ): Promise<CloudPage> {
    const browser = await chromium.launch({ executablePath: '/usr/bin/chromium', args: ['--no-sandbox'] })
    const opened = new CloudPage(browser, await browser.newPage({ locale: 'en-US' }))
    const { page } = opened
    page.setDefaultTimeout(PATIENCE_MS)
    await page.goto(cloud.url + path)
    await opened.press('Sign in')
    await page.getByLabel('Email').fill(email)
    await page.getByLabel('Password', { exact: true }).fill(password)
    await opened.press('Sign in')
    return opened
  }

  press(button: string): Promise<void> {
    return this.page.getByRole('button', { name: button, exact: true }).click()
  }

  async switchOff(): Promise<void> {
    await this.#browser.close()
  }
}

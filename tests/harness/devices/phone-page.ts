import type { Norvanta } from '../norvanta.ts'
import { CloudPage } from './cloud-page.ts'

/** Another device of the same person, with the cloud's page from which it steers this computer. */
export class PhonePage {
  readonly #cloudPage: CloudPage

  private constructor(cloudPage: CloudPage) {
    this.#cloudPage = cloudPage
  }

  static async connect(
    norvanta: Norvanta,
    account: { readonly email: string; readonly password: string },
  ): Promise<PhonePage> {
    const phone = new PhonePage(await CloudPage.open(norvanta, '/remote', account))
    await phone.page.getByText('Connected to the cloud').waitFor()
    return phone
  }

  get page() {
    return this.#cloudPage.page
  }

  async command(text: string): Promise<void> {
    await this.#write('Command', text)
    await this.#cloudPage.press('Send command')
  }

  async type(text: string): Promise<void> {
    await this.#write('Text to type', text)
    await this.#cloudPage.press('Type text')
  }

  switchOff(): Promise<void> {
    return this.#cloudPage.switchOff()
  }

  #write(field: string, text: string): Promise<void> {
    return this.page.getByRole('textbox', { name: field, exact: true }).fill(text)
  }
}

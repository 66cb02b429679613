import type { RestClient } from '../rest/index.ts'
import type {
  EnableRequest,
  PublishRequest,
  RegistryFilter,
  SubmitRequest,
  skillEndpoints,
} from './endpoints.ts'

/** What can be asked of either registry; each gives these calls names of its own. */
export abstract class RegistryClient {
  protected readonly rest: RestClient
  readonly #rows: typeof skillEndpoints

  constructor(rest: RestClient, rows: typeof skillEndpoints) {
    this.rest = rest
    this.#rows = rows
  }

  protected readonly getOfficial = (modifiedSince?: string, sortBy?: string) =>
    this.rest.call(this.#rows.getOfficial, { modifiedSince, sortBy })

  protected readonly getFeatured = (modifiedSince?: string, sortBy?: string) =>
    this.rest.call(this.#rows.getFeatured, { modifiedSince, sortBy })

  /** The marketplace, page by page. */
  protected readonly getPublic = (
    { searchPhrase, category }: RegistryFilter = {},
    skip = 0,
    take = 25,
    modifiedSince?: string,
    sortBy?: string,
  ) => this.rest.call(this.#rows.getPublic, { searchPhrase, category, skip, take, modifiedSince, sortBy })

  protected readonly getOfOrganization = (organizationId: string, modifiedSince?: string, sortBy?: string) =>
    this.rest.call(this.#rows.getOfOrganization, { modifiedSince, sortBy }, { organizationId })

  protected readonly getMine = () => this.rest.call(this.#rows.getMine, {})

  protected readonly getById = (id: string) => this.rest.call(this.#rows.getById, {}, { id })

  protected readonly create = (registration: object) => this.rest.call(this.#rows.create, registration)

  protected readonly update = (id: string, registration: object) =>
    this.rest.call(this.#rows.update, registration, { id })

  protected readonly publish = (id: string, body: PublishRequest) =>
    this.rest.call(this.#rows.publish, body, { id })

  protected readonly submitForReview = (id: string, body: SubmitRequest = {}) =>
    this.rest.call(this.#rows.submitForReview, body, { id })

  protected readonly withdraw = (id: string) => this.rest.call(this.#rows.withdraw, {}, { id })

  protected readonly enable = (id: string, body: EnableRequest) =>
    this.rest.call(this.#rows.enable, body, { id })

  /** What is switched on for the device, or for all of the user's without one. */
  protected readonly getEnabled = (userDeviceId?: string) =>
    this.rest.call(this.#rows.getEnabled, { userDeviceId })

  protected readonly rate = (id: string, body: { rating: number }) =>
    this.rest.call(this.#rows.rate, body, { id })
}

/// <reference types="vite/types/importMeta.d.ts" />
import { randomBytes } from 'node:crypto'
import { roleWithAll } from '#shared/cloud'
import { sharedPromise } from '#shared/lib'
import { type Account, type Accounts, normalizedEmail } from '../accounts/index.ts'
import { firstProfile } from '../catalogue/index.ts'
import type { Organizations } from '../organizations/index.ts'
import type { Profiles } from '../profiles/index.ts'
import { packFolder, type Registry } from '../registries/index.ts'

export const ORGANIZATION_NAME = 'Riverside Workshop'

const files = import.meta.glob<string>('./house-style/**/*.md', {
  eager: true,
  query: '?raw',
  import: 'default',
})

const houseStyle = {
  name: 'house-style',
  displayName: 'House style',
  shortDescription: 'Letters and offers the way our workshop writes them.',
  description:
    'Writes letters, offers and replies the way Riverside Workshop does, with its greeting, its measures and its closing.',
  categories: ['Writing'],
}

interface PracticeOrganizationParts {
  readonly accounts: Accounts
  readonly organizations: Organizations
  readonly profiles: Profiles
  readonly skills: Registry
}

/** An organization for people who have none. It is made when the first of them wants to join. */
export class PracticeOrganization {
  readonly #parts: PracticeOrganizationParts

  constructor(parts: PracticeOrganizationParts) {
    this.#parts = parts
  }

  isMember(email: string): boolean {
    const { accounts, organizations } = this.#parts
    const account = accounts.withEmail(email)
    const memberships = account ? organizations.membershipsOf(account.id) : []
    return memberships.some(({ organization }) => organization.name === ORGANIZATION_NAME)
  }

  /** Sends the invitation of a plain member, so that people meet the organization's rules as most do. */
  async invite(email: string): Promise<void> {
    const { organizations } = this.#parts
    const { ownerId, organizationId } = await this.#open()
    const open = organizations
      .invites(ownerId, organizationId, { searchText: email })
      .find((invite) => invite.email === normalizedEmail(email))
    if (open) await organizations.withdraw(ownerId, organizationId, open.id)
    await organizations.invite(ownerId, organizationId, {
      ...roleWithAll(false),
      canViewMembers: true,
      canAccessOrganizationProfiles: true,
      email,
    })
  }

  readonly #open = sharedPromise(async () => {
    const { organizations, profiles, skills } = this.#parts
    const owner = await this.#owner()
    const [membership = await organizations.create(ORGANIZATION_NAME, owner)] = organizations.membershipsOf(
      owner.id,
    )
    const { organizationId } = membership
    if (skills.ofOrganization(owner.id, organizationId, {}).length === 0) {
      const { id } = await skills.create(owner.id, houseStyle, organizationId)
      await skills.uploadPackage(owner.id, id, packFolder(files, './house-style/'))
      await skills.publish(owner.id, id, organizationId)
    }
    if (profiles.of(owner.id).length === 0)
      for (const locale of ['en-us', 'de'] as const)
        await profiles.create(owner.id, {
          ...firstProfile(locale, 'generic'),
          name: ORGANIZATION_NAME,
          organizationId,
          deviceProfileGroupId: organizationId,
          // For whoever speaks neither.
          ...(locale === 'en-us' && { isDefaultInGroup: true }),
        })
    return { ownerId: owner.id, organizationId }
  })

  async #owner(): Promise<Account> {
    const { accounts } = this.#parts
    const email = 'robin@riverside.example'
    // Nobody signs in as Robin.
    const password = randomBytes(32).toString('base64url')
    const owner =
      accounts.withEmail(email) ??
      (await accounts.create({ email, password, firstName: 'Robin', locale: 'en' }))
    if (!owner) throw new Error('The practice organization has no owner.')
    return owner
  }
}

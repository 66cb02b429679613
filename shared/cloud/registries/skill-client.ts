import { pathOf, type RestClient } from '../rest/index.ts'
import { type SkillPackage, skillEndpoints, skillPackageEndpoints } from './endpoints.ts'
import { RegistryClient } from './registry-client.ts'

/** The registry of skills; each has its files in a package. */
export class SkillClient extends RegistryClient {
  constructor(rest: RestClient) {
    super(rest, skillEndpoints)
  }

  readonly getOfficialSkills = this.getOfficial
  readonly getFeaturedSkills = this.getFeatured
  readonly getPublicSkills = this.getPublic
  readonly getOrganizationSkills = this.getOfOrganization
  readonly getMySkills = this.getMine
  readonly getSkillById = this.getById
  readonly createSkill = this.create
  readonly updateSkill = this.update
  readonly publishSkill = this.publish
  readonly submitSkillForReview = this.submitForReview
  readonly withdrawSkill = this.withdraw
  readonly enableSkill = this.enable
  readonly getEnabledSkills = this.getEnabled
  readonly ratePublicSkill = this.rate

  /** Where the package can be had. */
  readonly getSkillPackageDownload = (id: string) =>
    this.rest.call(skillPackageEndpoints.getDownload, {}, { id })

  readonly uploadSkillPackage = (id: string, file: File) =>
    this.rest.uploadFile<SkillPackage>(pathOf(skillPackageEndpoints.upload, { id }), file)
}

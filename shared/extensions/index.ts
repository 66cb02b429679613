/** Skills that the assistant learns, and the services that it may use. */
export { allowsProvenance, isAllowedInRuns } from './allowance.ts'
export {
  connectorSites,
  getMcpOauthRedirectUri,
  normalizeMcpOauthLocalhostPort,
  validateMcpDescription,
  validateMcpOauthLocalhostPort,
  validateTransportConfig,
} from './connector-rules.ts'
export { estimateToolTokens, isToolEnabled, mcpToolName, toolSummaries } from './connector-tools.ts'
export * from './connectors.ts'
export * from './drafts.ts'
export { compareExtensions } from './order.ts'
export * from './provenance.ts'
export {
  findFreeName,
  MAX_SKILL_DESCRIPTION_LENGTH,
  MAX_SKILL_NAME_LENGTH,
  slugifySkillName,
  // Servers are named by the same rules.
  slugifySkillName as slugifyMcpName,
  type ValidationResult,
  validateSkillDescription,
  validateSkillName,
  validateSkillName as validateMcpName,
} from './skill-names.ts'
export * from './skills.ts'
export { extensionTitle } from './title.ts'

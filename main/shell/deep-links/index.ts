export { DeepLinkService, findDeepLink } from './deep-link-service.ts'

export {
  EXTERNAL_NAVIGATION_LASTS_MS,
  markExternalNavigationPending,
  shouldBlockRouterNavigation,
} from './external-navigation.ts'
export { /** @public */ getRoute, getSearchParams } from './route-address.ts'

/** How people give their app controls to others, and what they see before they take those of others. */

export { PublicProfileCustomizePage } from './public-profile-customize-page.tsx'
export { ShareProfilePage } from './share-profile-page.tsx'

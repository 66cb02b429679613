/** Where embedded videos play: the site's host that sets no cookies, and its standard one. */
export const videoHosts = {
  noCookie: 'www.youtube-nocookie.com',
  standard: 'www.youtube.com',
} as const

/** Where the site keeps the pictures of its videos. */
export const videoPictureHost = 'i.ytimg.com'

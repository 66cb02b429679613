import { videoHosts, videoPictureHost } from '#shared/config'

export const videoPictures = (videoId: string) =>
  ['hqdefault', 'default'].map(
    (quality) => `https://${videoPictureHost}/vi/${encodeURIComponent(videoId)}/${quality}.jpg`,
  )

interface PlayerChoice {
  host: keyof typeof videoHosts
  autoplay: boolean
}

export const playerAddress = (videoId: string, { host, autoplay }: PlayerChoice) => {
  const query = `rel=0&modestbranding=1&playsinline=1&autoplay=${autoplay ? 1 : 0}`
  return `https://${videoHosts[host]}/embed/${encodeURIComponent(videoId)}?${query}`
}

export const watchAddress = (videoId: string) =>
  `https://${videoHosts.standard}/watch?v=${encodeURIComponent(videoId)}`

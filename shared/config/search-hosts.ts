/** Which hosts belong to the public search engine. Each stands for those below it, too. */
export const searchHosts = {
  /** Its pages of results, whatever the country: "google.com", "www.google.co.uk". */
  results: /^(?:www\.)?google\.(?:com?\.)?[a-z]{2,3}$/,
  /** Where it asks for consent before it shows any. */
  consent: ['consent.google.com', 'consent.youtube.com'],
  signIn: ['accounts.google.com'],
  /** What it keeps for others, its own files and its advertisements: nothing that somebody looks for. */
  others: [
    'googleusercontent.com',
    'gstatic.com',
    'googleadservices.com',
    'googlesyndication.com',
    'doubleclick.net',
  ],
} as const
